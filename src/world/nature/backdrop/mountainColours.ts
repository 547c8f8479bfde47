import { Vector3 } from "three";
import { linearColour, luminance, mixColours, type LinearColour } from "../../../core/colour";
import { smoothStep } from "../../../core/easing";
import type { ThemeId, ThemePreset } from "../../records";
import { hash3 } from "../../space/random";
import { fbmNoise } from "../../space/valueNoise";
import { vec3Text } from "../air/hazeTint";
import { closeRing } from "./mountainRings";
import type { MountainSnow } from "./mountainRelief";

/** A place on a mountain. */
export interface MountainSpot {
  /** Height above the mountain's foot. */
  heightM: number;
  /** Share of the way up, from 0 at the foot to 1 at the crest. */
  t: number;
  ring: number;
  angle: number;
  /** How level the ground is, from 0 on a wall to 1. */
  flat: number;
  noise: number;
}

type Tint = (colour: LinearColour, spot: MountainSpot) => LinearColour;

const snow = linearColour(0xdde4ee);
const scaled = (colour: Readonly<LinearColour>, factor: number): LinearColour => [
  colour[0] * factor,
  colour[1] * factor,
  colour[2] * factor,
];

const snowLineOf = ([low, high]: readonly [number, number]) => 0.55 * low + 0.25 * (high - low);

/** What the mountains' shader has to know about snow, for detail finer than the mesh. */
export function mountainSnow(
  { id, mountains: { near, height, snow: snowy } }: ThemePreset,
  baseY: number,
): MountainSnow | undefined {
  if (!snowy) return undefined;
  const text = (colour: Readonly<LinearColour>) => vec3Text(new Vector3(...colour));
  return {
    fromY: baseY + (id === "winter" ? 0 : snowLineOf(height)),
    colour: text(scaled(snow, 1.25)),
    rock: text(scaled(stoneOf(linearColour(near)), 0.42)),
  };
}

/** Takes the blue out of rock: most of it comes from the air before far mountains, which is laid on later. */
const stoneOf = (colour: LinearColour): LinearColour => {
  const grey = luminance(colour);
  return colour[2] > colour[0] ? mixColours(colour, [1.04 * grey, grey, 0.94 * grey], 0.7) : colour;
};

/** Makes a function for the colours of a theme's mountains, from their forests up to their snow. */
export function mountainPainter({
  id,
  mountains: {
    near,
    far,
    height: [low, high],
    snow: snowy,
  },
  ground,
}: ThemePreset): (spot: MountainSpot) => LinearColour {
  const [nearRock, farRock] = [scaled(stoneOf(linearColour(near)), 0.62), linearColour(far)];
  const woods = scaled(mixColours(linearColour(ground.forest), linearColour(ground.grass2), 0.25), 0.7);
  const isGreen = id !== "canyon" && id !== "winter" && luminance(linearColour(ground.grass)) > 0.05;
  const woodsTop = snowy ? 0.75 * low : 0.6 * (low + high);
  const snowLine = snowy ? snowLineOf([low, high]) : Infinity;
  const tint = themeTints(linearColour(ground.grass2), snowLine)[id];
  return (spot) => {
    const { heightM, ring, flat, noise } = spot;
    let colour = mixColours(nearRock, farRock, 0.18 * ring);
    if (isGreen) colour = mixColours(colour, woods, 0.85 * smoothStep(woodsTop, 0.6 * woodsTop, heightM + 60 * noise));
    const snowFrom = snowLine + 90 * noise;
    if (heightM > snowFrom && flat > 0.35)
      colour = mixColours(colour, snow, 0.95 * smoothStep(snowFrom, snowFrom + 120, heightM));
    if (id === "winter") colour = mixColours(colour, snow, 0.85 * smoothStep(0.25, 0.6, flat));
    return tint ? tint(colour, spot) : colour;
  };
}

function themeTints(grass: LinearColour, snowLine: number): Partial<Record<ThemeId, Tint>> {
  return {
    canyon: (colour, spot) => scaled(canyonBandTint(colour, spot), 0.8),
    alpine(colour, { heightM, angle, flat, noise }) {
      const strata = closeRing(angle, (a) => Math.sin((heightM + 900 * a) / 55 + 2.2 * noise));
      const rock = flat < 0.75 ? scaled(colour, 0.75 + 0.1 * strata) : colour;
      const patches =
        0.75 *
        smoothStep(snowLine - 250, snowLine, heightM) *
        smoothStep(0.15, 0.45, noise) *
        smoothStep(0.5, 0.75, flat);
      return mixColours(rock, snow, patches);
    },
    coast(colour, { t, flat, noise }) {
      const cliff = smoothStep(0.975, 0.9, flat) * smoothStep(0.15, 0.4, t) * (0.55 + 0.35 * noise);
      const rock = mixColours(colour, chalk, Math.max(0, cliff));
      return scaled(mixColours(rock, scaled(grass, 0.8), 0.45 * smoothStep(0.96, 0.99, flat)), 0.6);
    },
    farmland(colour, { heightM, t, ring, angle, flat, noise }) {
      const column = (Math.floor((angle * 180) / Math.PI + 0.6 * noise) + 360) % 360;
      const band = Math.floor((heightM + 10 * noise) / 40);
      const field = fields[Math.floor(6 * hash3(column, band + 101 * ring, 821))];
      return scaled(
        mixColours(colour, scaled(field, 0.85), 0.6 * smoothStep(0.88, 0.96, flat) * smoothStep(0.85, 0.55, t)),
        0.815,
      );
    },
  };
}

const chalk = linearColour(0xe4dfcf);
const fields = [0x7aa64a, 0xc8b45e, 0x8a6a42, 0x9cbe5a, 0xb9a24f, 0x5f8a3c].map(linearColour);
const sandstone = [0xa4553a, 0xc07a4c, 0xd9a878, 0x8e4632, 0xb8693f, 0xe0bc92].map(linearColour);
const plateau = linearColour(0xd8b08a);

/** Level layers of sandstone, clearest on the walls. */
export function canyonBandTint(
  colour: LinearColour,
  { heightM, t, ring, angle, flat, noise }: MountainSpot,
): LinearColour {
  const level = heightM + 18 * closeRing(angle, (a) => fbmNoise(6 * a, ring, 811, 2)) + 23 * ring;
  const thickM = 42 + 18 * hash3(Math.floor(level / 50), ring, 812);
  const band = sandstone[Math.floor(6 * hash3(Math.floor(level / thickM), 3, 813))];
  const steep = smoothStep(0.96, 0.8, flat);
  let tinted = mixColours(colour, band, 0.55 * steep + 0.15);
  if (flat > 0.95 && t > 0.6) tinted = mixColours(tinted, plateau, 0.35);
  return scaled(tinted, 0.92 + 0.14 * noise - 0.1 * steep * smoothStep(0.2, 0.6, Math.abs(noise)));
}

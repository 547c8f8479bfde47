import { type LinearColour, linearColour, luminance, mixColours, scaleColour } from "../../../src/core/colour";
import { lerp, smoothStep } from "../../../src/core/easing";
import { clamp, fract } from "../../../src/core/numbers";
import { roughNoise } from "../kit/tiling";
import { dot, onSphere, type Point } from "../kit/vectors";
import { airLight } from "./air";
import { heapedClouds, type HeapedClouds } from "./clouds";

export interface SkyLook {
  /** Place of the sun in degrees. The azimuth counts as in the themes: 0 is +Z, 90 is +X. */
  sun: { elevation: number; azimuth: number };
  /** Amount of haze in the air; 1 is a clear day. */
  haze: number;
  /** How far the colour of the horizon reaches up, 0 to 1. */
  mist?: number;
  /** Colours 0xRRGGBB, the same as the fog and the sunlight of the worlds below this sky. */
  horizon: number;
  sunlight: number;
  /** Colour of the light on clouds: white at noon, more golden than on the ground when the sun is low. */
  cloudlight?: number;
  heaps?: HeapedClouds;
  /** High thin clouds, 0 to 1. */
  veil?: number;
  /**
   * An even white sheet, 0 to 1. Like every overcast sky it is brightest overhead, and lights the ground two to three
   * times as much as a clear one.
   */
  sheet?: number;
}

/** How much brighter an overcast sky is at the zenith than at the horizon, in multiples of the horizon's light. */
const sheetRise = 2.2;

/** Brightness 1° to 4° above the horizon, at a value that the photos store well. */
export const horizonLight = 0.62;

export type Sky = (to: Point) => LinearColour;

/** One sky as a function of direction, from which its environment image and its photos are made. */
export function sky(name: string, look: SkyLook): Sky {
  const {
    sun: { elevation, azimuth },
    haze,
    heaps,
    veil = 0,
    sheet = 0,
  } = look;
  const sun = onSphere(Math.PI / 2 - (azimuth * Math.PI) / 180, Math.sin((elevation * Math.PI) / 180));
  const clear = clearSky(sun, look);
  const [sunlight, cloudlight] = [look.sunlight, look.cloudlight ?? look.sunlight].map((colour) =>
    scaleColour(linearColour(colour), 1.75),
  );
  const skylight = mixColours(clear(onSphere(0, 0.8)), clear(onSphere(2, 0.5)), 0.5);
  const clouds = heaps && heapedClouds(name, heaps, sun, cloudlight, skylight);
  const [streaks, patches] = [
    roughNoise(`${name} streaks`, 12, { octaves: 6, gain: 0.6, down: 3 }),
    roughNoise(`${name} patches`, 3, { octaves: 2 }),
  ];
  const fog = linearColour(look.horizon);
  const pale = mixColours(fog.map((part) => part / luminance(fog)) as LinearColour, [1, 1, 1], 0.3);

  return (to) => {
    const air = clear(to);
    let light = air;
    const up = Math.max(to[1], 0);
    if (veil > 0 && up > 0) {
      // Place on a high layer of cloud that comes down to the horizon.
      const [x, z] = [to[0] / (up + 0.12) / 9, to[2] / (up + 0.12) / 9];
      const cover = smoothStep(0.42, 0.62, patches(x + 0.4, z)) * veil * smoothStep(0, 0.2, up);
      if (cover > 0) {
        const bent = 0.06 * patches(x * 2, z * 2);
        const white = smoothStep(0.42, 0.72, streaks(x + bent, z + bent)) * cover;
        const glow = 0.5 + 0.8 * clamp(dot(to, sun), 0, 1) ** 6;
        light = mixColours(light, cloudlight.map((part, i) => part * 0.55 * glow + skylight[i]) as LinearColour, white);
      }
    }
    if (sheet > 0) {
      const [x, z] = [to[0] / (up + 0.3) / 7, to[2] / (up + 0.3) / 7];
      const glow = 0.35 * clamp(dot(to, sun), 0, 1) ** 8;
      const white = horizonLight * (1 + sheetRise * up) * (0.75 + 0.5 * streaks(x, z) + glow);
      light = mixColours(light, pale.map((part) => part * white) as LinearColour, sheet * smoothStep(0.03, 0.3, up));
    }
    if (clouds) {
      const { light: white, open, distanceKm } = clouds(to);
      const near = Math.exp((-distanceKm * haze) / 34) * smoothStep(0.01, 0.05, up);
      if (open < 1)
        light = light.map((part, i) => part * open + lerp(air[i] * (1 - open), white[i], near)) as LinearColour;
    }
    // The sun's disc, wider than the real one, so that the small environment image has it too.
    const awayDegrees = (Math.acos(clamp(dot(to, sun), -1, 1)) * 180) / Math.PI;
    const bright = 50 * smoothStep(0.9, 0.5, awayDegrees) + 2 * Math.exp(-awayDegrees / 1.6);
    return light.map((part, i) => part + (sunlight[i] / sunlight[0]) * bright * horizonLight) as LinearColour;
  };
}

/**
 * The sky without clouds, read from a table that is finest at the horizon. Below the horizon lies haze, and further
 * down the ground.
 */
function clearSky(sun: Point, { haze, mist = 0, horizon }: SkyLook): Sky {
  const fog = linearColour(horizon);
  const [turns, rises] = [96, 64];
  const raw = Array.from({ length: rises + 1 }, (_, rise) =>
    Array.from({ length: turns }, (_, turn) =>
      airLight(onSphere((turn / turns) * 2 * Math.PI, Math.sin(((rise / rises) ** 2 * Math.PI) / 2)), sun, haze),
    ),
  );
  const mean = raw[Math.round(rises * Math.sqrt(2.5 / 90))]
    .map(luminance)
    .reduce((sum, light) => sum + light / turns, 0);
  const table = raw.map((row, rise) =>
    row.map((light) => painted(light, Math.sin(((rise / rises) ** 2 * Math.PI) / 2), { mean, fog, mist })),
  );
  return (to) => {
    const rise = Math.sqrt((Math.asin(clamp(to[1], 0, 1)) / Math.PI) * 2) * rises;
    const turn = fract(Math.atan2(to[2], to[0]) / 2 / Math.PI) * turns;
    const [row, column] = [Math.min(rises - 1, Math.floor(rise)), Math.floor(turn) % turns];
    const along = (of: LinearColour[]) => mixColours(of[column], of[(column + 1) % turns], turn - Math.floor(turn));
    const light = mixColours(along(table[row]), along(table[row + 1]), rise - row);
    const ground = 1 - 0.55 * smoothStep(-0.14, -0.4, to[1]);
    return to[1] < 0 ? (light.map((part) => part * ground) as LinearColour) : light;
  };
}

/**
 * Prepares light for the program's sky dome, which makes the zenith darker and its colour stronger: both are taken back
 * here. The fog has one colour all around, so the horizon may not differ much.
 */
function painted(
  light: LinearColour,
  up: number,
  { mean, fog, mist }: { mean: number; fog: LinearColour; mist: number },
): LinearColour {
  const [grey, fogGrey] = [luminance(light), luminance(fog)];
  const low = lerp((1 - up) ** 6, (1 - up) ** 1.5, mist);
  const rise = smoothStep(0.03, 0.5, up);
  const brightness = (horizonLight * (grey / mean) ** lerp(1, 0.45, low)) / lerp(1, 0.68, rise);
  return light.map(
    (part, i) =>
      brightness * lerp(Math.max(0, lerp(1, part / grey, 1 / (1 + 0.55 * rise))), fog[i] / fogGrey, 0.85 * low),
  ) as LinearColour;
}

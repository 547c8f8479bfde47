import { lerp, smoothStep } from "../../../../src/core/easing";

export type Colour = readonly [number, number, number];
export interface Person {
  isFemale: boolean;
  /** 0 young, 1 middle-aged, 2 old. */
  age: number;
}

const spot = (x: number, y: number, width: number, height: number) => Math.exp(-((x / width) ** 2) - (y / height) ** 2);
const mixed = (from: Colour, to: Colour, share: number): Colour => [
  lerp(from[0], to[0], share),
  lerp(from[1], to[1], share),
  lerp(from[2], to[2], share),
];
const scaled = (colour: Colour, by: Colour | number): Colour =>
  typeof by === "number"
    ? [colour[0] * by, colour[1] * by, colour[2] * by]
    : [colour[0] * by[0], colour[1] * by[1], colour[2] * by[2]];

/**
 * Blood, lips, brows, lids and lines, painted on bare skin. `x` is the distance from the middle, `grain` an even noise
 * from 0 to 1.
 */
export function paintedFace(skin: Colour, x: number, y: number, grain: number, { isFemale, age }: Person): Colour {
  const out = Math.abs(x);
  const blood =
    0.5 * spot(out - 0.046, y - 1.668, 0.02, 0.017) +
    0.45 * spot(x, y - 1.667, 0.014, 0.012) +
    0.5 * spot(out - 0.1, y - 1.675, 0.014, 0.03);
  let colour = scaled(skin, [1 + 0.03 * blood, 1 - 0.13 * blood, 1 - 0.15 * blood]);

  const upper = 1.6365 + 0.0078 * (1 - (out / 0.0245) ** 2) - 0.0012 * spot(x, 0, 0.004, 1);
  const lower = 1.6365 - 0.0098 * (1 - (out / 0.0225) ** 2);
  const lips = out > 0.025 ? 0 : smoothStep(-0.0008, 0.0012, upper - y) * smoothStep(-0.0008, 0.0014, y - lower);
  colour = mixed(colour, scaled(skin, isFemale ? [0.86, 0.56, 0.6] : [0.87, 0.7, 0.7]), lips * (isFemale ? 0.9 : 0.75));
  const mouth = spot(Math.max(0, out - 0.0205), y - 1.6362 - 0.0007 * Math.cos(out * 170), 0.0028, 0.0011);
  const nostrils = spot(out - 0.0072, y - 1.6585, 0.0036, 0.0022);
  const crease = spot(
    Math.max(0, Math.abs(out - 0.0325) - 0.009),
    y - 1.7045 + 12 * (out - 0.0325) ** 2,
    0.005,
    0.0012,
  );
  const rims = spot(Math.max(0, Math.abs(out - 0.0318) - 0.012), y - 1.6965, 0.003, 0.0068);
  colour = scaled(colour, (1 - 0.6 * mouth) * (1 - 0.55 * nostrils) * (1 - 0.3 * crease) * (1 - 0.24 * rims));

  const arch =
    1.7155 + 0.0035 * smoothStep(0.012, 0.036, out) - 0.006 * smoothStep(0.037, 0.055, out) + (isFemale ? 0.001 : 0);
  const thick = (isFemale ? 0.0026 : 0.0038) * (1 - 0.55 * smoothStep(0.03, 0.055, out));
  const brow =
    smoothStep(0.25, 0.75, spot(0, y - arch, 1, thick) * (0.7 + 0.6 * grain)) *
    smoothStep(0.0105, 0.016, out) *
    smoothStep(0.056, 0.049, out);
  colour = mixed(colour, scaled(age > 1 ? [118, 110, 102] : [52, 38, 29], 0.9), brow * (isFemale ? 0.65 : 0.8));
  return scaled(colour, 1 - age * wrinkles(x, y));
}

/**
 * The hollow of an ear and the fold around it. `x` is the way along the side of the head, from the middle of the ear to
 * its back.
 */
export function paintedEar(skin: Colour, x: number, y: number): Colour {
  const hollow = spot(x + 0.0035, y - 1.673, 0.0052, 0.0105);
  const fold =
    Math.exp(-(((Math.hypot(x / 0.0135, (y - 1.677) / 0.026) - 0.72) / 0.11) ** 2)) *
    smoothStep(1.662, 1.676, y) *
    smoothStep(-0.006, 0.002, x);
  const blood = spot(x, y - 1.678, 0.016, 0.032);
  return scaled(scaled(skin, [1 - 0.02 * blood, 1 - 0.1 * blood, 1 - 0.1 * blood]), 1 - 0.5 * hollow - 0.3 * fold);
}

function wrinkles(x: number, y: number): number {
  const out = Math.abs(x);
  const forehead = Math.sin((y + (0.03 * x * x) / 0.05) * 800) ** 8 * spot(x, y - 1.752, 0.045, 0.016);
  const besideMouth = spot(out - 0.026 - 0.35 * (1.66 - y), Math.max(0, Math.abs(y - 1.648) - 0.009), 0.0026, 0.008);
  const underEyes = spot(
    Math.max(0, Math.abs(out - 0.031) - 0.008),
    y - 1.6868 - 14 * (out - 0.031) ** 2,
    0.005,
    0.0014,
  );
  const besideEyes =
    Math.sin(((y - 1.6965) / Math.max(0.01, out - 0.035)) * 9) ** 6 * spot(out - 0.056, y - 1.695, 0.006, 0.01);
  return 0.05 * forehead + 0.075 * besideMouth + 0.07 * underEyes + 0.035 * besideEyes;
}

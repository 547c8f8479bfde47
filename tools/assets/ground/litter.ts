import { Field } from "../kit/field";
import { photographed } from "../kit/relief";
import { strokes } from "../kit/strokes";
import { roughNoise } from "../kit/tiling";
import type { GroundBuilder } from "./ground";

interface LitterForm {
  leavesPerM2: number;
  /** Length of leaves in centimetres; they are about half as wide. */
  leaves: readonly [number, number];
  needlesPerM2?: number;
  twigsPerM2?: number;
}

/** What falls from trees, on dark soil. */
export const litter =
  ({ leavesPerM2, leaves: [from, to], needlesPerM2 = 0, twigsPerM2 = 25 }: LitterForm): GroundBuilder =>
  (name, size, metres) => {
    const soil = roughNoise(`${name} soil`, Math.round(metres * 12), { octaves: 4 });
    const heights = new Field(size).paint((u, v) => 0.3 * soil(u, v));
    const shades = new Field(size).paint((u, v) => 0.12 + 0.3 * soil(v, u));
    const perCm = size / metres / 100;
    const area = metres ** 2;
    strokes(heights, shades, `${name} needles`, needlesPerM2 * area, {
      length: [2.5 * perCm, 6 * perCm],
      width: [0.07 * perCm, 0.12 * perCm],
      curl: 0.05 / perCm,
    });
    strokes(heights, shades, name, leavesPerM2 * area, {
      length: [from * perCm, to * perCm],
      width: [from * 0.22 * perCm, to * 0.3 * perCm],
      curl: 0.07 / perCm,
      leaf: true,
    });
    strokes(heights, shades, `${name} twigs`, twigsPerM2 * area, {
      length: [8 * perCm, 32 * perCm],
      width: [0.25 * perCm, 0.5 * perCm],
      curl: 0.025 / perCm,
    });
    return {
      heights,
      shades: photographed(heights, shades, { relief: 5, hollows: 1.6, radius: Math.round(2.4 * perCm) }),
    };
  };

import { Field } from "../kit/field";
import { photographed } from "../kit/relief";
import { strokes } from "../kit/strokes";
import { roughNoise } from "../kit/tiling";
import type { GroundBuilder } from "./ground";

interface GrassForm {
  bladesPerM2: number;
  /** Least and greatest length of a blade, in centimetres. `width` is such a range, too. */
  length: readonly [number, number];
  width: readonly [number, number];
  curl?: number;
  /** Clover and other small leaves between the blades. */
  herbsPerM2?: number;
}

/** Blades lying on top of each other, on darker soil. */
export const grass =
  ({ bladesPerM2, length, width, curl = 0.13, herbsPerM2 = 0 }: GrassForm): GroundBuilder =>
  (name, size, metres) => {
    const [heights, shades] = [new Field(size), new Field(size, 0.3)];
    const perCm = size / metres / 100;
    const inPixels = ([from, to]: readonly [number, number], share = 1) =>
      [from * perCm * share, to * perCm * share] as const;
    strokes(heights, shades, name, bladesPerM2 * metres ** 2, {
      length: inPixels(length),
      width: inPixels(width, 0.5),
      curl: curl / perCm,
    });
    strokes(heights, shades, `${name} herbs`, herbsPerM2 * metres ** 2, {
      length: inPixels([1.6, 3.4]),
      width: inPixels([0.5, 1]),
      leaf: true,
    });
    const patches = roughNoise(`${name} patches`, 4, { octaves: 3 });
    shades.paint((u, v, shade) => shade * (0.62 + 0.5 * patches(u, v)));
    return {
      heights,
      shades: photographed(heights, shades, { relief: 2.4, hollows: 1.1, radius: Math.round(1.6 * perCm) }),
    };
  };

import { Field } from "../kit/field";
import { photographed } from "../kit/relief";
import { strokes } from "../kit/strokes";
import { roughNoise } from "../kit/tiling";
import type { Ground } from "./ground";

/** Blades lying on top of each other, on darker soil. */
export function grass(name: string, size: number): Ground {
  const [heights, shades] = [new Field(size), new Field(size, 0.3)];
  const perPixel = size / 1024;
  strokes(heights, shades, name, 30_000, { length: [16 * perPixel, 52 * perPixel], width: [1.1 * perPixel, 2.6 * perPixel], curl: 0.035 / perPixel });
  const patches = roughNoise(`${name} patches`, 4, { octaves: 3 });
  shades.paint((u, v, shade) => shade * (0.62 + 0.5 * patches(u, v)));
  return { heights, shades: photographed(heights, shades, { relief: 2.4, hollows: 1.1, radius: Math.round(6 * perPixel) }) };
}

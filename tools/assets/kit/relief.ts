// Makes photos and normal maps of a surface from its heights.
import { clamp } from "../../../src/core/numbers";
import { Field } from "./field";
import type { Pixels } from "./images";

interface Light {
  /** How much slopes differ in soft light from the upper left. */
  relief?: number;
  /** How much darker hollows are than what stands out, within `radius` pixels. */
  hollows?: number;
  radius?: number;
}

/** The shades of a surface as its photo on a dull day would show them. */
export function photographed(
  heights: Field,
  shades: Field,
  { relief = 6, hollows = 2.2, radius = 9 }: Light = {},
): Field {
  const around = heights.blurred(radius).blurred(radius);
  return new Field(heights.size).paint((_u, _v, _old, x, y) => {
    const occlusion = clamp(1 + (heights.at(x, y) - around.at(x, y)) * hollows, 0.35, 1.5);
    const slope = clamp(1 + (heights.at(x + 1, y + 1) - heights.at(x - 1, y - 1)) * relief * 0.5, 0.6, 1.45);
    return clamp(shades.at(x, y) * occlusion * slope, 0, 1);
  });
}

/** Makes a normal map, with green for up. `depth` is how high a step of 1 stands, as a share of the picture's width. */
export function normalMap(heights: Field, depth: number): Pixels {
  const { size } = heights;
  const perTwoPixels = (depth * size) / 2;
  const data = new Uint8Array(size * size * 3);
  const channel = (value: number) => Math.round((value * 0.5 + 0.5) * 255);
  for (let y = 0, i = 0; y < size; y++) {
    for (let x = 0; x < size; x++) {
      const right = (heights.at(x - 1, y) - heights.at(x + 1, y)) * perTwoPixels;
      const up = (heights.at(x, y + 1) - heights.at(x, y - 1)) * perTwoPixels;
      const length = Math.hypot(right, up, 1);
      data[i++] = channel(right / length);
      data[i++] = channel(up / length);
      data[i++] = channel(1 / length);
    }
  }
  return { width: size, height: size, channels: 3, data };
}

/**
 * Returns shades with the mean `mean` in every part of the picture, so that one doesn't see how it repeats. Light and
 * dark parts wider than twice `radius` pixels fade, which is why surfaces seen from the air do without.
 */
export function evened(shades: Field, { mean = 0.47, radius = shades.size >> 4 } = {}): Field {
  const around = shades.blurred(radius).blurred(radius);
  return new Field(shades.size).paint((_u, _v, _old, x, y) =>
    clamp((shades.at(x, y) / Math.max(around.at(x, y), 0.01)) * mean, 0, 1),
  );
}

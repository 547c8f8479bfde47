// Land as seen from the air: light and dark patches, many metres wide.
import { smoothStep } from "../../../src/core/easing";
import { Field } from "../kit/field";
import { photographed } from "../kit/relief";
import { cells, ridges, roughNoise } from "../kit/tiling";
import type { GroundBuilder } from "./ground";

/** Meadows: lush hollows, dry humps, and rills between them. */
export const meadows: GroundBuilder = (name, size) => {
  const [patches, fine, paths] = [
    roughNoise(name, 5, { octaves: 6, gain: 0.58 }),
    roughNoise(`${name} fine`, 40, { octaves: 4, gain: 0.7 }),
    ridges(`${name} paths`, 4, 5),
  ];
  const heights = new Field(size).paint((u, v) => patches(u, v)).normalised();
  const shades = new Field(size).paint(
    (u, v) =>
      0.16 + 0.5 * heights.at(u * size, v * size) + 0.24 * fine(u, v) - 0.12 * smoothStep(0.45, 0.8, paths(u, v)),
  );
  return { heights, shades: photographed(heights, shades, { relief: 4, hollows: 0.6, radius: size >> 6 }) };
};

/** Snow that the wind has blown into long low drifts. */
export const drifts: GroundBuilder = (name, size) => {
  const bent = roughNoise(`${name} bent`, 3, { octaves: 3 });
  const long = roughNoise(name, 5, { octaves: 6, gain: 0.6, down: 16 });
  const fine = roughNoise(`${name} fine`, 14, { octaves: 4, down: 60 });
  const heights = new Field(size)
    .paint((u, v) => {
      const aside = 0.14 * bent(u, v);
      return 0.75 * long(u + aside, v + aside) + 0.25 * fine(u + aside, v + aside);
    })
    .normalised();
  return {
    heights,
    shades: photographed(heights, new Field(size, 0.5), { relief: 16, hollows: 1, radius: size >> 6 }),
  };
};

/** Grass with bald, stony spots. */
export const baldSpots: GroundBuilder = (name, size) => {
  const [cover, tufts, stones] = [
    roughNoise(name, 11, { octaves: 5, gain: 0.55 }),
    roughNoise(`${name} tufts`, 60, { octaves: 4, gain: 0.65 }),
    cells(`${name} stones`, 70),
  ];
  const shades = new Field(size);
  const heights = new Field(size)
    .paint((u, v, _old, x, y) => {
      const bald = smoothStep(0.58, 0.68, cover(u, v) + 0.14 * (tufts(u, v) - 0.5));
      const { near, next, id } = stones(u, v);
      const stone = id > 0.45 ? smoothStep(0.02, 0.3, next - near) * id : 0;
      shades.set(x, y, 0.2 + 0.38 * tufts(u, v) + bald * (0.1 + 0.3 * stone));
      return 0.5 * tufts(u, v) * (1 - bald) + 0.5 * bald * stone;
    })
    .normalised();
  return { heights, shades: photographed(heights, shades, { relief: 2, hollows: 0.8, radius: size >> 7 }) };
};

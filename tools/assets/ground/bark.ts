import { lerp, smoothStep } from "../../../src/core/easing";
import { Field } from "../kit/field";
import { photographed } from "../kit/relief";
import { cells, roughNoise } from "../kit/tiling";
import type { GroundBuilder } from "./ground";

interface BarkForm {
  /** Number of furrows across the picture. */
  furrows: number;
  /** How many times a plate is longer than wide. */
  stretched?: number;
  deep?: number;
}

/** Plates with furrows between them, along the trunk. */
export const furrowedBark =
  ({ furrows, stretched = 5, deep = 1 }: BarkForm): GroundBuilder =>
  (name, size) => {
    const plates = cells(name, furrows, Math.max(2, Math.round(furrows / stretched)), 0.95);
    const bent = roughNoise(`${name} bent`, 5, { octaves: 5, down: 4 });
    const fibres = roughNoise(`${name} fibres`, furrows * 3, { octaves: 5, gain: 0.65, down: furrows });
    const stains = roughNoise(`${name} stains`, 4, { octaves: 5 });
    const shades = new Field(size);
    const heights = new Field(size)
      .paint((u, v, _old, x, y) => {
        const { near, next, id } = plates(u + 0.12 * bent(u, v) + 0.012 * fibres(u, v), v + 0.1 * bent(v, u));
        const plate = smoothStep(0, 0.42, next - near);
        shades.set(
          x,
          y,
          lerp(0.2, 0.42 + 0.16 * id, plate) * (0.6 + 0.75 * fibres(u, v)) * (0.85 + 0.3 * stains(u, v)),
        );
        return deep * 0.7 * Math.sqrt(plate) + 0.34 * fibres(u, v) + 0.08 * id;
      })
      .normalised();
    return { heights, shades: photographed(heights, shades, { relief: 3.4, hollows: 1.6, radius: size >> 6 }) };
  };

/** Smooth bark that comes off in flakes, light where it is new. */
export const flakingBark: GroundBuilder = (name, size) => {
  const [bent, skin] = [
    roughNoise(`${name} bent`, 6, { octaves: 5, gain: 0.55 }),
    roughNoise(`${name} skin`, 30, { octaves: 4, down: 20 }),
  ];
  const layers = [6, 9, 14].map((across, i) => cells(`${name}${i}`, across, Math.round(across * 0.6), 0.95));
  const shades = new Field(size);
  const heights = new Field(size)
    .paint((u, v, _old, x, y) => {
      const [bu, bv] = [u + 0.16 * bent(u, v), v + 0.16 * bent(v, u)];
      let [height, shade] = [0, 0.68];
      layers.forEach((layer, i) => {
        const { id, near, next } = layer(bu, bv);
        if (id < 0.5) return;
        const flake = smoothStep(0.02, 0.06, next - near);
        height += 0.3 * flake;
        shade = lerp(shade, [0.5, 0.38, 0.28][i] + 0.1 * id, flake);
      });
      shades.set(x, y, shade * (0.8 + 0.4 * skin(u, v)));
      return height + 0.1 * skin(u, v);
    })
    .normalised();
  return { heights, shades: photographed(heights, shades, { relief: 2.6, hollows: 0.8, radius: size >> 7 }) };
};

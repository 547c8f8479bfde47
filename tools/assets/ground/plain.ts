// Surfaces that people pour, roll or spread: asphalt, concrete, plaster.
import { lerp, smoothStep } from "../../../src/core/easing";
import { Field } from "../kit/field";
import { photographed } from "../kit/relief";
import { cells, ridges, roughNoise } from "../kit/tiling";
import type { GroundBuilder } from "./ground";

/** Broken stones of a few millimetres in dark tar; the more worn, the more of them show. */
export const asphalt =
  (stonesMm: number, worn = 0.5): GroundBuilder =>
  (name, size, metres) => {
    const [fine, coarse] = [0.7, 1.4].map((wider, i) =>
      cells(`${name}${i}`, Math.round((metres * 1000) / stonesMm / wider), undefined, 0.95),
    );
    const [stains, grit] = [
      roughNoise(`${name} stains`, 6, { octaves: 4 }),
      roughNoise(`${name} grit`, size >> 3, { octaves: 2, gain: 0.8 }),
    ];
    const shades = new Field(size);
    const heights = new Field(size).paint((u, v, _old, x, y) => {
      let [height, shade] = [0.1, 0.24];
      for (const [layer, share] of [
        [fine, 0.55],
        [coarse, 0.25 + 0.3 * worn],
      ] as const) {
        const { near, next, id } = layer(u, v);
        const stone = id < share ? smoothStep(0.06, 0.24, Math.min(next - near, 1.4 * (0.66 - near))) : 0;
        height = Math.max(height, stone * (0.6 + (0.4 * id) / share));
        shade = lerp(shade, 0.3 + 0.26 * (id / share) ** 2, stone);
      }
      shades.set(x, y, shade * (0.85 + 0.3 * stains(u, v)) * (0.85 + 0.3 * grit(u, v)));
      return height;
    });
    return { heights, shades: photographed(heights, shades, { relief: 0.7, hollows: 0.5, radius: size >> 8 }) };
  };

/** Concrete from boards: pores, stains, the joints of the formwork. `stones` shows washed pebbles in it. */
export const concrete =
  ({ stones = 0 } = {}): GroundBuilder =>
  (name, size, metres) => {
    const pores = cells(`${name} pores`, Math.round(metres * 26));
    const pebbles = cells(`${name} pebbles`, Math.round(metres * 24), undefined, 0.9);
    const stains = roughNoise(`${name} stains`, 4, { octaves: 7, gain: 0.6 });
    const runs = roughNoise(`${name} runs`, 18, { octaves: 4, down: 2 });
    const grain = roughNoise(`${name} grain`, size >> 3, { octaves: 2, gain: 0.8 });
    const shades = new Field(size);
    const heights = new Field(size)
      .paint((u, v, _old, x, y) => {
        const pore = pores(u, v);
        const hole = pore.id > 0.72 ? smoothStep(0.24 * pore.id, 0.1 * pore.id, pore.near) : 0;
        const pebble = pebbles(u, v);
        const stone = pebble.id < stones ? smoothStep(0.06, 0.16, pebble.next - pebble.near) : 0;
        const board = stones > 0 ? 0 : smoothStep(0.0022, 0.0008, Math.abs(v * 4 - Math.round(v * 4)) / 4);
        const bare =
          (0.32 + 0.36 * stains(u, v) + 0.12 * runs(u, v)) *
          (0.9 + 0.2 * grain(u, v)) *
          (1 - 0.5 * hole) *
          (1 - 0.35 * board);
        shades.set(x, y, lerp(bare, 0.3 + (0.45 * pebble.id) / (stones || 1), stone));
        return (
          0.5 +
          0.14 * stains(u, v) +
          0.05 * grain(u, v) -
          0.4 * hole -
          0.25 * board +
          0.35 * stone * Math.sqrt(smoothStep(0, 0.6, pebble.next - pebble.near))
        );
      })
      .normalised();
    return { heights, shades: photographed(heights, shades, { relief: 2.2, hollows: 1, radius: size >> 8 }) };
  };

/** Plaster spread by hand, with grains in it and a few hair cracks. */
export const plaster =
  (grainMm = 3): GroundBuilder =>
  (name, size, metres) => {
    const grains = cells(`${name} grains`, Math.round((metres * 1000) / grainMm / 1.5));
    const strokes = roughNoise(`${name} strokes`, Math.round(metres * 6), {
      octaves: 5,
      gain: 0.55,
      down: Math.round(metres * 9),
    });
    const stains = roughNoise(`${name} stains`, 3, { octaves: 6 });
    const split = ridges(`${name} cracks`, 3, 3);
    const shades = new Field(size);
    const heights = new Field(size)
      .paint((u, v, _old, x, y) => {
        const { near, id } = grains(u, v);
        const grain = smoothStep(0.55, 0.1, near) * id;
        const crack = smoothStep(0.93, 0.97, split(u, v));
        shades.set(x, y, (0.4 + 0.18 * stains(u, v) + 0.1 * grain) * (1 - 0.3 * crack));
        return 0.6 * strokes(u, v) + 0.28 * grain - 0.2 * crack;
      })
      .normalised();
    return { heights, shades: photographed(heights, shades, { relief: 3.2, hollows: 1.1, radius: size >> 7 }) };
  };

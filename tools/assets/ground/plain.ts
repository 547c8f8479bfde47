// What people pour, roll and spread.
import { lerp, smoothStep } from "../../../src/core/easing";
import { Field } from "../kit/field";
import { photographed } from "../kit/relief";
import { cells, ridges, roughNoise } from "../kit/tiling";
import type { GroundBuilder } from "./ground";

/** Stones of a few millimetres in dark tar. */
export const asphalt = (stonesMm: number, worn = 0.5): GroundBuilder => (name, size, metres) => {
  const fine = cells(name, Math.round(metres * 1000 / stonesMm / 1.4));
  const coarse = cells(`${name} coarse`, Math.round(metres * 1000 / stonesMm / 2.4));
  const stains = roughNoise(`${name} stains`, 6, { octaves: 4 });
  const shades = new Field(size);
  const heights = new Field(size).paint((u, v, _old, x, y) => {
    const small = fine(u, v);
    const [dust, grain] = [smoothStep(0.5, 0.15, small.near) * (0.35 + 0.4 * small.id), 0.24 + 0.22 * small.id];
    const { near, id } = coarse(u, v);
    const big = id > 0.8 - 0.35 * worn ? smoothStep(0.5, 0.2, near) : 0;
    shades.set(x, y, (big > 0.3 ? 0.36 + 0.4 * (id - 0.45) : grain) * (0.85 + 0.3 * stains(u, v)));
    return Math.max(dust, big * 0.9);
  });
  return { heights, shades: photographed(heights, shades, { relief: 0.9, hollows: 0.8, radius: size >> 8 }) };
};

/** Concrete from boards: pores, stains, the joints of the formwork. `stones` shows washed pebbles in it. */
export const concrete = ({ stones = 0 } = {}): GroundBuilder => (name, size, metres) => {
  const pores = cells(`${name} pores`, Math.round(metres * 26));
  const pebbles = cells(`${name} pebbles`, Math.round(metres * 24), undefined, 0.9);
  const [stains, runs, grain] = [roughNoise(`${name} stains`, 4, { octaves: 7, gain: 0.6 }), roughNoise(`${name} runs`, 18, { octaves: 4, down: 2 }), roughNoise(`${name} grain`, size >> 3, { octaves: 2, gain: 0.8 })];
  const shades = new Field(size);
  const heights = new Field(size).paint((u, v, _old, x, y) => {
    const pore = pores(u, v);
    const hole = pore.id > 0.72 ? smoothStep(0.24 * pore.id, 0.1 * pore.id, pore.near) : 0;
    const pebble = pebbles(u, v);
    const stone = pebble.id < stones ? smoothStep(0.06, 0.16, pebble.next - pebble.near) : 0;
    const board = stones > 0 ? 0 : smoothStep(0.0022, 0.0008, Math.abs(v * 4 - Math.round(v * 4)) / 4);
    const bare = (0.32 + 0.36 * stains(u, v) + 0.12 * runs(u, v)) * (0.9 + 0.2 * grain(u, v)) * (1 - 0.5 * hole) * (1 - 0.35 * board);
    shades.set(x, y, lerp(bare, 0.3 + 0.45 * pebble.id / (stones || 1), stone));
    return 0.5 + 0.14 * stains(u, v) + 0.05 * grain(u, v) - 0.4 * hole - 0.25 * board + 0.35 * stone * Math.sqrt(smoothStep(0, 0.6, pebble.next - pebble.near));
  }).normalised();
  return { heights, shades: photographed(heights, shades, { relief: 2.2, hollows: 1, radius: size >> 8 }) };
};

/** Plaster spread by hand, with grains in it and a few hair cracks. */
export const plaster = (grainMm = 3): GroundBuilder => (name, size, metres) => {
  const grains = cells(`${name} grains`, Math.round(metres * 1000 / grainMm / 1.5));
  const [strokes, stains, split] = [roughNoise(`${name} strokes`, Math.round(metres * 6), { octaves: 5, gain: 0.55, down: Math.round(metres * 9) }), roughNoise(`${name} stains`, 3, { octaves: 6 }), ridges(`${name} cracks`, 3, 3)];
  const shades = new Field(size);
  const heights = new Field(size).paint((u, v, _old, x, y) => {
    const { near, id } = grains(u, v);
    const grain = smoothStep(0.55, 0.1, near) * id;
    const crack = smoothStep(0.93, 0.97, split(u, v));
    shades.set(x, y, (0.4 + 0.18 * stains(u, v) + 0.1 * grain) * (1 - 0.3 * crack));
    return 0.6 * strokes(u, v) + 0.28 * grain - 0.2 * crack;
  }).normalised();
  return { heights, shades: photographed(heights, shades, { relief: 3.2, hollows: 1.1, radius: size >> 7 }) };
};

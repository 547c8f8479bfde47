import { lerp, smoothStep } from "../../../src/core/easing";
import { Field } from "../kit/field";
import { photographed } from "../kit/relief";
import { cells, ridges, roughNoise } from "../kit/tiling";
import type { GroundBuilder } from "./ground";

interface SoilForm {
  /** Width of the largest lumps, in centimetres. */
  clodsCm?: number;
  /** Share of the ground that shows small stones. */
  stones?: number;
  /** Dried mud, 0 to 1. */
  cracked?: number;
}

/** Crumbly earth: lumps in three sizes, and stones between them. */
export const soil = ({ clodsCm = 7, stones = 0.2, cracked = 0 }: SoilForm = {}): GroundBuilder => (name, size, metres) => {
  const across = Math.round(metres * 100 / clodsCm);
  const lumps = [1, 2.3, 5].map((finer, i) => ({ at: cells(`${name}${i}`, Math.round(across * finer), undefined, 0.95), share: [0.5, 0.32, 0.18][i] }));
  const pebbles = cells(`${name} pebbles`, Math.round(metres * 38));
  const [bent, crumbs, plates] = [roughNoise(`${name} bent`, 8, { octaves: 5 }), roughNoise(`${name} crumbs`, across * 2, { octaves: 4, gain: 0.7 }), cells(`${name} plates`, Math.round(metres * 7))];
  const shades = new Field(size);
  const heights = new Field(size).paint((u, v, _old, x, y) => {
    const [bu, bv] = [u + 0.05 * bent(u, v), v + 0.05 * bent(v, u)];
    let height = 0.45 * crumbs(u, v);
    let shade = 0.26 + 0.3 * crumbs(v, u);
    for (const { at, share } of lumps) {
      const { near, id } = at(bu, bv);
      height += share * smoothStep(0.75, 0.1, near) * (0.35 + 0.65 * id);
      shade += share * 0.16 * id;
    }
    const { near, id } = pebbles(bu, bv);
    const stone = id < stones ? smoothStep(0.42, 0.3, near) : 0;
    height = lerp(height, 0.62 + 0.3 * smoothStep(0.42, 0, near), stone);
    shade = lerp(shade, 0.5 + 0.35 * id / (stones || 1), stone);
    if (cracked > 0) {
      const { near: inPlate, next } = plates(bu, bv);
      const crack = cracked * smoothStep(0.09, 0.02, next - inPlate);
      height -= 0.6 * crack;
      shade *= 1 - 0.5 * crack;
    }
    shades.set(x, y, shade);
    return height;
  }).normalised();
  return { heights, shades: photographed(heights, shades, { relief: 3.2, hollows: 1.5, radius: Math.round(size / metres * clodsCm / 250) }) };
};

interface SandForm {
  /** Between ripples of the wind, in centimetres; 0 without. */
  ripplesCm?: number;
  /** Shells and small stones for each square metre. */
  bitsPerM2?: number;
}

/** Fine sand, trodden or rippled. */
export const sand = ({ ripplesCm = 0, bitsPerM2 = 60 }: SandForm = {}): GroundBuilder => (name, size, metres) => {
  const waves = ripplesCm > 0 ? Math.round(metres * 100 / ripplesCm) : 0;
  const [bent, dents, grains] = [roughNoise(`${name} bent`, 3, { octaves: 4 }), roughNoise(`${name} dents`, Math.round(metres * 4), { octaves: 5, gain: 0.55 }), roughNoise(`${name} grains`, size >> 3, { octaves: 2, gain: 0.8 })];
  const bits = cells(`${name} bits`, Math.round(metres * 16));
  const share = bitsPerM2 / 256;
  const shades = new Field(size);
  const heights = new Field(size).paint((u, v, _old, x, y) => {
    const phase = v * waves + u * Math.round(waves * 0.3) + 0.2 * waves * bent(u, v);
    // Steep on one side, as the wind leaves them.
    const ripple = waves > 0 ? Math.sin(2 * Math.PI * phase + 0.6 * Math.sin(2 * Math.PI * phase)) * 0.5 + 0.5 : 0;
    const { near, id } = bits(u, v);
    const bit = id < share ? smoothStep(0.22, 0.14, near) : 0;
    shades.set(x, y, lerp(0.44 + 0.16 * grains(u, v) + 0.1 * (dents(u, v) - 0.5), 0.25 + 0.6 * id / share, bit));
    return 0.55 * dents(u, v) + 0.3 * ripple * (0.4 + 0.6 * bent(v, u)) + 0.05 * grains(u, v) + 0.12 * bit;
  }).normalised();
  return { heights, shades: photographed(heights, shades, { relief: 7 * size / 1024, hollows: 1, radius: size >> 6 }) };
};

/** Snow: soft humps, with a crust where the wind has been. */
export const snow = ({ crust = 0.4, lumps = 0 }: { crust?: number; lumps?: number } = {}): GroundBuilder => (name, size, metres) => {
  const [humps, edges, grains] = [roughNoise(name, Math.round(metres), { octaves: 5, gain: 0.45 }), ridges(`${name} crust`, Math.round(metres * 1.4), 4), roughNoise(`${name} grains`, size >> 3, { octaves: 2, gain: 0.8 })];
  const clods = cells(`${name} lumps`, Math.round(metres * 12));
  const shades = new Field(size);
  const heights = new Field(size).paint((u, v, _old, x, y) => {
    const { near, id } = clods(u, v);
    const lump = id < lumps ? smoothStep(0.5, 0.1, near) * id / lumps : 0;
    shades.set(x, y, 0.5 + 0.14 * grains(u, v) + 0.08 * lump);
    return humps(u, v) + crust * 0.35 * edges(u, v) + 0.25 * lump + 0.02 * grains(u, v);
  }).normalised();
  return { heights, shades: photographed(heights, shades, { relief: 8 * size / 1024, hollows: 0.7, radius: size >> 5 }) };
};

/** Black ice with white cracks and frozen bubbles. */
export const ice: GroundBuilder = (name, size, metres) => {
  const [bent, clouds] = [roughNoise(`${name} bent`, 4, { octaves: 5 }), roughNoise(`${name} clouds`, 5, { octaves: 6, gain: 0.6 })];
  const [large, small, bubbles] = [cells(`${name} large`, 4), cells(`${name} small`, 11), cells(`${name} bubbles`, Math.round(metres * 9))];
  const shades = new Field(size);
  const heights = new Field(size).paint((u, v, _old, x, y) => {
    const [bu, bv] = [u + 0.09 * bent(u, v), v + 0.09 * bent(v, u)];
    const line = (at: typeof large, width: number) => {
      const { near, next } = at(bu, bv);
      return smoothStep(width, 0, next - near);
    };
    const crack = Math.max(line(large, 0.035), 0.6 * line(small, 0.035) * smoothStep(0.45, 0.6, clouds(v, u)));
    const { near, id } = bubbles(u, v);
    const bubble = id > 0.75 ? smoothStep(0.3, 0.2, near) * smoothStep(0.5, 0.62, clouds(u, v)) : 0;
    shades.set(x, y, 0.26 + 0.3 * clouds(u, v) + 0.42 * crack + 0.18 * bubble);
    return 0.5 * clouds(u, v) + 0.25 * crack;
  }).normalised();
  return { heights, shades };
};

import { lerp, smoothStep } from "../../../src/core/easing";
import { Field } from "../kit/field";
import { photographed } from "../kit/relief";
import { cells, ridges, roughNoise } from "../kit/tiling";
import type { GroundBuilder } from "./ground";

interface SandForm {
  /** Distance between ripples of the wind, in centimetres; 0 for sand without ripples. */
  ripplesCm?: number;
  /** Shells and small stones for each square metre. */
  bitsPerM2?: number;
}

/** Fine sand, trodden or rippled. */
export const sand =
  ({ ripplesCm = 0, bitsPerM2 = 60 }: SandForm = {}): GroundBuilder =>
  (name, size, metres) => {
    const waves = ripplesCm > 0 ? Math.round((metres * 100) / ripplesCm) : 0;
    const bent = roughNoise(`${name} bent`, 3, { octaves: 4 });
    const dents = roughNoise(`${name} dents`, Math.round(metres * 4), { octaves: 5, gain: 0.55 });
    const grains = roughNoise(`${name} grains`, size >> 3, { octaves: 2, gain: 0.8 });
    const bits = cells(`${name} bits`, Math.round(metres * 16));
    const share = bitsPerM2 / 256;
    const shades = new Field(size);
    const heights = new Field(size)
      .paint((u, v, _old, x, y) => {
        const phase = v * waves + u * Math.round(waves * 0.3) + 0.2 * waves * bent(u, v);
        // Ripples are steep on one side, as the wind leaves them.
        const ripple = waves > 0 ? Math.sin(2 * Math.PI * phase + 0.6 * Math.sin(2 * Math.PI * phase)) * 0.5 + 0.5 : 0;
        const { near, id } = bits(u, v);
        const bit = id < share ? smoothStep(0.22, 0.14, near) : 0;
        shades.set(x, y, lerp(0.44 + 0.16 * grains(u, v) + 0.1 * (dents(u, v) - 0.5), 0.25 + (0.6 * id) / share, bit));
        return 0.55 * dents(u, v) + 0.3 * ripple * (0.4 + 0.6 * bent(v, u)) + 0.05 * grains(u, v) + 0.12 * bit;
      })
      .normalised();
    return {
      heights,
      shades: photographed(heights, shades, { relief: (7 * size) / 1024, hollows: 1, radius: size >> 6 }),
    };
  };

/** Snow: soft humps, with a crust where the wind has been. Trodden snow has more humps, and smaller ones. */
export const snow =
  ({ crust = 0.4, humpsPerM = 1 } = {}): GroundBuilder =>
  (name, size, metres) => {
    const humps = roughNoise(name, Math.round(metres * humpsPerM), { octaves: 5, gain: 0.45 });
    const [edges, grains] = [
      ridges(`${name} crust`, Math.round(metres * 1.4), 4),
      roughNoise(`${name} grains`, size >> 3, { octaves: 2, gain: 0.8 }),
    ];
    const heights = new Field(size)
      .paint((u, v) => humps(u, v) + crust * 0.35 * edges(u, v) + 0.02 * grains(u, v))
      .normalised();
    const shades = new Field(size).paint((u, v) => 0.5 + 0.14 * grains(u, v));
    return {
      heights,
      shades: photographed(heights, shades, { relief: (8 * size) / 1024, hollows: 0.7, radius: size >> 5 }),
    };
  };

/** Black ice with white cracks and frozen bubbles. */
export const ice: GroundBuilder = (name, size, metres) => {
  const [bent, clouds] = [
    roughNoise(`${name} bent`, 4, { octaves: 5 }),
    roughNoise(`${name} clouds`, 5, { octaves: 6, gain: 0.6 }),
  ];
  const [large, small, bubbles] = [
    cells(`${name} large`, 4),
    cells(`${name} small`, 11),
    cells(`${name} bubbles`, Math.round(metres * 9)),
  ];
  const shades = new Field(size);
  const heights = new Field(size)
    .paint((u, v, _old, x, y) => {
      const [bu, bv] = [u + 0.09 * bent(u, v), v + 0.09 * bent(v, u)];
      const line = (at: typeof large, width: number) => {
        const { near, next } = at(bu, bv);
        return smoothStep(width, 0, next - near);
      };
      const crack = Math.max(
        line(large, 0.03) * smoothStep(0.3, 0.55, bent(v, u)),
        0.6 * line(small, 0.04) * smoothStep(0.48, 0.62, clouds(v, u)),
      );
      const { near, id } = bubbles(u, v);
      const bubble = id > 0.75 ? smoothStep(0.3, 0.2, near) * smoothStep(0.5, 0.62, clouds(u, v)) : 0;
      shades.set(x, y, 0.26 + 0.3 * clouds(u, v) + 0.34 * crack + 0.18 * bubble);
      return 0.5 * clouds(u, v) + 0.25 * crack;
    })
    .normalised();
  return { heights, shades };
};

import { lerp, smoothStep } from "../../../src/core/easing";
import { fract } from "../../../src/core/numbers";
import { Field } from "../kit/field";
import { photographed } from "../kit/relief";
import { roughNoise } from "../kit/tiling";
import { courses } from "./courses";
import type { GroundBuilder } from "./ground";

/** Clay tiles with a round back, each row lying on the one below. */
export const tiles: GroundBuilder = (name, size, metres) => {
  const at = courses(name, { across: Math.round(metres / 0.21), rows: Math.round(metres / 0.3), shift: 0 });
  const [skin, stains] = [
    roughNoise(`${name} skin`, 24, { octaves: 5, gain: 0.6 }),
    roughNoise(`${name} stains`, 5, { octaves: 5 }),
  ];
  const shades = new Field(size);
  const heights = new Field(size)
    .paint((u, v, _old, x, y) => {
      const { x: across, y: up, id } = at(u, v + 0.004 * Math.sin(u * 2 * Math.PI * 7));
      const back =
        across < 0.7 ? Math.sin((Math.PI * across) / 0.7) ** 0.8 : -0.35 * Math.sin((Math.PI * (across - 0.7)) / 0.3);
      const seam = smoothStep(0.035, 0.01, Math.min(across, 1 - across));
      shades.set(
        x,
        y,
        (0.42 + 0.2 * id) *
          (0.75 + 0.5 * skin(u, v)) *
          (0.8 + 0.4 * stains(u, v)) *
          (1 - 0.45 * seam) *
          lerp(1, 0.8, up) *
          (0.72 + 0.42 * back),
      );
      return 0.5 * back + 0.9 * (1 - up) + 0.06 * skin(u, v) - 0.15 * seam;
    })
    .normalised();
  return {
    heights,
    shades: photographed(heights, shades, { relief: 5, hollows: 1.5, radius: Math.round(size / metres / 45) }),
  };
};

/** Thin stones nailed in rows, each covering the joints below. */
export const slates =
  (widthCm: number, heightCm: number): GroundBuilder =>
  (name, size, metres) => {
    const at = courses(name, {
      across: Math.round((metres * 100) / widthCm),
      rows: 2 * Math.round((metres * 50) / heightCm),
      uneven: 0.12,
      shift: 0.5,
    });
    const [skin, stains] = [
      roughNoise(`${name} skin`, 14, { octaves: 6, gain: 0.6, down: 40 }),
      roughNoise(`${name} stains`, 5, { octaves: 5 }),
    ];
    const shades = new Field(size);
    const heights = new Field(size)
      .paint((u, v, _old, x, y) => {
        const { x: across, y: up, id } = at(u, v + 0.006 * (stains(v, u) - 0.5));
        const gap = smoothStep(0.03, 0.012, Math.min(across, 1 - across));
        const edge = smoothStep(0, 0.05, up);
        shades.set(
          x,
          y,
          (0.34 + 0.3 * id) *
            (0.7 + 0.6 * skin(u, v)) *
            (0.85 + 0.3 * stains(u, v)) *
            (1 - 0.6 * gap) *
            lerp(1.25, 1, edge),
        );
        return 0.8 * (1 - up) + 0.16 * fract(id * 7) + 0.14 * skin(u, v) - 0.3 * gap;
      })
      .normalised();
    return {
      heights,
      shades: photographed(heights, shades, {
        relief: 3.4,
        hollows: 1.5,
        radius: Math.round(((size / metres) * heightCm) / 800),
      }),
    };
  };

/** Grey boards with their grain, knots and nails. */
export const planks: GroundBuilder = (name, size, metres) => {
  const rows = Math.round(metres / 0.15);
  const at = courses(name, { across: 1, rows, uneven: 0.15 });
  const bent = roughNoise(`${name} bent`, 3, { octaves: 3, down: 14 });
  const streaks = roughNoise(`${name} streaks`, 3, { octaves: 4, gain: 0.7, down: 110 });
  const wear = roughNoise(`${name} wear`, 6, { octaves: 5 });
  const shades = new Field(size);
  const heights = new Field(size)
    .paint((u, v, _old, x, y) => {
      const { x: along, y: up, edge, id } = at(u, v);
      // Rings of a trunk, cut lengthwise: they bulge around a knot.
      const knotAt = [fract(id * 31), 0.3 + 0.4 * fract(id * 13)];
      const [kx, ky] = [(along - knotAt[0]) * rows, up - knotAt[1]];
      const knot = Math.exp(-(kx * kx * 5 + ky * ky * 22));
      const rings = fract((up + id * 5) * 5 + 2.2 * bent(u, v) + 1.6 * knot * Math.sign(ky));
      const grain = 0.55 * Math.abs(rings * 2 - 1) + 0.45 * streaks(u, v);
      const gap = smoothStep(0.0035, 0.0012, edge);
      const nail =
        smoothStep(0.035, 0.02, Math.hypot((along - 0.02) * rows, (up - 0.25) * 1) * 0.5) +
        smoothStep(0.035, 0.02, Math.hypot((along - 0.02) * rows, up - 0.75) * 0.5);
      shades.set(
        x,
        y,
        (0.36 + 0.24 * id) *
          (0.62 + 0.7 * grain) *
          (0.8 + 0.4 * wear(u, v)) *
          (1 - 0.8 * gap) *
          (1 - 0.45 * knot ** 3) *
          (1 - 0.6 * Math.min(1, nail)),
      );
      return 0.6 + 0.18 * grain + 0.12 * id - 0.6 * gap;
    })
    .normalised();
  return { heights, shades: photographed(heights, shades, { relief: 2, hollows: 0.9, radius: size >> 7 }) };
};

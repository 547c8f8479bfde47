import { smoothStep } from "../../../src/core/easing";
import { fract } from "../../../src/core/numbers";
import { Field } from "../kit/field";
import { photographed } from "../kit/relief";
import { cells, ridges, roughNoise } from "../kit/tiling";
import type { GroundBuilder } from "./ground";

interface RockForm {
  /** Number of large faces across the picture. */
  faces?: number;
  /** Number of layers from top to bottom. */
  layers?: number;
  roughness?: number;
  /** Light spots of lichen, 0 to 1. */
  lichen?: number;
  /** Cracks that run through everything, 0 to 1. */
  cracks?: number;
}

/** Broken rock: tilted faces in three sizes, with rough skin. */
export const rock =
  ({ faces = 3, layers = 0, roughness = 0.55, lichen = 0, cracks = 0 }: RockForm = {}): GroundBuilder =>
  (name, size) => {
    const [bentX, bentY] = ["x", "y"].map((axis) => roughNoise(`${name} bent ${axis}`, 4, { octaves: 5, gain: 0.55 }));
    const skin = roughNoise(`${name} skin`, 12, { octaves: 6, gain: 0.62 });
    const broken = [1, 2.4, 5.4].map((finer, i) => ({
      at: cells(`${name}${i}`, Math.round(faces * finer)),
      share: 0.55 ** i,
    }));
    const split = ridges(`${name} cracks`, 3, 4);
    const heights = new Field(size)
      .paint((u, v) => {
        const [x, y] = [u + (bentX(u, v) - 0.5) * 0.2, v + (bentY(u, v) - 0.5) * 0.2];
        const rough = skin(u, v);
        let height = roughness * rough;
        for (const { at, share } of broken) {
          const { id, dx, dy, near, next } = at(x, y);
          const tilt = id * 40;
          height +=
            share *
            (0.45 * id + 0.55 * (dx * Math.cos(tilt) + dy * Math.sin(tilt)) - 0.14 * smoothStep(0.1, 0, next - near));
        }
        if (layers > 0)
          height +=
            0.5 * Math.abs(fract((y + 0.02 * rough) * layers) - 0.5) +
            0.3 * fract(((Math.floor((y + 0.02 * rough) * layers) + layers) % layers) * 0.37);
        return height - cracks * smoothStep(0.6, 0.85, split(u, v));
      })
      .normalised();
    const stains = roughNoise(`${name} stains`, 3, { octaves: 6, gain: 0.6 });
    const spots = roughNoise(`${name} lichen`, 9, { octaves: 5, gain: 0.6 });
    const grain = roughNoise(`${name} grain`, 90, { octaves: 3, gain: 0.8 });
    const shades = new Field(size).paint(
      (u, v) =>
        (0.3 + 0.45 * stains(u, v) + lichen * 0.35 * smoothStep(0.54, 0.6, spots(u, v))) *
        (0.5 + 0.55 * skin(v, u) + 0.45 * grain(u, v)),
    );
    return {
      heights,
      shades: photographed(heights, shades, { relief: (9 * size) / 1024, hollows: 2.6, radius: Math.round(size / 73) }),
    };
  };

import { lerp, smoothStep } from "../../../src/core/easing";
import { fract } from "../../../src/core/numbers";
import { Field } from "../kit/field";
import { photographed } from "../kit/relief";
import { strokes } from "../kit/strokes";
import { cells, roughNoise } from "../kit/tiling";
import type { GroundBuilder } from "./ground";

interface GravelForm {
  /** Width of the largest stones, in centimetres. */
  stonesCm: number;
  /** Shape of the stones: 0 for broken ones, 1 for those that water has washed round. */
  round?: number;
  /** Share of the ground that the largest stones cover; small ones and grit fill the rest. */
  coarse?: number;
  leavesPerM2?: number;
  /**
   * How earthy the ground is, 0 to 1: this share of its stones are lumps of earth, all of one shade, and every stone is
   * rougher.
   */
  earthy?: number;
}

/** Loose stones: large ones on smaller ones on grit. */
export const gravel =
  ({ stonesCm, round = 0.5, coarse = 0.5, leavesPerM2 = 0, earthy = 0 }: GravelForm): GroundBuilder =>
  (name, size, metres) => {
    const layers = [1, 1.9, 3.6, 7].map((finer, i) =>
      cells(`${name}${i}`, Math.round(((metres * 100) / stonesCm) * finer), undefined, 0.8),
    );
    const [bent, skin] = [
      roughNoise(`${name} bent`, 24, { octaves: 3 }),
      roughNoise(`${name} skin`, 40, { octaves: 4, gain: 0.6 }),
    ];
    const wobble = ((1 - round) * 0.03 + 0.006 + 0.05 * earthy) / metres;
    const corner = lerp(1.2, 0.62, round);
    const shades = new Field(size);
    const heights = new Field(size)
      .paint((u, v, _old, x, y) => {
        const [bu, bv] = [u + (bent(u, v) - 0.5) * wobble * 2, v + (bent(v, u) - 0.5) * wobble * 2];
        let [height, shade] = [0.05, 0.16];
        for (let i = layers.length - 1; i >= 0; i--) {
          const { near, next, id, dx, dy } = layers[i](bu, bv);
          if (i < 3 && fract(id * 17) > (i === 0 ? coarse : 0.75)) continue;
          // Round stones lose their corners.
          const inside = Math.min(next - near, 1.6 * (corner - near));
          const stone = smoothStep(0.03, 0.1, inside);
          const tilt = (1 - round) * 0.35 * (dx * Math.cos(id * 50) + dy * Math.sin(id * 50));
          const dome = lerp(smoothStep(0, 0.22, inside), Math.sqrt(smoothStep(0, 0.75, inside)), round);
          const top = (0.2 + 0.62 * 0.58 ** i) * dome + tilt * 0.58 ** i;
          if (top < height) continue;
          height = lerp(height, top, stone);
          shade = lerp(
            shade,
            (0.3 + 0.45 * (fract(id * 23) < earthy ? 0.35 : fract(id * 7))) *
              lerp(0.78 + 0.44 * skin(u, v), 0.35 + 1.3 * skin(u, v), earthy),
            stone,
          );
        }
        shades.set(x, y, shade);
        return height + lerp(0.04, 0.4, earthy) * skin(u, v);
      })
      .normalised();
    const perCm = size / metres / 100;
    const growth = leavesPerM2 > 0 ? scattered(heights, shades, name, leavesPerM2 * metres ** 2, perCm) : undefined;
    return {
      heights,
      shades: photographed(heights, shades, { relief: 2.6, hollows: 1.3, radius: Math.round(stonesCm * 0.3 * perCm) }),
      growth,
    };
  };

/** Strews leaves on top, and returns a field that is 1 where they lie and 0 elsewhere. */
function scattered(heights: Field, shades: Field, name: string, count: number, perCm: number): Field {
  const [onTop, leaves] = [new Field(heights.size), new Field(heights.size)];
  strokes(onTop, leaves, `${name} leaves`, count, {
    length: [4 * perCm, 8 * perCm],
    width: [perCm, 2 * perCm],
    curl: 0.06 / perCm,
    leaf: true,
  });
  heights.paint((_u, _v, height, x, y) => (leaves.at(x, y) > 0 ? 0.75 + 0.25 * onTop.at(x, y) : height));
  shades.paint((_u, _v, shade, x, y) => leaves.at(x, y) || shade);
  return leaves.paint((_u, _v, leaf) => (leaf > 0 ? 1 : 0));
}

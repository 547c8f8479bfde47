import { lerp } from "../../../src/core/easing";
import { clamp } from "../../../src/core/numbers";
import { chance } from "./chance";
import type { Field } from "./field";

interface StrokeForm {
  /** Least and greatest length in pixels. `width` is such a range for half the width. */
  length: readonly [number, number];
  width: readonly [number, number];
  /** Most that a stroke bends with each step of `stepPx`, in radians. */
  curl?: number;
  /**
   * Whether strokes are leaves, pointed at both ends, with a darker rib along the middle. Otherwise they get thin
   * towards the tip: blades, needles, straw, twigs.
   */
  leaf?: boolean;
}

const stepPx = 0.7;

/**
 * Strews strokes on top of each other, the later the higher, and writes their heights (0 to 1) and shades where they
 * cover what was there.
 */
export function strokes(
  heights: Field,
  shades: Field,
  seed: string,
  count: number,
  { length, width, curl = 0.02, leaf = false }: StrokeForm,
): void {
  const draw = chance(seed);
  for (let stroke = 0; stroke < count; stroke++) {
    let [x, y, heading] = [draw() * heights.size, draw() * heights.size, draw() * 2 * Math.PI];
    const [lengthPx, halfWidthPx, bend] = [draw.between(...length), draw.between(...width), draw.between(-curl, curl)];
    const ground = (stroke / count) * 0.7 + draw() * 0.15;
    const shade = lerp(0.35, 1, draw());
    for (let at = 0; at < lengthPx; at += stepPx) {
      const share = at / lengthPx;
      const half = leaf
        ? halfWidthPx * Math.sin(Math.PI * clamp(share, 0.04, 0.97)) ** 0.7
        : halfWidthPx * (1 - share * 0.75);
      heading += bend;
      const [cos, sin] = [Math.cos(heading), Math.sin(heading)];
      x += cos * stepPx;
      y += sin * stepPx;
      const ridge = ground + 0.2 * (share - share * share * 0.6);
      const reach = Math.ceil(half);
      for (let dy = -reach; dy <= reach; dy++) {
        for (let dx = -reach; dx <= reach; dx++) {
          const offCentre = (dx * dx + dy * dy) / (half * half);
          if (offCentre > 1) continue;
          const aside = Math.abs(cos * dy - sin * dx);
          const height = ridge - 0.05 * offCentre + (leaf ? (0.03 * aside) / half : 0);
          const [px, py] = [Math.round(x) + dx, Math.round(y) + dy];
          if (height <= heights.at(px, py)) continue;
          heights.set(px, py, height);
          shades.set(px, py, shade * (leaf ? 0.75 + 0.25 * Math.min(1, aside * 1.2) : 0.7 + 0.3 * share));
        }
      }
    }
  }
}

import { lerp, smoothStep } from "../../../src/core/easing";
import { clamp } from "../../../src/core/numbers";
import { noise3 } from "../kit/noise";
import type { Point } from "../kit/vectors";
import { headOf } from "./body";
import type { QuadrupedForm } from "./form";

/**
 * How a coat differs from its own colour: darker along the spine, at the face and down the legs, paler below, and never
 * the same all over.
 */
export function countershade(form: QuadrupedForm): (place: Point, normal: Point) => number {
  const {
    trunk,
    fore,
    coat: { contrast = 1 },
  } = form;
  const { poll, nose } = headOf(form);
  const lengthM = nose[2] - trunk[0][0];
  return ([x, y, z], [, up]) => {
    const found = trunk.findIndex(([at]) => at >= z);
    const next = found < 0 ? trunk.length - 1 : Math.max(1, found);
    const share = clamp((z - trunk[next - 1][0]) / (trunk[next][0] - trunk[next - 1][0]), 0, 1);
    const [back, belly] = [1, 2].map((line) => lerp(trunk[next - 1][line], trunk[next][line], share));
    const height = (y - belly) / (back - belly);
    const isHead = smoothStep(
      0,
      0.7,
      ((y - poll[1]) * (nose[1] - poll[1]) + (z - poll[2]) * (nose[2] - poll[2])) /
        ((nose[1] - poll[1]) ** 2 + (nose[2] - poll[2]) ** 2),
    );
    const isLeg = smoothStep(belly, lerp(belly, fore.knee[0], 0.9), y);
    const spine = 0.16 * smoothStep(0.8, 1, height) * Math.max(0, up);
    const below = 0.44 * smoothStep(0.5, 0.05, height) * (1 - isLeg) + 0.14 * Math.max(0, -up) * (1 - isLeg);
    const patches = 0.22 * (noise3((x * 2.6) / lengthM + 3, (y * 2.6) / lengthM, (z * 3.4) / lengthM, 21) - 0.5);
    return contrast * ((below - spine) * (1 - isHead) - 0.3 * isLeg - 0.16 * isHead + patches);
  };
}

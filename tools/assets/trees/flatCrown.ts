import { lerp } from "../../../src/core/easing";
import { chance } from "../kit/chance";
import type { Detail } from "../kit/growth/detail";
import { foliageOn } from "../kit/growth/foliage";
import type { Clump, Outline } from "../kit/growth/leaves";
import { snowed } from "../kit/growth/cover";
import { joined, shaded, triangleCount, tube } from "../kit/mesh";
import type { Part } from "../kit/model";
import { noise3 } from "../kit/noise";
import type { Ramp } from "../kit/ramp";
import { type Point, times } from "../kit/vectors";

export interface FlatCrownForm {
  heightM: number;
  /** Height of the lowest cushion of needles, and how many there are. */
  footM: number;
  cushions: number;
  cushionM: number;
  /** How far out they stand, and their height against their radius. */
  spreadM: number;
  flat: number;
  trunkM: number;
  lean: number;
  crooked: number;
  needles: Ramp;
  /** From the foot up. */
  bark: Ramp;
  snow?: number;
}

const budgets: Record<Detail, { triangles: number; sides: number; rings: number }> = {
  full: { triangles: 4900, sides: 8, rings: 8 },
  plain: { triangles: 2350, sides: 6, rings: 5 },
  low: { triangles: 500, sides: 3, rings: 3 },
};

/** Cushions of needles at the ends of crooked boughs: pines and acacias. */
export function flatCrown(name: string, form: FlatCrownForm, detail: Detail): Part[] {
  const { heightM, footM, cushionM, spreadM, flat, trunkM, lean, crooked } = form;
  const { triangles, sides, rings } = budgets[detail];
  const draw = chance(name);
  const phase = draw() * 6;
  const trunkAt = (share: number): Point => [
    lean * share ** 1.4 + crooked * Math.sin(share * 7 + phase) * share, share * (heightM - flat * cushionM), crooked * Math.sin(share * 5 + phase + 2) * share,
  ];
  const ends = Array.from({ length: form.cushions }, (_, i): Clump => {
    const up = form.cushions === 1 ? 1 : i / (form.cushions - 1);
    const radiusM = cushionM * lerp(0.8, 1, up) * draw.between(0.85, 1.15);
    const share = lerp(footM / heightM, 1, up);
    const [x, y, z] = trunkAt(share);
    const [turn, out] = [phase + i * 2.4, spreadM * (up === 1 ? 0.1 : lerp(1, 0.55, up) * draw.between(0.8, 1.15))];
    return { at: [x + Math.cos(turn) * out, y + (up === 1 ? 0 : 0.12 * out), z + Math.sin(turn) * out], radius: [radiusM, radiusM * flat, radiusM] };
  });
  const limbs = ends.slice(0, -1).filter((_, i) => detail !== "low" || i % 2 === 0).map(({ at: [x, y, z] }) => {
    const share = Math.max(0.3, (y - 0.5 * Math.hypot(x, z)) / heightM);
    const from = trunkAt(share);
    const middle: Point = [lerp(from[0], x, 0.5), lerp(from[1], y, 0.35), lerp(from[2], z, 0.5)];
    return tube(detail === "low" ? [from, [x, y, z]] : [from, middle, [x, y, z]], detail === "low" ? [0.3 * trunkM, 0.1 * trunkM] : [0.45 * trunkM, 0.3 * trunkM, 0.12 * trunkM], Math.max(3, sides - 3));
  });
  const shares = Array.from({ length: rings + 1 }, (_, i) => (i / rings) ** 1.3);
  const wood = shaded(joined(tube(shares.map(trunkAt), shares.map((share) => trunkM * (share === 0 ? 1.5 : lerp(1, 0.35, share))), sides), ...limbs),
    ([x, y, z]) => 0.75 * y / heightM + 0.35 * noise3(x * 6, y * 2.5, z * 6));

  const clumps = ends.flatMap((end, i) => cushion(end, detail === "full" ? 5 : 3, phase + i));
  const outline: Outline = { middle: [lean * 0.7, (footM + heightM) / 2 - 0.3 * cushionM, 0], reach: [spreadM + cushionM, (heightM - footM) / 2 + cushionM * 0.5, spreadM + cushionM] };
  const foliage = foliageOn(draw, clumps, outline, {
    triangles: triangles - triangleCount(wood), body: { full: 0.25, plain: 0.35, low: 0.6 }[detail], cover: { full: 0.9, plain: 0.7, low: 0.3 }[detail], breadth: 0.3,
  });
  const parts: Part[] = [
    { material: "rinde", mesh: wood, paint: { ramp: form.bark } },
    { material: "needles", mesh: foliage, paint: { ramp: form.needles } },
  ];
  return form.snow ? snowed(parts, form.snow, 0.3, 0.9) : parts;
}

/** Smaller clumps around a middle one. */
function cushion({ at, radius }: Clump, count: number, turn: number): Clump[] {
  return Array.from({ length: count }, (_, i) => {
    const [angle, out] = [turn + i / (count - 1) * 2 * Math.PI, i === 0 ? 0 : 0.5 * radius[0]];
    return {
      at: [at[0] + Math.cos(angle) * out, at[1] + (i === 0 ? 0.15 * radius[1] : -0.1 * radius[1]), at[2] + Math.sin(angle) * out],
      radius: times(radius, i === 0 ? 0.72 : 0.56),
    };
  });
}

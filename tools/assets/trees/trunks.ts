import { lerp } from "../../../src/core/easing";
import type { CrownForm } from "../kit/growth/crown";
import { joined, type Mesh, tube } from "../kit/mesh";
import { length, minus, plus, type Point } from "../kit/vectors";

export interface TrunkForm extends CrownForm {
  trunkM: number;
  /** How far the crown stands beside the foot. */
  lean?: number;
  /** Where the trunk parts into boughs. Without a fork, it runs up through its crown. */
  fork?: Fork;
}

/** Where a trunk ends below its leaves, and what carries them from there. */
interface Fork {
  atM: number;
  boughs: number;
  /** One more bough goes on to the top. */
  hasLeader?: boolean;
  /** Radius of the trunk at the fork, against that above its foot: pollards have a thick head. */
  head: number;
  /** How far the trunk swings out of its line. */
  crookedM: number;
}

interface TrunkDetail {
  limbs: number;
  sides: number;
  isFine: boolean;
}

/** All wood below and between the leaves, whose clumps are at `ends`. */
export const trunkAndLimbs = (form: TrunkForm, ends: readonly Point[], detail: TrunkDetail): Mesh =>
  form.fork ? forked(form, form.fork, ends, detail) : straight(form, ends, detail);

function straight(
  { footM, topM, trunkM, lean = 0 }: TrunkForm,
  ends: readonly Point[],
  { limbs, sides, isFine }: TrunkDetail,
): Mesh {
  const endM = footM + (topM - footM) * 0.6;
  const rings = isFine ? [0, 0.04, 0.12, 0.22, 0.34, 0.5, 0.75, 1] : [0, 0.12, 1];
  const bend = (y: number): Point => [
    (lean * y) / topM + trunkM * 0.5 * Math.sin(y * 0.9),
    y,
    trunkM * 0.4 * Math.sin(y * 0.7 + 1),
  ];
  const trunk = tube(
    rings.map((share) => bend(share * endM)),
    rings.map((share) => trunkM * (share === 0 ? 1.55 : 1.08 - 0.92 * share)),
    sides,
  );
  const reached = ends.filter((_, i) => i % Math.floor((ends.length * 0.8) / limbs) === 0).slice(0, limbs);
  return joined(
    trunk,
    ...reached.map(([x, y, z], i) => {
      const fromM = footM * 0.72 + (y - footM) * 0.35 + i * 0.05;
      const [fx, , fz] = bend(fromM);
      return tube(
        [
          [fx, fromM, fz],
          [fx + (x - fx) * 0.42, fromM + (y - fromM) * 0.62, fz + (z - fz) * 0.42],
          [x, y, z],
        ],
        [trunkM * 0.5, trunkM * 0.32, trunkM * 0.12],
        Math.max(3, sides - 3),
      );
    }),
  );
}

/** Boughs part below the leaves, each with a crook of its own, and limbs grow on them. */
function forked(
  { footM, topM, trunkM, lean = 0 }: TrunkForm,
  { atM, boughs, hasLeader, head, crookedM }: Fork,
  ends: readonly Point[],
  { limbs, sides, isFine }: TrunkDetail,
): Mesh {
  const axis = (y: number): Point => [
    (lean * y) / topM + crookedM * Math.sin((2.6 * y) / atM),
    y,
    crookedM * (Math.sin((1.9 * y) / atM + 1) - Math.sin(1)),
  ];
  // The trunk closes between the boughs.
  const rings = isFine ? [0, 0.06, 0.16, 0.36, 0.62, 0.9, 1.07] : [0, 0.16, 0.9, 1.07];
  const radiusAt = (share: number) =>
    trunkM * (share > 1 ? 0.3 * head : lerp(1, head, share ** 2) + 0.65 * (1 - share) ** 14);
  const trunk = tube(
    rings.map((share) => axis(share * atM)),
    rings.map(radiusAt),
    sides,
  );
  const boughM = trunkM * head * Math.min(0.66, 1.3 / Math.sqrt(boughs));
  const carried = boughEnds(ends, boughs, lerp(footM, topM, 0.45), hasLeader).map((to, i) => {
    const from = axis(atM * (0.97 - 0.07 * (i % 3)));
    const [dx, dy, dz] = minus(to, from);
    const at = (out: number, up: number, aside: number): Point =>
      plus(from, [out * dx - aside * dz, up * dy, out * dz + aside * dx]);
    const crook = i % 2 ? 0.1 : -0.1;
    return isFine
      ? [from, at(0.3, 0.34, 0.8 * crook), at(0.65, 0.74, 0.9 * crook), to]
      : [from, at(0.5, 0.56, crook), to];
  });
  // Boughs are thick where they leave the trunk, or it would look like a post with a bunch of sticks.
  const thin = isFine ? [1.3, 0.75, 0.48, 0.2] : [1.25, 0.6, 0.2];
  const others = ends.filter((_, i) => i % 4 === 1).slice(0, Math.max(0, limbs - carried.length));
  return joined(
    trunk,
    ...carried.map((points) =>
      tube(
        points,
        thin.map((share) => share * boughM),
        Math.max(3, sides - 3),
      ),
    ),
    ...others.map((to) => {
      const awayM = (place: Point) => length(minus(place, to));
      const from = carried
        .map((points) => points[points.length - 2])
        .reduce((best, place) => (awayM(place) < awayM(best) ? place : best));
      return tube([from, to], [0.42 * boughM, 0.12 * boughM], 3);
    }),
  );
}

/**
 * The clumps that stand out furthest on each side, at about this height. With `hasLeader`, the highest one comes first.
 */
function boughEnds(ends: readonly Point[], boughs: number, levelM: number, hasLeader = false): Point[] {
  const furthest = (reachOf: (end: Point) => number) =>
    ends.reduce((best, end) => (reachOf(end) > reachOf(best) ? end : best));
  const around = Array.from({ length: boughs }, (_, i) => {
    const turn = 0.8 + (i / boughs) * 2 * Math.PI;
    const [cos, sin] = [Math.cos(turn), Math.sin(turn)];
    return furthest(
      ([x, y, z]) => cos * x + sin * z - 0.5 * Math.abs(x * sin - z * cos) - 0.6 * Math.abs(y - levelM - 0.5 * (i % 2)),
    );
  });
  return hasLeader ? [furthest(([, y]) => y), ...around] : around;
}

import { clamp } from "../../../src/core/numbers";
import { type Chance, chance } from "../kit/chance";
import { barked, birchBarked } from "../kit/growth/bark";
import { crownClumps, type CrownForm, outlineOf } from "../kit/growth/crown";
import type { Detail } from "../kit/growth/detail";
import type { Clump, Outline } from "../kit/growth/leaves";
import { blossoms, type Blossoms, onCrown } from "../kit/growth/blossoms";
import { gathered, leafSprays } from "../kit/growth/sprays";
import { weepingTwigs } from "../kit/growth/weeping";
import { joined, type Mesh, triangleCount, tube } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import { type Point, times } from "../kit/vectors";

export interface BroadleafForm extends CrownForm {
  trunkM: number;
  leaves: Ramp;
  bark: Ramp;
  /** White bark with black marks. */
  isBirch?: boolean;
  /** How far the crown stands beside the foot. */
  lean?: number;
  hang?: number;
  /** How densely leaves cover the crown; 1 without. */
  cover?: number;
  /** Wider sprays cover more with fewer triangles. */
  sprayM?: number;
  blossoms?: Blossoms;
  /** A weeping tree: how high above the ground its twigs end. */
  weepsToM?: number;
  /** Radius of the thick head on a pollard's trunk. */
  headM?: number;
}

const budgets: Record<Detail, { triangles: number; limbs: number; sides: number }> = {
  full: { triangles: 2500, limbs: 12, sides: 8 },
  plain: { triangles: 1900, limbs: 9, sides: 6 },
  low: { triangles: 500, limbs: 3, sides: 4 },
};

const clumpCount = 40;
/** A spray of leaves is no wider, unless there are too few of them or its tree says so. */
const usualSprayM = 0.95;
/** Sprays behind each other, as one looks through a crown. */
const layers = { full: 2.9, plain: 2.9, low: 2.6 };
/** What one sees of the leaves of a spray, against the square of its width. */
const leafShare = 0.13;

/** A forked trunk below many clumps of leaves. */
export function broadleaf(name: string, form: BroadleafForm, detail: Detail): Part[] {
  const draw = chance(name);
  const { triangles, limbs, sides } = budgets[detail];
  const { topM, leaves, bark, isBirch, lean = 0 } = form;
  const clumps = crownClumps(draw, form, clumpCount).map(({ at: [x, y, z], radius }) => ({ at: [x + lean * y / topM, y, z] as Point, radius }));
  const outline = outlineOf(form);
  const trunk = trunkAndLimbs(form, clumps.map(({ at }) => at), { limbs, sides, isTall: detail === "full" });
  const open = opened(draw, clumps);
  // Where there are no leaves, blossom would hang in the air.
  const flowers = form.blossoms ? blossoms(draw, open, form.blossoms, detail) : [];
  const left = triangles - triangleCount(trunk, ...flowers.map(({ mesh }) => mesh));
  const foliage = form.weepsToM === undefined
    ? sprayed(draw, open, outline, left, form, detail)
    : weeping(draw, { clumps, open }, outline, Math.round(0.8 * left), form, detail);
  return [
    { material: "rinde", mesh: isBirch ? birchBarked(trunk) : barked(trunk), paint: { ramp: bark } },
    { material: "leaves_sprays", mesh: foliage, paint: { ramp: leaves } },
    ...form.blossoms ? onCrown(flowers, form.blossoms, foliage, detail) : [],
  ];
}

/** Clumps with gaps between them, through which limbs and sky are seen. */
function opened(draw: Chance, clumps: readonly Clump[]): Clump[] {
  return clumps.filter((_, i) => i % 6 !== 3).map(({ at: [x, y, z], radius }): Clump => ({ at: [x, y + draw.between(-0.25, 0.25) * radius[1], z], radius: times(radius, 0.76) }));
}

function sprayed(draw: Chance, open: readonly Clump[], outline: Outline, most: number, { footM, topM, radiusM, hang, cover = 1, sprayM = usualSprayM }: BroadleafForm, detail: Detail): Mesh {
  const leavesM2 = layers[detail] * cover * Math.PI * radiusM * (topM - footM) / 2;
  const count = detail === "low" ? most : Math.round(clamp(leavesM2 / (leafShare * sprayM ** 2), 850, most));
  const widthM = Math.sqrt(leavesM2 / count / leafShare);
  return gathered(leafSprays(draw, open, outline, { count, widthM, hang, isSoft: detail === "low" }), widthM);
}

/** A thin crown above curtains of twigs. */
function weeping(draw: Chance, { clumps, open }: { clumps: readonly Clump[]; open: readonly Clump[] }, outline: Outline, most: number, form: BroadleafForm, detail: Detail): Mesh {
  const crown = sprayed(draw, open, outline, Math.round(0.4 * most), { ...form, hang: 0.8, cover: 0.55 }, detail);
  return joined(crown, weepingTwigs(draw, clumps, outline, { triangles: most - triangleCount(crown), endM: form.weepsToM! }));
}

function trunkAndLimbs(
  { footM, topM, trunkM, lean = 0, headM }: BroadleafForm, ends: readonly Point[],
  { limbs, sides, isTall }: { limbs: number; sides: number; isTall: boolean },
): Mesh {
  const endM = headM ? footM + 0.5 : footM + (topM - footM) * 0.6;
  const radiusAt = (share: number) => headM ? trunkM + (headM - trunkM) * share ** 5 : trunkM * (1.08 - 0.75 * share);
  const rings = isTall ? [0, 0.04, 0.12, 0.22, 0.34, 0.5, 0.75, 1] : [0, 0.12, 1];
  const bend = (y: number): Point => [lean * y / topM + trunkM * 0.5 * Math.sin(y * 0.9), y, trunkM * 0.4 * Math.sin(y * 0.7 + 1)];
  const trunk = tube(rings.map((share) => bend(share * endM)), rings.map((share) => share === 0 ? trunkM * 1.55 : radiusAt(share)), sides);
  const reached = ends.filter((_, i) => i % Math.floor(ends.length * 0.8 / limbs) === 0).slice(0, limbs);
  return joined(trunk, ...reached.map(([x, y, z], i) => {
    const fromM = footM * 0.72 + (y - footM) * 0.35 + i * 0.05;
    const [fx, , fz] = bend(fromM);
    return tube([[fx, fromM, fz], [fx + (x - fx) * 0.42, fromM + (y - fromM) * 0.62, fz + (z - fz) * 0.42], [x, y, z]],
      [trunkM * 0.5, trunkM * 0.32, trunkM * 0.12], Math.max(3, sides - 3));
  }));
}

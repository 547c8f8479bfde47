import { clamp } from "../../../src/core/numbers";
import { type Chance, chance } from "../kit/chance";
import { birchBarked, standingBark } from "../kit/growth/bark";
import { crownClumps, outlineOf } from "../kit/growth/crown";
import type { Detail } from "../kit/growth/detail";
import type { Clump, Outline } from "../kit/growth/leaves";
import { blossoms, type Blossoms, onCrown } from "../kit/growth/blossoms";
import { gathered, leafSprays } from "../kit/growth/sprays";
import { weepingTwigs } from "../kit/growth/weeping";
import { joined, type Mesh, triangleCount } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import { type Point, times } from "../kit/vectors";
import { type TrunkForm, trunkAndLimbs } from "./trunks";

export interface BroadleafForm extends TrunkForm {
  leaves: Ramp;
  bark: Ramp;
  /** White bark with black marks. */
  isBirch?: boolean;
  hang?: number;
  /** How densely leaves cover the crown; 1 if not given. */
  cover?: number;
  /** Width of a spray of leaves. Wider ones cover more with fewer triangles. */
  sprayM?: number;
  blossoms?: Blossoms;
  /** A weeping tree: how high above the ground its twigs end. */
  weepsToM?: number;
}

const budgets: Record<Detail, { triangles: number; limbs: number; sides: number }> = {
  full: { triangles: 2500, limbs: 12, sides: 8 },
  plain: { triangles: 1900, limbs: 9, sides: 6 },
  low: { triangles: 500, limbs: 3, sides: 4 },
};

const clumpCount = 40;
/** Width that sprays of leaves don't exceed, unless there are too few of them or the tree names its own. */
const usualSprayM = 0.95;
/** How many sprays lie behind each other, as one looks through a crown. */
const layers = { full: 2.9, plain: 2.9, low: 2.6 };
/** Area of leaves that one sees of a spray, as a share of its width squared. */
const leafShare = 0.13;

/** A trunk and its limbs below many clumps of leaves. */
export function broadleaf(name: string, form: BroadleafForm, detail: Detail): Part[] {
  const draw = chance(name);
  const { triangles, limbs, sides } = budgets[detail];
  const { topM, leaves, bark, isBirch, lean = 0 } = form;
  const clumps = crownClumps(draw, form, clumpCount).map(({ at: [x, y, z], radius }) => ({
    at: [x + (lean * y) / topM, y, z] as Point,
    radius,
  }));
  const outline = outlineOf(form);
  const trunk = trunkAndLimbs(
    form,
    clumps.map(({ at }) => at),
    { limbs, sides, isFine: detail === "full" },
  );
  const open = opened(draw, clumps);
  // Only on clumps that have leaves: elsewhere, blossom would hang in the air.
  const flowers = form.blossoms ? blossoms(draw, open, form.blossoms, detail) : [];
  const left = triangles - triangleCount(trunk, ...flowers.map(({ mesh }) => mesh));
  const foliage =
    form.weepsToM === undefined
      ? sprayed(draw, open, outline, left, form, detail)
      : weeping(draw, { clumps, open }, outline, Math.round(0.8 * left), form, detail);
  return [
    { material: "rinde", mesh: isBirch ? birchBarked(trunk) : standingBark(trunk, form.footM), paint: { ramp: bark } },
    { material: "leaves_sprays", mesh: foliage, paint: { ramp: leaves } },
    ...(form.blossoms ? onCrown(flowers, form.blossoms, foliage, detail) : []),
  ];
}

/** Clumps with gaps between them, through which limbs and sky are seen. */
function opened(draw: Chance, clumps: readonly Clump[]): Clump[] {
  return clumps
    .filter((_, i) => i % 6 !== 3)
    .map(({ at: [x, y, z], radius }): Clump => ({
      at: [x, y + draw.between(-0.25, 0.25) * radius[1], z],
      radius: times(radius, 0.76),
    }));
}

function sprayed(
  draw: Chance,
  open: readonly Clump[],
  outline: Outline,
  most: number,
  { footM, topM, radiusM, hang, cover = 1, sprayM = usualSprayM }: BroadleafForm,
  detail: Detail,
): Mesh {
  const leavesM2 = (layers[detail] * cover * Math.PI * radiusM * (topM - footM)) / 2;
  const count = detail === "low" ? most : Math.round(clamp(leavesM2 / (leafShare * sprayM ** 2), 850, most));
  const widthM = Math.sqrt(leavesM2 / count / leafShare);
  return gathered(leafSprays(draw, open, outline, { count, widthM, hang, isSoft: detail === "low" }), widthM);
}

/** A thin crown above curtains of twigs. */
function weeping(
  draw: Chance,
  { clumps, open }: { clumps: readonly Clump[]; open: readonly Clump[] },
  outline: Outline,
  most: number,
  form: BroadleafForm,
  detail: Detail,
): Mesh {
  const crown = sprayed(draw, open, outline, Math.round(0.4 * most), { ...form, hang: 0.8, cover: 0.55 }, detail);
  return joined(
    crown,
    weepingTwigs(draw, clumps, outline, { triangles: most - triangleCount(crown), endM: form.weepsToM! }),
  );
}

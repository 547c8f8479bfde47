import { clamp } from "../../../src/core/numbers";
import { chance } from "../kit/chance";
import { blossoms, type Blossoms } from "../kit/growth/blossoms";
import { snowed } from "../kit/growth/cover";
import { crownClumps } from "../kit/growth/crown";
import { foliageOn } from "../kit/growth/foliage";
import type { Clump, Outline } from "../kit/growth/leaves";
import { boxOf, fitted, triangleCount } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";

export interface BushForm {
  /** Along X, up, and along Z. */
  sizeM: Point;
  leaves: Ramp;
  /** Material of the foliage; "leaves" without. */
  material?: string;
  /** How irregular it is, 0 to 1. */
  lobes?: number;
  breadth?: number;
  /** 1: leaves hang, -1: they stand up. */
  hang?: number;
  cover?: number;
  blossoms?: Blossoms;
  snow?: number;
  /** A hedge in a row, or one that is cut to a box. */
  isHedge?: boolean;
  isCut?: boolean;
}

/** Leaves from the ground up. */
export function bush(name: string, form: BushForm, isLow: boolean): Part[] {
  const draw = chance(name);
  const { sizeM: [width, height, depth], leaves, material = "leaves", lobes = 0.4, breadth = 0.65, hang = 0, cover = 1, snow } = form;
  const round = crownClumps(draw, { footM: -0.25 * height, topM: height, radiusM: 1, widest: 0.45, fullness: 2.4, lobes }, 14)
    .map(({ at: [x, y, z], radius }): Clump => ({ at: [x * width / 2, y, z * depth / 2], radius: [radius[0] * width / 2, Math.max(radius[1], 0.3 * height), radius[2] * depth / 2] }));
  const clumps = form.isCut || form.isHedge ? rowOfClumps(form, draw) : round;
  const outline: Outline = { middle: [0, 0.3 * height, 0], reach: [width / 2, 0.75 * height, depth / 2] };
  const flowers = form.blossoms ? blossoms(draw, clumps, form.blossoms, isLow ? "low" : "full") : [];
  const foliage = foliageOn(draw, clumps, outline, {
    triangles: (isLow ? 245 : 1180) - triangleCount(...flowers.map(({ mesh }) => mesh)), body: isLow ? 0.5 : 0.3, cover: (isLow ? 0.35 : 0.75) * cover, breadth: 0.8 * breadth, hang,
  });
  if (form.isCut) foliage.positions = foliage.positions.map((value, i) => clamp(value, i % 3 === 1 ? 0 : -0.48 * form.sizeM[i % 3], (i % 3 === 1 ? 0.93 : 0.48) * form.sizeM[i % 3]));
  const parts: Part[] = [{ material, mesh: foliage, paint: { ramp: leaves } }, ...flowers];
  const [from, to] = [boxOf(parts.map(({ mesh }) => mesh)), { min: [-width / 2, 0, -depth / 2], max: [width / 2, height, depth / 2] } as const];
  const standing = { min: [from.min[0], Math.max(from.min[1], -0.12 * height), from.min[2]] as const, max: from.max };
  const grown = parts.map((part) => ({ ...part, mesh: fitted(part.mesh, standing, to) }));
  return snow ? snowed(grown, snow, 0.25, 0.4 * height) : grown;
}

/** A cut hedge has flat sides: its clumps are packed closely, and squashed against them. */
function rowOfClumps({ sizeM: [width, height, depth], isCut }: BushForm, draw: ReturnType<typeof chance>): Clump[] {
  const [across, up] = isCut ? [7, 2] : [6, 2];
  return Array.from({ length: across * up }, (_, i): Clump => {
    const [column, row] = [i % across, Math.floor(i / across)];
    const wild = isCut ? 0 : draw.between(-0.12, 0.12);
    const size = isCut ? 1 : draw.between(0.8, 1.25);
    return {
      at: [(column + 0.5 + wild) / across * width - width / 2, (row + 0.5 + wild) / up * height * 0.9, isCut ? 0 : draw.between(-0.15, 0.15) * depth],
      radius: [width / across * 0.68 * size, height / up * 0.62 * size, depth * 0.48 * (isCut ? 1 : size)],
    };
  });
}

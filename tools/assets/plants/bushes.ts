import { clamp } from "../../../src/core/numbers";
import { type Chance, chance } from "../kit/chance";
import { barked } from "../kit/growth/bark";
import { blossoms, type Blossoms } from "../kit/growth/blossoms";
import { crownClumps } from "../kit/growth/crown";
import { foliageOn } from "../kit/growth/foliage";
import type { Clump, Outline } from "../kit/growth/leaves";
import { leafSprays } from "../kit/growth/sprays";
import { boxOf, fitted, triangleCount, tube } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";

const bark: Ramp = [0x2e261f, 0x57493b, 0x7d6c57];
/**
 * How many twigs lie behind each other, and the area of leaves that one sees of a twig, as a share of its width
 * squared.
 */
const [layers, leafShare] = [4.5, 0.13];

export interface BushForm {
  /** Along X, up, and along Z. */
  sizeM: Point;
  leaves: Ramp;
  /** How irregular it is, 0 to 1. */
  lobes?: number;
  /** How broad its twigs are for their length; 1 is usual. On narrow ones, leaves look like needles. */
  breadth?: number;
  /** 1: leaves hang, -1: they stand up. */
  hang?: number;
  cover?: number;
  blossoms?: Blossoms;
  /** `isHedge` is a hedge that grows freely, `isCut` one that is cut to a box. */
  isHedge?: boolean;
  isCut?: boolean;
}

/** Builds a bush or a hedge, with leaves from the ground up. */
export function bush(name: string, form: BushForm, isLow: boolean): Part[] {
  const draw = chance(name);
  const {
    sizeM: [width, height, depth],
    leaves,
    lobes = 0.4,
  } = form;
  const isSprayed = !form.isCut && !form.isHedge;
  const round = crownClumps(
    draw,
    { footM: -0.25 * height, topM: height, radiusM: 1, widest: 0.45, fullness: 2.4, lobes },
    14,
  ).map(({ at: [x, y, z], radius }): Clump => {
    const tall = Math.max(radius[1], 0.3 * height);
    // Its lowest twigs lie on the ground all around: a bush that is narrow at its foot would seem to hover.
    return {
      at: [(x * width) / 2, isSprayed ? Math.max(y, 0.6 * tall) : y, (z * depth) / 2],
      radius: [(radius[0] * width) / 2, tall, (radius[2] * depth) / 2],
    };
  });
  const clumps = form.isCut || form.isHedge ? rowOfClumps(form, draw) : round;
  const outline: Outline = { middle: [0, 0.3 * height, 0], reach: [width / 2, 0.75 * height, depth / 2] };
  const flowers = form.blossoms ? blossoms(draw, clumps, form.blossoms, isLow ? "low" : "full") : [];
  const left = (isLow ? 245 : 1180) - triangleCount(...flowers.map(({ mesh }) => mesh));
  if (isSprayed) return inItsBox([...leafyTwigs(draw, clumps, outline, form, left, isLow), ...flowers], form.sizeM, 0);
  const foliage = foliageOn(draw, clumps, outline, {
    triangles: left,
    body: isLow ? 0.5 : 0.3,
    cover: isLow ? 0.35 : 0.75,
    breadth: 0.52,
  });
  if (form.isCut) {
    // Flat sides and a flat top; its foot stands on the ground.
    foliage.positions = foliage.positions.map((value, i) => {
      const [isUp, size] = [i % 3 === 1, form.sizeM[i % 3]];
      return clamp(value, isUp ? 0 : -0.48 * size, (isUp ? 0.93 : 0.48) * size);
    });
  }
  const parts: Part[] = [{ material: "leaves", mesh: foliage, paint: { ramp: leaves } }, ...flowers];
  return inItsBox(parts, form.sizeM, 0.12 * height);
}

/** Loose twigs of leaves on stems from one root, as trees have them. */
function leafyTwigs(
  draw: Chance,
  clumps: readonly Clump[],
  outline: Outline,
  { sizeM, leaves, hang, breadth = 1, cover = 1 }: BushForm,
  most: number,
  isLow: boolean,
): Part[] {
  const [width, height, depth] = sizeM;
  const stems = isLow
    ? []
    : clumps
        .filter((_, i) => i % 3 === 1)
        .map(({ at: [x, y, z] }) =>
          tube(
            [
              [0.08 * x, 0, 0.08 * z],
              [0.5 * x, 0.6 * y, 0.5 * z],
              [x, y, z],
            ],
            [0.016, 0.012, 0.006].map((radius) => radius * height),
            3,
          ),
        );
  const count = Math.min(most - triangleCount(...stems), isLow ? 180 : 800);
  const leavesM2 = (((layers * cover * Math.PI) / 4) * height * (width + depth)) / 2;
  const foliage = leafSprays(draw, clumps, outline, {
    count,
    widthM: Math.sqrt(leavesM2 / count / leafShare / breadth),
    hang,
    breadth,
  });
  foliage.positions = foliage.positions.map((value, i) => (i % 3 === 1 ? Math.max(0, value) : value));
  const wood: Part[] = isLow ? [] : [{ material: "rinde", mesh: barked(...stems), paint: { ramp: bark } }];
  return [{ material: "leaves_sprays", mesh: foliage, paint: { ramp: leaves } }, ...wood];
}

/**
 * Stretches the parts to the given size. What lies up to `sunkM` below the ground is lifted onto it, what is deeper
 * stays below.
 */
function inItsBox(parts: readonly Part[], [width, height, depth]: Point, sunkM: number): Part[] {
  const {
    min: [x, y, z],
    max,
  } = boxOf(parts.map(({ mesh }) => mesh));
  const to = { min: [-width / 2, 0, -depth / 2], max: [width / 2, height, depth / 2] } as const;
  return parts.map((part) => ({ ...part, mesh: fitted(part.mesh, { min: [x, Math.max(y, -sunkM), z], max }, to) }));
}

/**
 * Places the clumps of a hedge in two rows, one above the other. Those of a cut hedge are alike and evenly spread, so
 * that its sides can be flat.
 */
function rowOfClumps({ sizeM: [width, height, depth], isCut }: BushForm, draw: ReturnType<typeof chance>): Clump[] {
  const [across, up] = isCut ? [7, 2] : [6, 2];
  return Array.from({ length: across * up }, (_, i): Clump => {
    const [column, row] = [i % across, Math.floor(i / across)];
    const wild = isCut ? 0 : draw.between(-0.12, 0.12);
    const size = isCut ? 1 : draw.between(0.8, 1.25);
    return {
      at: [
        ((column + 0.5 + wild) / across) * width - width / 2,
        ((row + 0.5 + wild) / up) * height * 0.9,
        isCut ? 0 : draw.between(-0.15, 0.15) * depth,
      ],
      radius: [(width / across) * 0.68 * size, (height / up) * 0.62 * size, depth * 0.48 * (isCut ? 1 : size)],
    };
  });
}

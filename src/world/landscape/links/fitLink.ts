import { lerp, smoothStep } from "../../../core/easing";
import type { JunctionKind } from "../../records";
import { corridorM, walkCorridor } from "./corridor";
import type { LinkLand } from "./linkLand";
import type { LinkCandidate, LinkShape } from "./linkLine";
import { baseProfile, terrainProfile } from "./linkProfile";
import { meetsItself } from "./meetsItself";
import { nearLinkRoute } from "./nearLink";

const tightestM = 45;
const steepestLink = 0.058;
const steepestClimb = 0.078;

/** How far a link is lowered where it overlaps the road that it leaves, so that only one of them shows. */
export function overlapDip(depthM: number, awayM: number): number {
  return depthM * (1 - smoothStep(11.2, 16.2, awayM));
}

/**
 * Makes a road of a line from the main road's sample `k` to `j`, at most `budgetM` long. Undefined when nobody could
 * build or ride it.
 */
export function fitLink(
  { route, index, field, keepOuts }: LinkLand,
  k: number,
  j: number,
  shape: LinkShape,
  { kind, avoid, budgetM }: { kind: JunctionKind; avoid: readonly LinkCandidate[]; budgetM: number },
): LinkCandidate | undefined {
  const { xs, zs, len } = shape;
  const last = xs.length - 1;
  const spacing = len / last;
  const tenMetres = Math.max(2, Math.round(10 / spacing));
  if (last * route.ds > budgetM || isTight(shape, tenMetres) || meetsItself(shape, spacing)) return undefined;
  for (let i = 0; i <= last; i += 2) if (keepOuts.isBlocked(xs[i], zs[i])) return undefined;
  for (let i = 0; i <= last; i += 3) if (avoid.some((link) => nearLinkRoute(link, xs[i], zs[i]))) return undefined;
  const corridor = walkCorridor(route, index, k, j, shape);
  const base = corridor && baseProfile(route, k, j, len);
  if (!base) return undefined;

  const { away, roadAlts, side, sideB, exitQ, joinQ } = corridor;
  const isApart = (awayM: number) => awayM === corridorM;
  const profile =
    kind === "climb"
      ? terrainProfile(
          shape,
          base,
          [away.findIndex(isApart) * spacing, away.findLastIndex(isApart) * spacing],
          (x, z) => field.heightAt(x, z),
        )
      : Float64Array.from(xs, (_, i) => base(i * spacing));
  const alts = profile.map((alt, i) => {
    const x = i * spacing;
    const beside = 1 - smoothStep(8, corridorM, away[i]);
    return lerp(alt, roadAlts[i], beside) - overlapDip(0.12, away[i]) * smoothStep(0, 24, Math.min(x, len - x));
  });
  alts[0] = route.alts[k];
  alts[last] = route.alts[j];
  const steepest = kind === "climb" ? steepestClimb : steepestLink;
  for (let i = tenMetres; i <= last; i++)
    if (Math.abs(alts[i] - alts[i - tenMetres]) > steepest * tenMetres * spacing) return undefined;

  return {
    kind,
    k,
    j,
    side,
    sideB,
    xs,
    zs,
    alts,
    exitQ,
    joinQ,
    exit: [corridor.exit[0] - 12, corridor.exit[1] + 10],
    join: [corridor.join[0] - 10, corridor.join[1] + 12],
  };
}

/** Whether a bend is too tight. Looks at the circles through points that lie `step` apart. */
function isTight({ xs, zs }: LinkShape, step: number): boolean {
  for (let b = step; b + step < xs.length; b += 2) {
    const abX = xs[b] - xs[b - step];
    const abZ = zs[b] - zs[b - step];
    const bcX = xs[b + step] - xs[b];
    const bcZ = zs[b + step] - zs[b];
    const sides = Math.sqrt((abX * abX + abZ * abZ) * (bcX * bcX + bcZ * bcZ) * ((abX + bcX) ** 2 + (abZ + bcZ) ** 2));
    if (sides / Math.max(1e-9, 2 * Math.abs(abX * bcZ - abZ * bcX)) < tightestM) return true;
  }
  return false;
}

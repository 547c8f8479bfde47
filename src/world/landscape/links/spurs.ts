import { lerp } from "../../../core/easing";
import { clamp } from "../../../core/numbers";
import type { LandmarkKind, LandmarkSpec, Side } from "../../records";
import { besideRoute } from "../../routes/besideRoute";
import { boxAround } from "../../space/cells";
import { loopDistance } from "../../routes/loopDistance";
import { roadHalfWidthM } from "../../routes/roadProfile";
import { landmarkSizes } from "../landmarks";
import { overlapDip } from "./fitLink";
import type { LinkLand } from "./linkLand";
import type { LinkCandidate } from "./linkLine";
import { nearLinkRoute } from "./nearLink";

/** A dead end from the main road to a landmark. */
export interface SideSpur {
  /** Distance along the main road. */
  start: number;
  side: Side;
  xs: Float64Array;
  zs: Float64Array;
  alts: Float64Array;
  exitM: number;
}

/** Landmarks to which spurs lead, and how far from the road they have to be at least. */
const leastOffsetM: Partial<Record<LandmarkKind, number>> = {
  tower: 70,
  castle: 70,
  church: 70,
  lighthouse: 70,
  cabin: 65,
};
/** Distance between the end of a spur and the circle that its landmark keeps clear. */
const beforeMarkM = 14.6;
/** Distance that a spur keeps from other spurs, and from the main road where that comes by again. */
const clearM = 50;

export function findSideSpurs(land: LinkLand, links: readonly LinkCandidate[]): SideSpur[] {
  const { route, def } = land;
  const spurs: SideSpur[] = [];
  def.landmarks.forEach((landmark, mark) => {
    const at = landmark.at * route.length;
    if (landmark.offset < (leastOffsetM[landmark.kind] ?? Infinity)) return;
    if (spurs.some(({ start }) => loopDistance(start, at, route.length) < 200)) return;
    for (const shift of [0, 40, -40, 80, -80]) {
      const spur = spurTo(land, landmark, mark, route.wrap(at + shift), links, spurs);
      if (!spur) continue;
      spurs.push(spur);
      return;
    }
  });
  return spurs.sort((a, b) => a.start - b.start);
}

function spurTo(
  land: LinkLand,
  { kind, at, side, offset }: LandmarkSpec,
  mark: number,
  start: number,
  links: readonly LinkCandidate[],
  spurs: readonly SideSpur[],
): SideSpur | undefined {
  const { route, field } = land;
  if (route.tunnels.some(([from, to]) => start > from - 100 && start < to + 100)) return undefined;
  if ([-20, -10, 0, 10, 20].some((step) => Math.abs(route.gradeAt(start + step)) > 5)) return undefined;
  const road = route.pointAt(start);
  const end = besideRoute(route, at * route.length, side * (offset - landmarkSizes[kind] - beforeMarkM));
  const [dx, dz] = [end.x - road.x, end.z - road.z];
  const len = Math.hypot(dx, dz);
  /** How squarely the spur leaves the road: 1 at a right angle. */
  const outwards = (side * (dz * road.dirX - dx * road.dirZ)) / len;
  const rise = field.heightAt(end.x, end.z) - road.alt;
  if (len < 40 || outwards < 0.75 || Math.abs(rise) / len > 0.075) return undefined;

  const pieces = Math.max(4, Math.round(len / route.ds));
  const along = Float64Array.from({ length: pieces + 1 }, (_, k) => (len * k) / pieces);
  const xs = along.map((x) => road.x + (dx * x) / len);
  const zs = along.map((x) => road.z + (dz * x) / len);
  for (let k = 0; k <= pieces; k++) {
    const [x, z] = [xs[k], zs[k]];
    const hasLeft = along[k] * outwards > 2 * roadHalfWidthM;
    if (!isDry(land, x, z) || (hasLeft && land.keepOuts.isInCircle(x, z, 0, mark)) || isNearRoad(land, x, z, start))
      return undefined;
    if (links.some((link) => nearLinkRoute(link, x, z)) || spurs.some((spur) => nearLinkRoute(spur, x, z, clearM)))
      return undefined;
  }
  const alts = along.map(
    (x) => lerp(road.alt, road.alt + rise, levelEnds((x - 9.2) / (len - 9.2))) - overlapDip(0.2, x * outwards),
  );
  return { start, side, xs, zs, alts, exitM: (len / pieces) * along.findIndex((x) => x * outwards >= 13.2) };
}

/** Eases a share from 0 to 1: it rises evenly, but for a soft start and end. */
function levelEnds(share: number): number {
  const u = clamp(share, 0, 1);
  if (u < 0.2) return (u * u) / 0.32;
  return u > 0.8 ? 1 - (1 - u) ** 2 / 0.32 : (u - 0.1) / 0.8;
}

function isDry({ def, field }: LinkLand, x: number, z: number): boolean {
  const water = field.waterAt(x, z);
  return (
    (water === undefined || (def.lake !== undefined && field.heightAt(x, z) >= water + 1.5)) &&
    field.riverClear(x, z) >= 30
  );
}

/** Whether the main road comes by again, more than 150 m from the spur's start. */
function isNearRoad({ route: { xs, zs, ds, length }, index }: LinkLand, x: number, z: number, start: number): boolean {
  let isNear = false;
  index.forSegments(boxAround(x, z, clearM), (k) => {
    if (Math.hypot(xs[k] - x, zs[k] - z) < clearM && loopDistance(k * ds, start, length) > 150) isNear = true;
  });
  return isNear;
}

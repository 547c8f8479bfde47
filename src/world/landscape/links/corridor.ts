import { clamp } from "../../../core/numbers";
import type { RouteIndex, RoutePath, Side, Span } from "../../records";
import type { LinkShape } from "./linkLine";

/** Distance within which a link counts as beside the main road. */
export const corridorM = 50;
const cornerM = 320;
const behindM = 60;
const nearM = 22;
/** Distance beyond which it is clear on which side of the road the link runs. */
const besideM = 3;
/** How much a link may come back towards the road that it leaves. */
const wobbleM = 0.3;

/**
 * How a link runs beside the main road. For each of its points, `away` is the distance to the road, at most 50 m, and
 * `roadAlts` the road's altitude.
 */
export interface Corridor {
  away: Float64Array;
  roadAlts: Float64Array;
  side: Side;
  sideB: Side;
  exitQ: number;
  joinQ: number;
  /** Stretches of the main road that the link touches: where it leaves, and where it comes back. */
  exit: Span;
  join: Span;
}

/**
 * Follows a link from the main road's sample `k` to `j`. Undefined unless it leaves the road once, stays away, and
 * comes back once.
 */
export function walkCorridor(
  route: RoutePath,
  index: RouteIndex,
  k: number,
  j: number,
  { xs, zs, len }: LinkShape,
): Corridor | undefined {
  const exitM = k * route.ds;
  const joinM = j * route.ds;
  const look = roadLook(route, index, [exitM - behindM, exitM + cornerM], [joinM - cornerM, joinM + behindM]);
  const away = new Float64Array(xs.length).fill(corridorM);
  const roadAlts = new Float64Array(xs.length);
  let phase: "leaving" | "away" | "joining" = "leaving";
  let last = 0;
  let side: Side | undefined;
  let sideB: Side | undefined;
  let exitQ = 0;
  let joinQ = -1;
  let exitTo = exitM;
  let exitFrom = exitM;
  let joinFrom = joinM;
  let joinTo = joinM;

  for (let i = 0; i < xs.length; i++) {
    const alongM = (i * len) / (xs.length - 1);
    const road = look(xs[i], zs[i]);
    if (road.d >= corridorM) {
      if (phase === "joining" || (phase === "leaving" && (alongM > cornerM || !side))) return undefined;
      phase = "away";
      continue;
    }
    if (phase === "away") {
      if (len - alongM > cornerM) return undefined;
      phase = "joining";
      last = road.d;
    }
    if (phase === "leaving") {
      if (!road.isAtExit || road.d < last - wobbleM) return undefined;
      if (road.d >= besideM && (side ??= road.side) !== road.side) return undefined;
      if (road.d < nearM) {
        exitQ = i;
        exitFrom = Math.min(exitFrom, road.at);
        exitTo = Math.max(exitTo, road.at);
      }
    } else {
      if (!road.isAtJoin || road.d > last + wobbleM) return undefined;
      if (road.d >= besideM && (sideB ??= road.side) !== road.side) return undefined;
      if (road.d < nearM) {
        if (joinQ < 0) joinQ = i;
        joinFrom = Math.min(joinFrom, road.at);
        joinTo = Math.max(joinTo, road.at);
      }
    }
    away[i] = last = road.d;
    roadAlts[i] = route.altAt(road.at);
  }
  if (phase !== "joining" || !side || !sideB) return undefined;
  return { away, roadAlts, side, sideB, exitQ, joinQ, exit: [exitFrom, exitTo], join: [joinFrom, joinTo] };
}

/**
 * Finds the main road around a place: its nearest point, and whether all of it belongs to the exit or to the return.
 */
function roadLook({ xs, zs, ds, count }: RoutePath, index: RouteIndex, exit: Span, join: Span) {
  const road = { d: corridorM, at: 0, side: 1 as Side, isAtExit: true, isAtJoin: true };
  const box = { minX: 0, maxX: 0, minZ: 0, maxZ: 0 };
  let x = 0;
  let z = 0;
  const visit = (i: number) => {
    const next = (i + 1) % count;
    const dx = xs[next] - xs[i];
    const dz = zs[next] - zs[i];
    const t = clamp(((x - xs[i]) * dx + (z - zs[i]) * dz) / (dx * dx + dz * dz || 1), 0, 1);
    const awayX = x - xs[i] - t * dx;
    const awayZ = z - zs[i] - t * dz;
    const d = Math.sqrt(awayX * awayX + awayZ * awayZ);
    if (d >= corridorM) return;
    const at = (i + t) * ds;
    if (at < exit[0] || at > exit[1]) road.isAtExit = false;
    if (at < join[0] || at > join[1]) road.isAtJoin = false;
    if (d >= road.d) return;
    road.d = d;
    road.at = at;
    road.side = awayZ * dx - awayX * dz >= 0 ? 1 : -1;
  };
  return (placeX: number, placeZ: number) => {
    x = placeX;
    z = placeZ;
    box.minX = x - corridorM;
    box.maxX = x + corridorM;
    box.minZ = z - corridorM;
    box.maxZ = z + corridorM;
    road.d = corridorM;
    road.isAtExit = road.isAtJoin = true;
    index.forSegments(box, visit);
    return road;
  };
}

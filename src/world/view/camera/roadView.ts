import { clamp, finiteOr, fract } from "../../../core/numbers";
import type { RoutePath, RoutePoint } from "../../records";
import type { Vec } from "./cameraRecords";

const a: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 };
const b: RoutePoint = { ...a };

/** A number from 0 to 1 that looks random but is always the same for the same `x`. */
export const hash01 = (x: number): number => fract(Math.sin(127.1 * x + 311.7) * 43758.5453);

const turnBetween = (from: RoutePoint, to: RoutePoint) =>
  Math.atan2(from.dirX * to.dirZ - from.dirZ * to.dirX, from.dirX * to.dirX + from.dirZ * to.dirZ);

/** Angle by which the road turns over a stretch, positive to the right. */
export function headingChange(route: RoutePath, distM: number, spanM: number): number {
  return turnBetween(route.pointAt(distM, a), route.pointAt(distM + spanM, b));
}

/** How far a rider leans into the bend, positive to the left. */
export function curveLean(route: RoutePath, distM: number, speedMs: number, reverse = false): number {
  const from = route.pointAt(distM, a);
  const to = route.pointAt(distM + (reverse ? -4 : 4), b);
  const cross = from.dirX * to.dirZ - from.dirZ * to.dirX;
  return clamp((-(speedMs ** 2) * (cross / 4)) / 9.81, -0.32, 0.32);
}

export const clampLean = (curveRad: number, steerRad: number): number =>
  clamp(finiteOr(curveRad, 0) + finiteOr(steerRad, 0), -0.55, 0.55);

/** How far ahead riders look, in metres. */
export const lookAhead = (speedMs: number): number => clamp(7 + 0.55 * Math.max(0, speedMs), 7, 20);

/** Yaw of the road's mean direction over a stretch ahead. */
export function meanHeading(route: RoutePath, distM: number, fromM: number, toM: number, pieces = 8): number {
  let x = 0;
  let z = 0;
  for (let i = 0; i < pieces; i++) {
    route.pointAt(distM + fromM + ((toM - fromM) * (i + 0.5)) / pieces, a);
    x += a.dirX;
    z += a.dirZ;
  }
  return Math.atan2(x, z);
}

/** A place above the road ahead, further round the corner where the road bends. */
export function lookTarget(
  route: RoutePath,
  distM: number,
  lateralM: number,
  speedMs: number,
  upM: number,
  out: Vec,
): Vec {
  const aheadM = lookAhead(speedMs);
  placeAbove(route, distM + aheadM, 0.7 * lateralM, upM, out);
  const share = Math.min(1, Math.abs(headingChange(route, distM, 2 * aheadM)) / 0.6) * 0.5;
  if (share <= 0.001) return out;
  const { x, y, z } = out;
  placeAbove(route, distM + 2 * aheadM, 0.5 * lateralM, upM, out);
  out.x = x + (out.x - x) * share;
  out.y = y + (out.y - y) * share;
  out.z = z + (out.z - z) * share;
  return out;
}

/** Finds a place beside the road's middle, positive to the right, and above its surface. */
export function placeAbove(route: RoutePath, distM: number, lateralM: number, upM: number, out: Vec): Vec {
  route.pointAt(distM, a);
  out.x = a.x - a.dirZ * lateralM;
  out.y = a.alt + upM;
  out.z = a.z + a.dirX * lateralM;
  return out;
}

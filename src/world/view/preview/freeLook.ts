import { Object3D } from "three";
import type { RoutePoint, WorldLayout } from "../../records";
import type { ViewCamera } from "../camera/viewCamera";

/** Where the camera is, seen from the rider. */
export interface FreeLook {
  /**
   * Distance along the road at which the camera waits while the rider passes. Without it, the camera follows the rider.
   */
  standsM?: number;
  /** Degrees; 0 is behind, 90 on the left. */
  turn: number;
  awayM: number;
  /** Metres above the road; by default, the higher the further away. */
  upM?: number;
  /** Degrees by which it looks past the rider, to the left and up. */
  aside?: number;
  tilt?: number;
  fov?: number;
}

/** By how much each value changes within a second. */
export type Glide = Partial<FreeLook>;

const words = {
  stands: "standsM",
  turn: "turn",
  away: "awayM",
  up: "upM",
  aside: "aside",
  tilt: "tilt",
  fov: "fov",
} as const;

/**
 * Reads where the camera stands and how it moves. "turn=24..30&away=9" glides from 24 to 30 degrees within the seconds
 * that `over` names.
 */
export function readLook(wish: URLSearchParams): { free: FreeLook; glide: Glide } | undefined {
  if (!wish.has("turn") && !wish.has("away")) return undefined;
  const [free, glide]: [FreeLook, Glide] = [{ turn: 0, awayM: 9 }, {}];
  for (const [word, key] of Object.entries(words)) {
    const [from, to] = (wish.get(word) ?? "").split("..");
    if (from) free[key] = Number(from);
    if (to) glide[key] = (Number(to) - Number(from)) / Number(wish.get("over") ?? 5);
  }
  return { free, glide };
}

export function glideOn(look: FreeLook, glide: Glide, stepS: number): void {
  for (const key of Object.values(words)) if (glide[key]) look[key] = (look[key] ?? 0) + glide[key] * stepS;
}

const point: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 };

/** Looks at a place of the road from any side and distance, never from below the ground. */
export function lookFreely(
  camera: ViewCamera,
  { route, grid }: WorldLayout,
  riderM: number,
  { standsM = riderM, turn, awayM, upM = 1.2 + 0.25 * awayM, aside = 0, tilt = 0, fov = 62 }: FreeLook,
): void {
  const { x, z, alt, dirX, dirZ } = route.pointAt(route.wrap(standsM), point);
  const [cos, sin] = [Math.cos((turn * Math.PI) / 180), Math.sin((turn * Math.PI) / 180)];
  const [toX, toZ] = [dirX * cos - dirZ * sin, dirX * sin + dirZ * cos];
  const [eyeX, eyeZ] = [x - toX * awayM, z - toZ * awayM];
  camera.hideSelf = false;
  camera.position.set(eyeX, Math.max(alt + upM, grid.heightAt(eyeX, eyeZ) + 1.5), eyeZ);
  camera.lookAt(x + toX * 8, alt + 1, z + toZ * 8);
  // Turns around the vertical axis, or the horizon would tilt.
  camera.rotateOnWorldAxis(Object3D.DEFAULT_UP, (aside * Math.PI) / 180);
  camera.rotateX((tilt * Math.PI) / 180);
  camera.fov = fov;
  camera.updateProjectionMatrix();
  camera.updateMatrixWorld();
}

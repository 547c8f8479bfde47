import type { RoutePoint, WorldLayout } from "../../records";
import type { ViewCamera } from "../camera/viewCamera";

/** Where the camera is, seen from the rider. */
export interface FreeLook {
  /** Degrees; 0 is behind, 90 on the left. */
  turn: number;
  awayM: number;
}

const point: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 };

/** Looks at a place of the road from any side and distance, never from below the ground. */
export function lookFreely(camera: ViewCamera, { route, grid }: WorldLayout, atM: number, { turn, awayM }: FreeLook): void {
  const { x, z, alt, dirX, dirZ } = route.pointAt(route.wrap(atM), point);
  const [cos, sin] = [Math.cos(turn * Math.PI / 180), Math.sin(turn * Math.PI / 180)];
  const [toX, toZ] = [dirX * cos - dirZ * sin, dirX * sin + dirZ * cos];
  const [eyeX, eyeZ] = [x - toX * awayM, z - toZ * awayM];
  camera.hideSelf = false;
  camera.position.set(eyeX, Math.max(alt + 1.2 + 0.25 * awayM, grid.heightAt(eyeX, eyeZ) + 1.5), eyeZ);
  camera.lookAt(x + toX * 8, alt + 1, z + toZ * 8);
  camera.fov = 62;
  camera.updateProjectionMatrix();
  camera.updateMatrixWorld();
}

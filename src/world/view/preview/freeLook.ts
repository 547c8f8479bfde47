import type { RoutePoint, WorldLayout } from "../../records";
import type { ViewCamera } from "../camera/viewCamera";

/** Where the camera is, seen from the rider. */
export interface FreeLook {
  /** Degrees; 0 is behind, 90 on the left. */
  turn: number;
  awayM: number;
  /** Metres above the road; by itself the further the higher. */
  upM?: number;
  /** Degrees by which it looks past the rider, to the left and up. */
  aside?: number;
  tilt?: number;
  fov?: number;
}

const point: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 };

/** Looks at a place of the road from any side and distance, never from below the ground. */
export function lookFreely(camera: ViewCamera, { route, grid }: WorldLayout, atM: number, { turn, awayM, upM = 1.2 + 0.25 * awayM, aside = 0, tilt = 0, fov = 62 }: FreeLook): void {
  const { x, z, alt, dirX, dirZ } = route.pointAt(route.wrap(atM), point);
  const [cos, sin] = [Math.cos(turn * Math.PI / 180), Math.sin(turn * Math.PI / 180)];
  const [toX, toZ] = [dirX * cos - dirZ * sin, dirX * sin + dirZ * cos];
  const [eyeX, eyeZ] = [x - toX * awayM, z - toZ * awayM];
  camera.hideSelf = false;
  camera.position.set(eyeX, Math.max(alt + upM, grid.heightAt(eyeX, eyeZ) + 1.5), eyeZ);
  camera.lookAt(x + toX * 8, alt + 1, z + toZ * 8);
  camera.rotateY(aside * Math.PI / 180);
  camera.rotateX(tilt * Math.PI / 180);
  camera.fov = fov;
  camera.updateProjectionMatrix();
  camera.updateMatrixWorld();
}

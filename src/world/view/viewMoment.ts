import { type Camera, Vector3 } from "three";
import type { RiderSnapshot, RoutePath, RoutePoint, WorldFrameState } from "../records";
import type { WorldLight } from "./light/worldLight";
import type { SceneryMoment } from "./scenery/scenery";

/**
 * Least length of the view's direction on the map. Below that, the camera looks so steeply down or up that the rider's
 * own direction counts.
 */
const leastLevel = 0.2;

/** Where the rider is in a frame, and where the camera looks. Filled anew in each. */
export class ViewMoment implements SceneryMoment {
  stepS = 0;
  time = 0;
  pathM = 0;
  lapM = 0;
  lookX = 0;
  lookZ = 1;
  /** Place in the middle of the road that the rider is on. */
  readonly at: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 };
  readonly #look = new Vector3();
  readonly #ground = new Vector3();
  readonly #level = new Vector3();

  /** Reads a frame's state. Call it after the camera has moved. */
  update(
    { dt, time, ringsM }: WorldFrameState,
    { path, distM }: RiderSnapshot,
    route: RoutePath,
    camera: Camera,
  ): void {
    const way = path ?? route;
    this.stepS = dt;
    this.time = time;
    this.pathM = way.wrap(distM);
    way.pointAt(this.pathM, this.at);
    // On a side road, the mountains wait for the rider to come back.
    if (ringsM !== null) this.lapM = route.wrap(ringsM);
    camera.getWorldDirection(this.#look);
    this.lookX = this.#look.x;
    this.lookZ = this.#look.z;
  }

  /** Shadows are finest around the rider and ahead of the view. */
  aimShadows({ shadows, sunDir }: WorldLight, { lateralM, reverse }: RiderSnapshot): void {
    const { x, z, dirX, dirZ, alt } = this.at;
    this.#ground.set(x - dirZ * lateralM, alt + 1, z + dirX * lateralM);
    const level = this.#level.copy(this.#look).setY(0);
    if (level.length() < leastLevel) level.set(dirX, 0, dirZ).multiplyScalar(reverse ? -1 : 1);
    shadows.update(this.#ground, level.normalize(), sunDir);
  }
}

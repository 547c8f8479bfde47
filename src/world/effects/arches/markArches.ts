import { Group, type Vector3 } from "three";
import { Disposer } from "../../../core/disposer";
import type { CourseMark, RoutePath, RoutePoint, Side } from "../../records";
import type { ArchLook } from "./archLook";

/** From the middle of the road to each post. */
export const archHalfWidthM = 6.1;

const topM = 5.75;
const bannerTopM = 4.975;

/** Arches over the start and the end of each timed stretch. */
export class MarkArches {
  readonly group = new Group();
  readonly #owned = new Disposer();
  readonly #point: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 };

  constructor(route: RoutePath, marks: readonly CourseMark[], look: (mark: CourseMark, isEnd: boolean) => ArchLook) {
    void [route, marks, look];
  }

  /** The lamp on a post. */
  topOf(route: RoutePath, distanceM: number, side: Side, out: Vector3): Vector3 {
    const { x, z, dirX, dirZ, alt } = route.pointAt(distanceM, this.#point);
    const lat = side * archHalfWidthM;
    return out.set(x - dirZ * lat, alt + topM, z + dirX * lat);
  }

  /** The middle of the banner. */
  centerOf(route: RoutePath, distanceM: number, out: Vector3): Vector3 {
    const { x, z, alt } = route.pointAt(distanceM, this.#point);
    return out.set(x, alt + bannerTopM, z);
  }

  /**
   * `distanceM` lies on the main road; null on a side road, from which arches are seen by their distance through the land.
   * The rider is at `x`, `z`.
   */
  update(distanceM: number | null, lengthM: number, isLoop: boolean, x: number, z: number): void {
    void [distanceM, lengthM, isLoop, x, z];
  }

  dispose(): void {
    this.#owned.dispose();
  }
}

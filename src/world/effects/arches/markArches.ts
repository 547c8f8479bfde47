import { Group, type Vector3 } from "three";
import { Disposer } from "../../../core/disposer";
import type { CourseMark, RoutePath, RoutePoint, Side } from "../../records";
import { archHalfWidthM } from "../../routes/markPosts";
import type { ArchLook } from "./archLook";
import { ArchParts } from "./archParts";
import { archLampM } from "./archShape";

const bannerAboveM = 4.975;
const aheadM = 900;
const behindM = 60;

interface Arch {
  group: Group;
  atM: number;
  x: number;
  z: number;
}

/** Arches over the start and the end of each timed stretch. */
export class MarkArches {
  readonly group = new Group();
  readonly #owned = new Disposer();
  readonly #arches: readonly Arch[];
  readonly #point: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 };

  constructor(route: RoutePath, marks: readonly CourseMark[], look: (mark: CourseMark, isEnd: boolean) => ArchLook) {
    const parts = new ArchParts(this.#owned);
    this.#arches = marks.flatMap((mark) =>
      [false, true].map((isEnd) => {
        const atM = isEnd ? mark.endM : mark.startM;
        const { x, z, dirX, dirZ, alt } = route.pointAt(atM);
        const group = parts.arch(look(mark, isEnd), isEnd);
        group.position.set(x, alt, z);
        group.rotation.y = Math.atan2(dirX, dirZ);
        group.visible = false;
        this.group.add(group);
        return { group, atM, x, z };
      }),
    );
  }

  /** Finds the lamp on one of an arch's posts. */
  topOf(route: RoutePath, distanceM: number, side: Side, out: Vector3): Vector3 {
    const { x, z, dirX, dirZ, alt } = route.pointAt(distanceM, this.#point);
    const lat = side * archHalfWidthM;
    return out.set(x - dirZ * lat, alt + archLampM, z + dirX * lat);
  }

  /** Finds the middle of an arch's banner. */
  centerOf(route: RoutePath, distanceM: number, out: Vector3): Vector3 {
    const { x, z, alt } = route.pointAt(distanceM, this.#point);
    return out.set(x, alt + bannerAboveM, z);
  }

  /**
   * Shows the arches that are near the rider, who is at `x`, `z`. `distanceM` is the way along the main road; null on a
   * side road, where the straight distance to an arch counts.
   */
  update(distanceM: number | null, lengthM: number, isLoop: boolean, x: number, z: number): void {
    for (const arch of this.#arches) {
      arch.group.visible =
        distanceM === null
          ? Math.hypot(arch.x - x, arch.z - z) < aheadM
          : isNear(arch.atM - distanceM, lengthM, isLoop);
    }
  }

  dispose(): void {
    this.#owned.dispose();
  }
}

/**
 * Whether an arch is near that lies `awayM` ahead of the rider. On a loop, the way to it may lead over the end of the
 * lap.
 */
function isNear(awayM: number, lengthM: number, isLoop: boolean): boolean {
  const ahead = isLoop ? awayM - lengthM * Math.round(awayM / lengthM) : awayM;
  return -behindM < ahead && ahead < aheadM;
}

import type { Circle, RouteEntry, RoutePath, TerrainField } from "../../records";
import { besideRoute } from "../../routes/besideRoute";
import { SpatialHash } from "../../space/spatialHash";
import { placedCitySites } from "../citySites";
import { villageReachOf } from "../../routes/villageReach";

/** A circle into which no road beside the main one may run. */
export interface KeepOut extends Circle {
  /** Number of its landmark in the route's list. */
  mark?: number;
}

const riverM = 40;
/** Widest margin that callers may ask for. */
const widestMarginM = 40;

/** All that roads beside the main one have to go around. */
export class KeepOuts {
  readonly circles: readonly KeepOut[];
  readonly #field: TerrainField;
  readonly #grid = new SpatialHash(250);

  constructor(
    def: RouteEntry,
    route: RoutePath,
    field: TerrainField,
    lakes: readonly Circle[],
    ponds: readonly Circle[],
  ) {
    const beside = (at: number, lateralM: number, r: number, mark?: number): KeepOut => {
      const { x, z } = besideRoute(route, at, lateralM);
      return { x, z, r, mark };
    };
    this.#field = field;
    this.circles = [
      ...lakes.map(({ x, z, r }) => ({ x, z, r: r * 1.3 + 80 })),
      ...ponds.map(({ x, z, r }) => ({ x, z, r: r + 40 })),
      ...def.villages.map((village) => beside(village.at * route.length, 0, villageReachOf(village) + 10)),
      ...def.landmarks.flatMap(({ kind, at, side, offset }, mark) =>
        kind === "pylons" ? [] : [beside(at * route.length, side * offset, kind === "pier" ? 100 : 50, mark)],
      ),
      ...placedCitySites({ def, route })
        .filter(({ r }) => r > 0)
        .map(({ x, z, r }) => ({ x, z, r: r + 30 })),
    ];
    this.circles.forEach(({ x, z, r }, k) => this.#grid.insert(k, x, z, r + widestMarginM));
  }

  isBlocked(x: number, z: number, marginM = 0): boolean {
    return this.isInCircle(x, z, marginM) || this.#field.riverClear(x, z) < riverM + marginM;
  }

  /** Whether a place lies in one of the circles. That of the landmark `exceptMark` doesn't count. */
  isInCircle(x: number, z: number, marginM = 0, exceptMark = -1): boolean {
    return (
      this.#grid.at(x, z)?.some((k) => {
        const circle = this.circles[k];
        return circle.mark !== exceptMark && Math.hypot(circle.x - x, circle.z - z) < circle.r + marginM;
      }) ?? false
    );
  }
}

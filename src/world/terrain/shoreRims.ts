import { lerp, smoothStep } from "../../core/easing";
import type { Circle } from "../records";
import { smoothMin } from "../routes/shaping";
import { SpatialHash } from "../space/spatialHash";

/** How far from its middle the surface of still water reaches, most of it below the land. */
export const lakeReachM = (r: number): number => 1.2 * r;
export const pondReachM = (r: number): number => r + 14;

const rimM = 0.3;
/** As wide as the ground's grid needs it, so that no edge of the water shows between two of its nodes. */
const crestM = 9;
const outerSlope = 0.25;
const innerSlope = 0.33;
const farthestM = 30;

/** The land that holds back lakes and ponds: where the ground falls away from them, a low bank stands along the edge of their surface. */
export class ShoreRims {
  readonly #grid = new SpatialHash(512);

  constructor(
    private readonly waters: readonly (Circle & { level: () => number })[],
    private readonly flatR: number,
  ) {
    waters.forEach(({ x, z, r }, water) => this.#grid.insert(water, x, z, r + farthestM));
  }

  /** The ground at a place that is `d` metres away from roads, which stay as they are. */
  raised(h: number, x: number, z: number, d: number): number {
    const listed = this.#grid.at(x, z);
    let raised = h;
    for (let n = 0; listed && n < listed.length; n++) {
      const { x: atX, z: atZ, r, level } = this.waters[listed[n]];
      const pastM = Math.sqrt((x - atX) * (x - atX) + (z - atZ) * (z - atZ)) - r;
      if (pastM < -farthestM || pastM > farthestM) continue;
      const rim = level() + rimM - outerSlope * Math.max(0, pastM - crestM) - innerSlope * Math.max(0, -crestM - pastM);
      if (h > rim + 1) continue;
      raised = lerp(raised, -smoothMin(-raised, -rim, 0.8), smoothStep(this.flatR, this.flatR + 8, d));
    }
    return raised;
  }
}

import { lerp, smoothStep } from "../../core/easing";
import type { Circle } from "../records";
import { smoothMin } from "../routes/shaping";
import { SpatialHash } from "../space/spatialHash";

/**
 * Radius of the water surface of a lake or pond with radius `r`. It goes on beyond the shore, hidden below the land.
 */
export const lakeReachM = (r: number): number => 1.2 * r;
export const pondReachM = (r: number): number => r + 14;

const rimM = 0.3;
/**
 * Half the width of the bank's level top: wide enough for the ground's grid, so that no edge of the water shows between
 * two nodes.
 */
const crestM = 9;
const outerSlope = 0.25;
const innerSlope = 0.33;
const farthestM = 30;

/**
 * The land that holds back lakes and ponds: where the ground falls away from them, a low bank stands along the edge of
 * their surface.
 */
export class ShoreRims {
  readonly #grid = new SpatialHash(512);

  constructor(
    private readonly waters: readonly (Circle & { level: () => number })[],
    private readonly flatR: number,
  ) {
    waters.forEach(({ x, z, r }, water) => this.#grid.insert(water, x, z, r + farthestM));
  }

  /** Raises the ground `h` to the banks. `d` is the distance to the nearest road: roads stay as they are. */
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

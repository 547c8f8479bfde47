import { smoothStep } from "../../core/easing";
import type { PondSite } from "../records";
import { smoothMin } from "../routes/shaping";
import { SpatialHash } from "../space/spatialHash";

/** How far beyond its water a pond shapes the ground. */
const bedM = 150;

/** The ponds of a world; their water follows the ground. */
export class Ponds {
  readonly #grid = new SpatialHash(512);
  readonly #baseHeight: (x: number, z: number) => number;
  #levels: (number | undefined)[] = [];

  constructor(
    readonly sites: readonly PondSite[],
    baseHeight: (x: number, z: number) => number,
  ) {
    this.#baseHeight = baseHeight;
    sites.forEach(({ x, z, r }, pond) => this.#grid.insert(pond, x, z, r + bedM + 4));
  }

  forgetLevels(): void {
    this.#levels = [];
  }

  level(pond: number): number {
    const { x, z } = this.sites[pond];
    return (this.#levels[pond] ??= this.#baseHeight(x, z) - 1.5);
  }

  levelAt(x: number, z: number): number | undefined {
    const listed = this.#grid.at(x, z);
    for (let n = 0; listed && n < listed.length; n++) {
      const site = this.sites[listed[n]];
      if ((x - site.x) ** 2 + (z - site.z) ** 2 < (site.r + 16) ** 2) return this.level(listed[n]);
    }
    return undefined;
  }

  /** The ground with the beds of ponds in it. */
  carved(h: number, x: number, z: number): number {
    const listed = this.#grid.at(x, z);
    let carved = h;
    for (let n = 0; listed && n < listed.length; n++) {
      const site = this.sites[listed[n]];
      const away = Math.sqrt((x - site.x) * (x - site.x) + (z - site.z) * (z - site.z));
      if (away > site.r + bedM) continue;
      const bed =
        this.level(listed[n]) -
        site.depth +
        (site.depth + 3) * smoothStep(0.35 * site.r, site.r + 28, away) +
        0.03 * Math.max(0, away - site.r - 28) ** 2;
      carved = smoothMin(carved, bed, 3);
    }
    return carved;
  }
}

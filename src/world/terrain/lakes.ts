import { lerp, smoothStep } from "../../core/easing";
import { clamp } from "../../core/numbers";
import type { BaseSample, LakeSite, Landform } from "../records";
import { rotatedFbm } from "../space/gradientNoise";
import { SpatialHash } from "../space/spatialHash";
import { fbmNoise } from "../space/valueNoise";

const basinM = 240;

/** The lakes of a world. */
export class Lakes {
  readonly #grid = new SpatialHash(512);

  constructor(
    readonly sites: readonly LakeSite[],
    readonly seed: number,
    readonly landform: Landform | undefined,
    readonly flatR: number,
  ) {
    sites.forEach(({ x, z, r }, lake) => this.#grid.insert(lake, x, z, 1.25 * r + basinM + 20));
  }

  levelAt(x: number, z: number): number | undefined {
    const listed = this.#grid.at(x, z);
    for (let n = 0; listed && n < listed.length; n++) {
      const site = this.sites[listed[n]];
      if (distance(site, x, z) < 1.25 * site.r) return site.level;
    }
    return undefined;
  }

  /** How deep in a lake's basin a place is, from 1 at the lake to 0 where the basin ends. */
  basin(x: number, z: number): number {
    const listed = this.#grid.at(x, z);
    let deepest = 0;
    for (let n = 0; listed && n < listed.length; n++) {
      const site = this.sites[listed[n]];
      deepest = Math.max(deepest, 1 - smoothStep(site.r, 1.2 * site.r + basinM, distance(site, x, z)));
    }
    return deepest;
  }

  radius(lake: number, x: number, z: number): number {
    const { seed, landform } = this;
    const { r } = this.sites[lake];
    const fine = seed + 7 * lake;
    if (!landform?.shoreRough) return r * (0.95 + 0.2 * (0.5 * fbmNoise(x / 110, z / 110, fine + 41, 2) + 0.5));
    const ragged = rotatedFbm(x / 300, z / 300, fine + 41, 3) + 0.4 * fbmNoise(x / 90, z / 90, fine + 43, 2);
    return r * clamp(0.94 + landform.shoreRough * ragged, 0.6, 1.1);
  }

  /** `open` is 0 on the flat band along roads and 1 away from it. */
  carve(ground: BaseSample, x: number, z: number, open: number): void {
    const listed = this.#grid.at(x, z);
    for (let n = 0; listed && n < listed.length; n++) {
      const site = this.sites[listed[n]];
      const away = distance(site, x, z);
      if (away <= 1.3 * site.r + 70) this.#carveLake(ground, listed[n], x, z, away, open);
    }
  }

  #carveLake(ground: BaseSample, lake: number, x: number, z: number, away: number, open: number): void {
    const { level, depth } = this.sites[lake];
    const r = this.radius(lake, x, z);
    const before = ground.h;
    const bed = level - depth * (0.7 + 0.3 * fbmNoise(x / 90, z / 90, this.seed + 13 + lake, 2));
    const water = (1 - smoothStep(0.88 * r, 1.02 * r, away)) * open;
    ground.h = lerp(ground.h, level + 0.6, (1 - smoothStep(1.02 * r, r + 70, away)) * open);
    ground.h = lerp(ground.h, bed, water);
    ground.lake = Math.max(ground.lake, water);

    if (!this.landform?.cliffs) return;
    const high = smoothStep(12, 32, before - level) * smoothStep(this.flatR, this.flatR + 30, ground.d);
    if (high <= 0) return;
    const ashore = away - 1.02 * r;
    const foot = level + 1.1;
    const crest = lerp(foot + 0.72 * (before - foot), before, smoothStep(15, 140, ashore));
    const cliff =
      ashore > 0
        ? lerp(foot + Math.min(2.5, 0.25 * ashore), crest, smoothStep(4, 16 + 0.1 * (crest - foot), ashore))
        : lerp(foot, bed, smoothStep(0, 45, -ashore));
    ground.h = lerp(ground.h, cliff, high);
  }
}

function distance({ x, z }: LakeSite, px: number, pz: number): number {
  return Math.sqrt((px - x) * (px - x) + (pz - z) * (pz - z));
}

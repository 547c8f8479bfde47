import type { Steps } from "../../../core/steps";
import type { Place } from "../../records";
import { hash3 } from "../../space/random";
import { lookupCatalogEntry } from "../catalog/sceneryCatalog";
import { wantedCount } from "../catalog/sceneryDensities";
import { isInTheme } from "../catalog/themeCatalog";
import type { EggSink } from "../decor/eggSink";
import type { SectionPlacer } from "../placement/sectionPlacer";
import { searchSpots, type Spot } from "../placement/spots";
import { themeFeatureDistance } from "./themeFeature";

/** Places one kind of scene beside a section. */
export type ThemeScene = (site: ThemeSite) => Steps;

export interface Cluster {
  names: readonly string[];
  count: number;
  /** How far from the cluster's middle its things stand. */
  radiusM: number;
  /** Least distance from the road's middle to the edge of the nearest thing. */
  roadM: number;
  aboveM?: number;
}

const triesPerThing = 14;
const clusterTries = 3;
const featureStepM = 12;
/** A model that weak machines go without, wherever it belongs. */
const woodpile = "nb_holzstoss";
/** Height below which things can't bridge a hollow: they stand in it. */
const lowM = 0.6;

/** What all scenes of a region use beside one section. They draw from a stream of their own. */
export class ThemeSite {
  #drawn = 0;

  constructor(
    readonly placer: SectionPlacer,
    readonly sink: EggSink,
  ) {}

  readonly draw = (): number =>
    hash3(Math.round(this.placer.section.a), this.#drawn++, 7 * this.placer.world.def.seed + 4242);

  /** Models of a list that this world has, and this machine has room for. What is named twice comes twice as often. */
  usable(...names: readonly string[]): string[] {
    const {
      shelf,
      isLow,
      world: { theme },
    } = this.placer;
    return names.filter((name) => {
      if (isLow && name === woodpile) return false;
      const entry = lookupCatalogEntry(name);
      return entry !== undefined && isInTheme(entry, theme.id) && shelf.has(name);
    });
  }

  pick<T>(list: readonly T[]): T {
    return list[Math.min(list.length - 1, Math.floor(this.draw() * list.length))];
  }

  wanted(perKm: number): number {
    return wantedCount(perKm, this.placer.km, this.draw(), this.placer.isLow);
  }

  /** Looks for as many places beside the section as `perKm` gives it. */
  *search(perKm: number, lateralM: readonly [nearest: number, farthest: number], take: (spot: Spot) => boolean): Steps {
    yield* searchSpots(
      this.placer,
      { wanted: this.wanted(perKm), tries: triesPerThing, lateralM, random: this.draw },
      take,
    );
  }

  /**
   * Route distances around the place that the whole world is remembered by, the nearest first; none in other sections.
   */
  *featurePlaces(count: number): Steps<number[]> {
    const {
      world,
      section: { a, b },
    } = this.placer;
    const middleM = yield* themeFeatureDistance(world);
    if (middleM < a || middleM >= b) return [];
    return Array.from({ length: count }, (_, k) =>
      Math.min(b - 1, Math.max(a, middleM + (k % 2 === 0 ? 1 : -1) * featureStepM * Math.ceil(k / 2))),
    );
  }

  /**
   * Puts small things around a place, each turned as it fell. Returns how many found room. They stand closer together
   * than `isFree` lets others.
   */
  cluster([x, z]: Place, { names, count, radiusM, roadM, aboveM = -0.05 }: Cluster): number {
    const { placer, draw } = this;
    const found: { name: string; x: number; z: number; scale: number; footM: number; isLow: boolean }[] = [];
    for (let left = clusterTries * count; found.length < count && left > 0 && names.length > 0; left--) {
      const [turn, awayM] = [2 * Math.PI * draw(), radiusM * Math.sqrt(draw())];
      const [atX, atZ] = [x + Math.cos(turn) * awayM, z + Math.sin(turn) * awayM];
      const name = this.pick(names);
      const scale = 0.85 + 0.3 * draw();
      const size = placer.shelf.size(name);
      const footM = size ? (Math.max(size.x, size.z) / 2) * scale : lowM;
      if (
        !placer.ground.isFree(atX, atZ, lowM, roadM + footM) ||
        placer.ground.road.has(atX, atZ, 1.3 * footM, 1.3 * footM) ||
        placer.ground.road.has(atX, atZ, footM, footM) ||
        found.some((other) => Math.hypot(other.x - atX, other.z - atZ) < other.footM + footM)
      )
        continue;
      found.push({ name, x: atX, z: atZ, scale, footM, isLow: (size?.y ?? 0) * scale < lowM });
    }
    for (const thing of found)
      placer.put(
        thing.name,
        thing.x,
        thing.z,
        2 * Math.PI * draw(),
        thing.scale,
        aboveM,
        thing.isLow ? placer.lowGround(thing.x, thing.z, thing.footM) : undefined,
      );
    return found.length;
  }
}

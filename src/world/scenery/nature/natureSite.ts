import type { Steps } from "../../../core/steps";
import type { Place } from "../../records";
import { roadHalfWidthM, shoulderWidthM } from "../../routes/roadProfile";
import { seededRandom } from "../../space/random";
import type { CatalogEntry } from "../catalog/catalogEntry";
import { treadGround, treadM } from "../../terrain/troddenGround";
import { wantedCount } from "../catalog/sceneryDensities";
import type { EggSink } from "../decor/eggSink";
import { standHouse } from "../decor/standHouse";
import { troddenEarth } from "../decor/troddenEarth";
import { footprintOf, isInRoadside } from "../placement/footprint";
import { placeBeside } from "../placement/housePlot";
import { layFlat } from "../placement/layFlat";
import type { SectionPlacer } from "../placement/sectionPlacer";
import { isFarFromVillages, loadedEntries, pickEntry, searchSpots, type Spot } from "../placement/spots";
import { forestEdgeValue } from "./forestEdge";
import { natureDensity, type NatureGroup, natureGroupOf } from "./natureGroups";

/** Metres from the road's middle to where grass begins. */
export const vergeM = roadHalfWidthM + shoulderWidthM;

const tries = 14;
const furtherTries = 60;
/** Least distance between two of the same model. */
const apartM = 20;
const marginM = 0.6;

/** Where something stands, and where its front looks. */
interface Front {
  x: number;
  z: number;
  yaw: number;
}

/** What all nature groups use beside one section. */
export class NatureSite {
  readonly #groups = new Map<NatureGroup, CatalogEntry[]>();
  readonly #placed: { name: string; x: number; z: number }[] = [];
  readonly #missing: (() => Steps)[] = [];
  #draw: () => number;

  constructor(
    readonly placer: SectionPlacer,
    readonly sink: Pick<EggSink, "still" | "decal" | "group">,
  ) {
    this.#draw = placer.random;
    for (const entry of loadedEntries(placer, "nord")) {
      const group = natureGroupOf.get(entry.name);
      if (group) this.#groups.set(group, [...this.of(group), entry]);
    }
  }

  get isEmpty(): boolean {
    return this.#groups.size === 0;
  }

  /** Models of a group that this world has. */
  of(group: NatureGroup): readonly CatalogEntry[] {
    return this.#groups.get(group) ?? [];
  }

  readonly random = (): number => this.#draw();

  pick(group: NatureGroup): CatalogEntry {
    return pickEntry(this.of(group), this.random)!;
  }

  /** A random number between -`reach` and `reach`. */
  jitter(reach: number): number {
    return 2 * reach * (this.random() - 0.5);
  }

  /** Looks for places for as many of a group as the section gets; `lateralM` counts from the verge. */
  *search(
    group: NatureGroup,
    lateralM: readonly [nearest: number, farthest: number],
    take: (spot: Spot, entry: CatalogEntry) => boolean,
  ): Steps {
    const {
      placer,
      random,
      placer: {
        km,
        isLow,
        world: { theme },
      },
    } = this;
    const perKm = natureDensity[group]?.[theme.id] ?? 0;
    if (perKm === 0 || this.of(group).length === 0) return;
    const [nearest, farthest] = lateralM;
    const wanted = wantedCount(perKm, km, random(), isLow);
    let found = 0;
    const look = (count: number, triesEach: number) =>
      searchSpots(
        placer,
        { wanted: count, tries: triesEach, lateralM: [vergeM + nearest, vergeM + farthest], random },
        (spot) => take(spot, this.pick(group)) && ++found > 0,
      );
    yield* look(wanted, tries);
    if (wanted > 0 && found === 0) this.#missing.push(() => look(1, furtherTries));
  }

  /**
   * Looks longer for one thing of each group that the section wants and has none of: edges of woods and gaps between
   * vines are narrow. This comes last and has random numbers of its own, so that nothing else moves.
   */
  *searchOn(): Steps {
    const {
      placer: {
        world: { def },
        section: { i },
      },
    } = this;
    this.#draw = seededRandom(def.seed + 6151 + i * 7907);
    for (const look of this.#missing) yield* look();
  }

  hasRoom(x: number, z: number, r: number, fromVergeM: number): boolean {
    return (
      this.placer.ground.isFree(x, z, r, vergeM + fromVergeM) &&
      this.placer.ground.isFreeAtRace(x, z, r, vergeM + fromVergeM)
    );
  }

  isFarFromVillages(atM: number, leastM: number): boolean {
    return isFarFromVillages(this.placer, atM, leastM);
  }

  forestAt(x: number, z: number): number {
    return forestEdgeValue(this.placer.world, x, z);
  }

  /** A place `furtherM` metres further away from the road. */
  outward({ atM, side, x, z }: Spot, furtherM: number): Place {
    const { dirX, dirZ } = this.placer.world.route.pointAt(atM);
    return [x - dirZ * side * furtherM, z + dirX * side * furtherM];
  }

  /** Half the longer side of a model. */
  reachOf({ name }: CatalogEntry): number {
    const size = this.placer.shelf.size(name);
    return size ? Math.max(size.x, size.z) / 2 : 1;
  }

  /** Puts something up that stands upright, whatever the slope. */
  stand(
    entry: CatalogEntry,
    [x, z]: Place,
    yaw: number,
    aboveM = -0.05,
    scale = 1,
    baseY = this.placer.groundAt(x, z),
  ): boolean {
    return this.#take(entry, x, z, scale, () => this.placer.put(entry.name, x, z, yaw, scale, aboveM, baseY));
  }

  /** Lays something down so that its whole length lies on the ground. */
  lie(entry: CatalogEntry, [x, z]: Place, yaw: number, aboveM = -0.05, scale = 1): boolean {
    const size = this.placer.shelf.size(entry.name);
    if (size && isInRoadside(this.placer, footprintOf({ x, z, yaw, scale }, size))) return false;
    return this.#take(entry, x, z, scale, () => layFlat(this.placer, entry.name, x, z, yaw, scale, aboveM));
  }

  /** Puts up what needs a level floor. */
  build(entry: CatalogEntry, [x, z]: Place, yaw: number): boolean {
    return this.#take(entry, x, z, 1, () => standHouse(this.placer, this.sink, entry.name, x, z, yaw));
  }

  /** Bares the ground where people stand in front of something, and shortens the grass on their way from the road. */
  tread(front: Front, aheadM: number, halfM: number): void {
    const {
      placer: { world },
    } = this;
    const roadYaw = this.placer.ground.faceRoad(front.x, front.z);
    for (let m = 0; m < world.grid.dRoadAt(front.x, front.z); m += treadM / 2)
      treadGround(world, ...placeBeside({ ...front, yaw: roadYaw }, 0, m));
    this.sink.decal.push(
      troddenEarth(
        this.placer,
        [placeBeside(front, -halfM, aheadM), placeBeside(front, halfM, aheadM)],
        0.9,
        this.sink.group.position,
      ),
    );
  }

  #take(entry: CatalogEntry, x: number, z: number, scale: number, put: () => boolean): boolean {
    const { name } = entry;
    if (this.#placed.some((other) => other.name === name && Math.hypot(other.x - x, other.z - z) < apartM) || !put())
      return false;
    this.placer.ground.mark(x, z, this.reachOf(entry) * scale + marginM);
    this.#placed.push({ name, x, z });
    return true;
  }
}

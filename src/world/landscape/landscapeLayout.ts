import type { Steps } from "../../core/steps";
import type {
  Box,
  Circle,
  CityBlock,
  CitySite,
  Felling,
  Footprint,
  LandmarkSpot,
  LandscapeLayout as Layout,
  LayoutInput,
  PropSpot,
  ScatterRules,
  ScatterTile,
  VillageHouse,
} from "../records";
import { villageReachOf } from "../routes/villageReach";
import { BoundedMap } from "../space/boundedMap";
import { cellKey, tileM } from "../space/cells";
import { SpatialHash } from "../space/spatialHash";
import { placedCitySites } from "./citySites";
import { Canopy, canopyReachM } from "./canopy";
import { cityBlockRows } from "./cityRows";
import { feetOf, houseCircle } from "./groundUse";
import { landmarkReachOf, landmarkSpots } from "./landmarks";
import { lakeBoats, windReachOf, windTurbines, worldLakeBoats } from "./props";
import { sownFromRoadM } from "./roadRows";
import { plantTile } from "./scatterTile";
import { ScatterZones } from "./scatterZones";
import { villageHouses } from "./villages";

/**
 * Where the single things of a world stand. Each draws from its own numbers, so the order of questions changes nothing.
 */
export class LandscapeLayout implements Layout {
  readonly seed: number;
  readonly #zones: ScatterZones;
  readonly #villageGrid = new SpatialHash(512);
  readonly #millGrid = new SpatialHash(512);
  readonly #markGrid = new SpatialHash(512);
  readonly #houses: VillageHouse[][] = [];
  readonly #mills: PropSpot[][] = [];
  readonly #boats: PropSpot[][] = [];
  #worldLakeBoats: PropSpot[] | undefined;
  #marks: LandmarkSpot[] | undefined;
  #sites: CitySite[] | undefined;
  #blocks: CityBlock[] | undefined;
  #blockSteps: Generator<void, CityBlock[]> | undefined;
  readonly #blockGrid = new SpatialHash(64);
  #given: readonly Footprint[] | undefined;
  #feet: readonly Footprint[] = [];
  #feetGrid = new SpatialHash(128);
  #tiles = new BoundedMap<number, ScatterTile>(900);
  #fell: Felling | undefined;
  #canopy = this.#newCanopy();

  constructor(readonly inp: LayoutInput) {
    const { def, route, windGroups } = inp;
    this.seed = def.seed;
    this.#zones = new ScatterZones(inp);
    def.villages.forEach((village, i) => {
      const { x, z } = route.pointAt(village.at * route.length);
      this.#villageGrid.insert(i, x, z, villageReachOf(village));
    });
    windGroups.forEach((group, i) => {
      const { x, z } = route.pointAt(group.at);
      this.#millGrid.insert(i, x, z, windReachOf(group));
    });
    this.landmarks().forEach((spot, i) => this.#markGrid.insert(i, spot.x, spot.z, landmarkReachOf(spot)));
  }

  get cachedTiles(): number {
    return this.#tiles.size;
  }

  landmarks(): readonly LandmarkSpot[] {
    return (this.#marks ??= landmarkSpots(this.inp));
  }

  landmarkReach(landmark: number): number {
    return landmarkReachOf(this.landmarks()[landmark]);
  }

  landmarksIn(box: Box): number[] {
    return this.#markGrid.query(box);
  }

  villagesIn(box: Box): number[] {
    return this.#villageGrid.query(box);
  }

  villageReach(village: number): number {
    return villageReachOf(this.inp.def.villages[village]);
  }

  houses(village: number): readonly VillageHouse[] {
    return (this.#houses[village] ??= villageHouses(this.inp, village, this.landmarks(), this.citySites()));
  }

  windGroupsIn(box: Box): number[] {
    return this.#millGrid.query(box);
  }

  windmills(group: number): readonly PropSpot[] {
    return (this.#mills[group] ??= windTurbines(this.inp, group));
  }

  lakeBoats(lake: number): readonly PropSpot[] {
    return (this.#boats[lake] ??= lakeBoats(this.inp, lake));
  }

  legacyBoats(): readonly PropSpot[] {
    return (this.#worldLakeBoats ??= worldLakeBoats(this.inp));
  }

  citySites(): readonly CitySite[] {
    return (this.#sites ??= placedCitySites(this.inp));
  }

  cityBlocks(): readonly CityBlock[] {
    for (;;) {
      const blocks = this.#nextBlocks();
      if (blocks) return blocks;
    }
  }

  *cityBlockSteps(): Generator<void, void> {
    // All callers push the same work on. Whoever leaves early must not end it for the others, as `yield*` would.
    while (!this.#nextBlocks()) yield;
  }

  cityBlocksIn(from: number, to: number): readonly CityBlock[] {
    const blocks = this.cityBlocks();
    const firstFrom = (at: number) => {
      let low = 0;
      let high = blocks.length;
      while (low < high) {
        const middle = (low + high) >> 1;
        if (blocks[middle].at < at) low = middle + 1;
        else high = middle;
      }
      return low;
    };
    return blocks.slice(firstFrom(from), firstFrom(to));
  }

  rulesAt(x: number, z: number, ix: number, iz: number): ScatterRules {
    return this.#zones.rulesAt(x, z, ix, iz);
  }

  setFootprints(circles: readonly Footprint[]): void {
    if (circles === this.#given) return;
    this.#given = circles;
    this.#feet = circles.filter(({ r }) => r > 0);
    this.#feetGrid = new SpatialHash(128);
    this.#feet.forEach(({ x, z, r }, i) => this.#feetGrid.insert(i, x, z, r + 3));
    if (this.#tiles.size === 0) return;
    this.#tiles = new BoundedMap(900);
    this.#canopy = this.#newCanopy();
  }

  setFelling(fell: Felling): void {
    this.#fell = fell;
    this.#canopy = this.#newCanopy();
  }

  tile(ix: number, iz: number): ScatterTile {
    const key = cellKey(ix, iz);
    const known = this.#tiles.get(key);
    if (known) return known;
    const steps = plantTile(this, ix, iz);
    for (;;) {
      const step = steps.next();
      if (!step.done) continue;
      this.#tiles.set(key, step.value);
      return step.value;
    }
  }

  *tileSteps(ix: number, iz: number): Steps<ScatterTile> {
    const key = cellKey(ix, iz);
    const tiles = this.#tiles;
    const known = tiles.get(key);
    if (known) return known;
    const tile = yield* plantTile(this, ix, iz);
    tiles.set(key, tile);
    return tile;
  }

  sownFromRoadM(x: number, z: number, roadM: number): number {
    return sownFromRoadM(this.inp, x, z, roadM);
  }

  canopyAt(x: number, z: number, widthM: number): number {
    // In a city, tiles take long and bear few trees.
    return this.inp.def.city ? 0 : this.#canopy.at(x, z, widthM);
  }

  *canopySteps(x: number, z: number): Steps {
    if (this.inp.def.city) return;
    for (let ix = Math.floor((x - canopyReachM) / tileM); ix <= Math.floor((x + canopyReachM) / tileM); ix++) {
      for (let iz = Math.floor((z - canopyReachM) / tileM); iz <= Math.floor((z + canopyReachM) / tileM); iz++)
        yield* this.tileSteps(ix, iz);
    }
  }

  /** Circles that others asked to keep clear, with a small margin. */
  keepoutsIn(box: Box): Footprint[] {
    return this.#feetGrid.query(box).map((i) => ({ ...this.#feet[i], r: this.#feet[i].r + 3 }));
  }

  takenIn(box: Box): Circle[] {
    return [...this.placedIn(box), ...this.keepoutsIn(box)];
  }

  /** Everything placed by this layout, as circles in which nothing grows. */
  placedIn(box: Box): Circle[] {
    const houses = this.villagesIn(box)
      .flatMap((village) => this.houses(village))
      .map((house) => houseCircle(house, 4));
    const mills = this.windGroupsIn(box)
      .flatMap((group) => this.windmills(group))
      .map(({ x, z }) => ({ x, z, r: 12 }));
    const marks = this.landmarksIn(box).flatMap((i) => feetOf(this.landmarks()[i]));
    const sites = this.citySites().filter(
      ({ x, z, r }) => r > 0 && x + r >= box.minX && x - r <= box.maxX && z + r >= box.minZ && z - r <= box.maxZ,
    );
    const blocks = this.cityBlocks();
    const near = this.#blockGrid.query(box).map((i) => blockCircle(blocks[i]));
    return [...houses, ...mills, ...marks, ...sites, ...near];
  }

  #newCanopy(): Canopy {
    return new Canopy((ix, iz) => this.tile(ix, iz), this.#fell);
  }

  /** Places a little more of the city. Returns its blocks once all of them stand. */
  #nextBlocks(): readonly CityBlock[] | undefined {
    if (this.#blocks) return this.#blocks;
    this.#blockSteps ??= cityBlockRows(this.inp, this.citySites());
    const step = this.#blockSteps.next();
    if (!step.done) return undefined;
    step.value.forEach((block, i) => this.#blockGrid.insert(i, block.x, block.z, blockCircle(block).r));
    this.#blockSteps = undefined;
    return (this.#blocks = step.value);
  }
}

const blockCircle = (block: CityBlock): Circle => houseCircle(block, 2, 0.6);

import type { Steps } from "../../../core/steps";
import type { HeightAt } from "../../landscape/buildSite";
import { feetOf, houseCircle, isClearOf, isDryAndLevel } from "../../landscape/groundUse";
import { OccupancyCells } from "../../landscape/occupancy";
import type { Box, Circle, Place, ScatterKind, WorldLayout, WorldSection } from "../../records";
import { besideRoute } from "../../routes/besideRoute";
import { type EventSpot, eventsNear, routeSpanContains } from "../../routes/eventSpots";
import { roadHalfWidthM, shoulderWidthM } from "../../routes/roadProfile";
import { hasRoadside, routePlace } from "../../routes/routePlace";
import { villageStreetM } from "../../routes/villageReach";
import { boxAround, cellKey, expandBox, tileM } from "../../space/cells";
import { landmarkKeepouts } from "../landmarks/siting/landmarkKeepouts";
import { type VillageHomes, villageHomes } from "../villages/homes";
import { RoadFurniture } from "./roadFurniture";
import { faceRoad } from "./roadside";
import { foreignStreets } from "./villageStreets";

const cellM = 4;
const marginM = 90;
const turbineM = 8;
const firm = { steepest: 0.3, aboveWaterM: 0.6 };
const vergeReachM = 9;
const shoulderM = roadHalfWidthM + shoulderWidthM;
/** Half the width of a post. */
const postM = 0.2;
/** Metres from a road's middle within which a race takes the ground. */
const eventReachM = roadHalfWidthM + 14;
/** Metres from a road's middle within which the ground belongs to a village's street. */
const streetReachM = 30;

/** Metres `r` that each thing of a scatter layer keeps clear around it. Only one in `every` of them counts. */
const scatterRoom: Partial<Record<ScatterKind, { r: number; every: number }>> = {
  broadleaf: { r: 2.5, every: 1 },
  pine: { r: 2.5, every: 1 },
  poplar: { r: 2.5, every: 1 },
  bush: { r: 1.5, every: 1 },
  rock: { r: 1.5, every: 1 },
  vine: { r: 2, every: 3 },
  crop: { r: 2, every: 3 },
};
/** Largest distance from a plant's middle to that of a grid cell that it takes. */
const plantReachM = Math.max(...Object.values(scatterRoom).map(({ r }) => r)) + cellM;
const solid = ["broadleaf", "pine", "poplar", "bush", "rock"] as const;
/** Numbers for each thing of a layer. */
const stride = 6;

/** The ground beside one section of the main road: where that is, and what stands there already. */
export class SectionGround {
  /** Posts, signs, walls and fences that belong to the road itself. */
  readonly road: RoadFurniture;
  readonly #cells = new OccupancyCells([], cellM);
  /** Tiles whose plants are known. */
  readonly #planted = new Set<number>();
  readonly #events: readonly EventSpot[];
  readonly #isForeignStreet: (distanceM: number) => boolean;
  #keepouts: readonly Circle[] | undefined;
  readonly #reserved: Circle[] = [];

  /** `heightAt` is what things stand on: near a road, its verge. */
  constructor(
    private readonly world: WorldLayout,
    private readonly section: WorldSection,
    private readonly heightAt: HeightAt,
  ) {
    this.#events = eventsNear(world, section);
    this.#isForeignStreet = foreignStreets(world, section);
    this.road = new RoadFurniture(world);
  }

  /** Takes the ground on which something stands already: plants, houses, landmarks and what belongs to the road. */
  *take(hasKmStones: boolean): Steps {
    yield* this.#takePlants(expandBox(this.section.box, marginM));
    yield* this.takeBuilt(hasKmStones);
  }

  /** Like `take`, but without plants, which are slow to find. `seekFree` looks for them. */
  *takeBuilt(hasKmStones: boolean): Steps {
    yield* this.road.take(this.section, hasKmStones);
    const {
      world,
      world: { scenery },
      section,
    } = this;
    const around = expandBox(section.box, marginM);
    const taken: Circle[] = [
      ...this.#houses(2),
      ...this.#squares(),
      ...this.#landmarks(4),
      ...scenery
        .windGroupsIn(around)
        .flatMap((group) => scenery.windmills(group))
        .map(({ x, z }) => ({ x, z, r: turbineM })),
      ...landmarkKeepouts(world)
        .filter(
          ({ x, z, r }) => x + r >= around.minX && x - r <= around.maxX && z + r >= around.minZ && z - r <= around.maxZ,
        )
        .map(({ x, z, r }) => ({ x, z, r: r + 3 })),
    ];
    for (const { x, z, r } of taken) this.#cells.mark(x, z, r);
  }

  /** Takes the ground of all that grows on the tiles of an area. */
  *#takePlants(area: Box): Steps {
    const {
      world: { def, route, scenery },
      section: { villages },
    } = this;
    // Grain takes no ground in villages: fields end before them, and villages need their room.
    const streets = villages
      .map((i) => def.villages[i])
      .map((village): Circle => ({ ...route.pointAt(village.at * route.length), r: villageStreetM(village) }));
    for (let ix = Math.floor(area.minX / tileM); ix <= Math.floor(area.maxX / tileM); ix++) {
      for (let iz = Math.floor(area.minZ / tileM); iz <= Math.floor(area.maxZ / tileM); iz++) {
        if (this.#planted.has(cellKey(ix, iz))) continue;
        const { layers } = yield* scenery.tileSteps(ix, iz);
        for (const [kind, room] of Object.entries(scatterRoom)) {
          const items = layers[kind as ScatterKind];
          const open = kind === "crop" ? streets : [];
          for (let at = 0; at < items.length; at += stride * room.every) {
            if (isClearOf(open, { x: items[at], z: items[at + 2] }, 0))
              this.#cells.mark(items[at], items[at + 2], room.r);
          }
        }
        this.#planted.add(cellKey(ix, iz));
        yield;
      }
    }
  }

  /**
   * Like `isFree` after `take`, but after `takeBuilt` alone: it only looks for the plants at places that are free
   * otherwise.
   */
  *seekFree(x: number, z: number, r: number, roadM: number): Steps<boolean> {
    if (!this.isFree(x, z, r, roadM)) return false;
    yield* this.#takePlants(boxAround(x, z, r + plantReachM));
    return !this.isTaken(x, z, r);
  }

  /**
   * Whether there is room for something new: free, level and dry ground, away from roads, races and villages of other
   * sections.
   */
  isFree(x: number, z: number, r: number, roadM: number): boolean {
    return (
      !this.isTaken(x, z, r) && this.#isFirm(x, z, r, roadM) && !this.isInEvent(x, z) && !this.#isInForeignVillage(x, z)
    );
  }

  /** Like `isFree`, for what belongs to a race: it may stand close together, but not in houses, landmarks or plants. */
  isFreeAtRace(x: number, z: number, r: number, roadM: number): boolean {
    if (!this.#isFirm(x, z, r, roadM) || !isClearOf(this.#reserved, { x, z }, r)) return false;
    this.#keepouts ??= [
      ...this.#houses(0.5, 0.6),
      ...this.#squares(),
      ...this.#landmarks(3),
      ...landmarkKeepouts(this.world).map((circle) => ({ ...circle, r: circle.r + 1 })),
    ];
    return isClearOf(this.#keepouts, { x, z }, r) && !this.isAmongPlants(x, z, r + 1.2);
  }

  /**
   * Whether there is room for something small between the road and what lies beside it, where no race, bridge or tunnel
   * is. Doesn't look at things that were placed: `SectionPlacer.isRoadsideFree` does.
   */
  isFreeAtRoad(distanceM: number, x: number, z: number, r: number): boolean {
    const { world } = this;
    return (
      world.grid.dRoadAt(x, z) > shoulderM &&
      !this.isInEvent(x, z) &&
      isClearOf(this.#reserved, { x, z }, r) &&
      !this.road.has(x, z, r, postM) &&
      !this.#isInForeignVillage(x, z) &&
      hasRoadside(world, world.route.wrap(distanceM)) &&
      !this.isAmongPlants(x, z, r + 0.5)
    );
  }

  isTaken(x: number, z: number, r = 0): boolean {
    return this.#cells.has(x, z, r);
  }
  mark(x: number, z: number, r: number): void {
    this.#cells.mark(x, z, r);
  }

  /**
   * Like `mark`, but also for what may stand closer together: at the roadside and at races. To be called before
   * anything is placed.
   */
  reserve(circle: Circle): void {
    this.#reserved.push(circle);
    this.mark(circle.x, circle.z, circle.r);
  }

  isInEvent(x: number, z: number): boolean {
    const { world } = this;
    if (this.#events.length === 0 || world.grid.dRoadAt(x, z) > eventReachM) return false;
    const place = routePlace(world, x, z);
    return place !== undefined && this.#events.some((spot) => routeSpanContains(world, spot, place.d));
  }

  /** Whether a tree, bush or rock is within `reachM`. */
  isAmongPlants(x: number, z: number, reachM: number): boolean {
    for (let ix = Math.floor((x - reachM) / tileM); ix <= Math.floor((x + reachM) / tileM); ix++) {
      for (let iz = Math.floor((z - reachM) / tileM); iz <= Math.floor((z + reachM) / tileM); iz++) {
        const { layers } = this.world.scenery.tile(ix, iz);
        for (const kind of solid) {
          const items = layers[kind];
          for (let at = 0; at < items.length; at += stride)
            if (Math.hypot(items[at] - x, items[at + 2] - z) < reachM) return true;
        }
      }
    }
    return false;
  }

  /** A place beside the road, to the right where `lateralM` is positive. */
  side(distanceM: number, lateralM: number): Place {
    const { x, z } = besideRoute(this.world.route, this.world.route.wrap(distanceM), lateralM);
    return [x, z];
  }

  /** A place beside the road like that of `side`, or undefined where it belongs to another section. */
  ownSide(distanceM: number, lateralM: number): Place | undefined {
    const {
      world: { route },
      section: { a, b },
    } = this;
    const d = route.wrap(distanceM);
    return d >= a && d < b && (route.loop || d === distanceM) ? this.side(d, lateralM) : undefined;
  }

  roadYaw(distanceM: number): number {
    const { dirX, dirZ } = this.world.route.pointAt(distanceM);
    return Math.atan2(dirX, dirZ);
  }

  faceRoad(x: number, z: number): number {
    return faceRoad(this.world, x, z);
  }

  #isInForeignVillage(x: number, z: number): boolean {
    const place = this.world.grid.dRoadAt(x, z) < streetReachM ? routePlace(this.world, x, z) : undefined;
    return place !== undefined && this.#isForeignStreet(place.d);
  }

  #isFirm(x: number, z: number, r: number, roadM: number): boolean {
    const { world } = this;
    const awayM = world.grid.dRoadAt(x, z);
    // Something that keeps `roadM` away from the road reaches no further towards it than that.
    if (
      awayM < roadM ||
      !isDryAndLevel(world, x, z, firm, this.heightAt) ||
      this.road.has(x, z, r, Math.min(r, awayM - roadM))
    )
      return false;
    // So near to a road, the ground beside a bridge has the height of its deck.
    const place = awayM <= vergeReachM ? routePlace(world, x, z) : undefined;
    return !place || hasRoadside(world, place.d);
  }

  #houses(marginM: number, share?: number): Circle[] {
    return this.#homes()
      .flatMap(({ houses }) => houses)
      .map((house) => houseCircle(house, marginM, share));
  }

  /** Circles around the wells and fountains of villages. */
  #squares(): Circle[] {
    return this.#homes().flatMap(({ square }) => square ?? []);
  }

  #homes(): VillageHomes[] {
    const { world, section } = this;
    return world.scenery.villagesIn(section.box).map((village) => villageHomes(world, village));
  }

  #landmarks(mastM: number): Circle[] {
    const {
      world: { scenery },
      section,
    } = this;
    return scenery.landmarksIn(section.featBox).flatMap((i) => feetOf(scenery.landmarks()[i], mastM));
  }
}

import type { Steps } from "../../../core/steps";
import type { HeightAt } from "../../landscape/buildSite";
import type { Triple } from "../../mesh/polygons";
import type { Circle, Place, ScatterKind, VillageHouse, WorldLayout, WorldSection } from "../../records";
import { hasKmStoneModel } from "../../road/kmStoneModel";
import { besideRoute } from "../../routes/besideRoute";
import { roadHalfWidthM, shoulderWidthM } from "../../routes/roadProfile";
import { villageStreetM } from "../../routes/villageReach";
import { expandBox, tileM } from "../../space/cells";
import { seededRandom } from "../../space/random";
import { hasClips } from "../catalog/animalTraits";
import { modelSpec } from "../catalog/modelSpec";
import { waterlineOf } from "../catalog/waterlines";
import { landmarkKeepouts } from "../landmarks/siting/landmarkKeepouts";
import { type EventSpot, eventsNear, routeSpanContains } from "../../routes/eventSpots";
import type { ModelShelf } from "./modelShelf";
import { OccupancyCells } from "./occupancyCells";
import type { Placed, PlacedAfloat, PlacedAnimal, PlacedPerson } from "./placed";
import { RoadFurniture } from "./roadFurniture";
import { villageHomes } from "../villages/homes";
import { faceRoad } from "./roadside";
import { hasRoadside, routePlace } from "../../routes/routePlace";
import { foreignStreets } from "./villageStreets";

/** How a thing follows the ground. */
type Slope = Pick<Placed, "rise" | "riseAhead">;

export interface FarmSpot { x: number; z: number; yaw: number }

export interface PlacerSite {
  world: WorldLayout;
  /** What things stand on: near a road, its verge. */
  groundAt: HeightAt;
  shelf: ModelShelf;
  /** Fewer and lighter things. */
  isLow: boolean;
}

const tileMarginM = 90;
const turbineM = 8;
const steepest = 0.3;
const aboveWaterM = 0.6;
const vergeReachM = 9;
const shoulderM = roadHalfWidthM + shoulderWidthM;
/** Nothing that is placed reaches further from its middle. */
const longestM = 60;
/** Half the width of a post. */
const postM = 0.2;
/** From a road's middle: that is how far a race takes the ground beside it. */
const eventReachM = roadHalfWidthM + 14;
/** The same for the street of a village. */
const streetReachM = 30;

/** Metres that each thing of a scatter layer keeps clear around it, and which of them count. */
const scatterRoom: Partial<Record<ScatterKind, { r: number; every: number }>> = {
  broadleaf: { r: 2.5, every: 1 }, pine: { r: 2.5, every: 1 }, poplar: { r: 2.5, every: 1 }, bush: { r: 1.5, every: 1 }, rock: { r: 1.5, every: 1 },
  vine: { r: 2, every: 3 }, crop: { r: 2, every: 3 },
};
const solid = ["broadleaf", "pine", "poplar", "bush", "rock"] as const;
/** Numbers for each thing of a layer. */
const stride = 6;

/**
 * Puts things beside one section of the main road. It only keeps lists of what stands where, so that it runs without a graphics card; meshes are made from them.
 * The same section always comes out the same, as long as everybody draws in the same order.
 */
export class SectionPlacer {
  readonly world: WorldLayout;
  readonly groundAt: HeightAt;
  readonly shelf: ModelShelf;
  readonly isLow: boolean;
  readonly placed: Placed[] = [];
  readonly afloat: PlacedAfloat[] = [];
  readonly animals: PlacedAnimal[] = [];
  readonly people: PlacedPerson[] = [];
  readonly farms: FarmSpot[] = [];
  /** Chance, in three streams: what one step draws doesn't move what belongs to another stream. Most steps draw from the last. */
  readonly streamA: () => number;
  readonly streamB: () => number;
  readonly random: () => number;
  readonly #cells = new OccupancyCells();
  readonly #events: readonly EventSpot[];
  readonly #isForeignStreet: (distanceM: number) => boolean;
  /** What the road itself has there. */
  readonly road: RoadFurniture;
  #keepouts: readonly Circle[] | undefined;
  readonly #reserved: Circle[] = [];

  constructor({ world, groundAt, shelf, isLow }: PlacerSite, readonly section: WorldSection) {
    this.world = world;
    this.groundAt = groundAt;
    this.shelf = shelf;
    this.isLow = isLow;
    const { def: { seed } } = world;
    const { i } = section;
    this.streamA = seededRandom(seed + 911 + i * 7919);
    this.streamB = seededRandom(seed + 4243 + i * 104_729);
    this.random = seededRandom(seed + 7717 + i * 15_485_863);
    this.#events = eventsNear(world, section);
    this.#isForeignStreet = foreignStreets(world, section);
    this.road = new RoadFurniture(world);
  }

  get km(): number { return (this.section.b - this.section.a) / 1000; }

  /** Takes the ground on which something stands already: plants, houses, landmarks and what belongs to the road. */
  *takeGround(): Steps {
    yield* this.road.take(this.section, !hasKmStoneModel(this.shelf.models));
    const { world: { def, route, scenery }, section: { box, featBox, villages } } = this;
    const around = expandBox(box, tileMarginM);
    const cells = this.#cells;
    // Grain isn't drawn so near to a road, and villages need their room.
    const streets = villages.map((village): Circle => {
      const { x, z } = route.pointAt(def.villages[village].at * route.length);
      return { x, z, r: villageStreetM(def.villages[village]) };
    });
    for (let ix = Math.floor(around.minX / tileM); ix <= Math.floor(around.maxX / tileM); ix++) {
      for (let iz = Math.floor(around.minZ / tileM); iz <= Math.floor(around.maxZ / tileM); iz++) {
        const { layers } = yield* scenery.tileSteps(ix, iz);
        for (const [kind, room] of Object.entries(scatterRoom)) {
          const items = layers[kind as ScatterKind];
          const open = kind === "crop" ? streets : [];
          for (let at = 0; at < items.length; at += stride * room.every) {
            if (!open.some(({ x, z, r }) => Math.hypot(items[at] - x, items[at + 2] - z) < r)) cells.mark(items[at], items[at + 2], room.r);
          }
        }
        yield;
      }
    }
    for (const { x, z, w, d } of this.#housesAround()) cells.mark(x, z, 0.75 * Math.max(w, d) + 2);
    for (const group of scenery.windGroupsIn(around)) for (const { x, z } of scenery.windmills(group)) cells.mark(x, z, turbineM);
    const landmarks = scenery.landmarks();
    for (const i of scenery.landmarksIn(featBox)) {
      const { x, z, r, masts, kind } = landmarks[i];
      if (kind === "pylons") for (const mast of masts) cells.mark(mast.x, mast.z, 4);
      else cells.mark(x, z, r);
    }
    for (const { x, z, r } of landmarkKeepouts(this.world)) {
      if (x + r >= around.minX && x - r <= around.maxX && z + r >= around.minZ && z - r <= around.maxZ) cells.mark(x, z, r + 3);
    }
  }

  /** Places a model by its name, on the ground or at a height of its own. False, and nothing happens, when the world doesn't have it. */
  put(name: string, x: number, z: number, yaw: number, scale: Placed["scale"] = 1, aboveM = 0, baseY = this.groundAt(x, z), slope: Slope = {}): boolean {
    if (!this.shelf.has(name) || !modelSpec(name)) return false;
    this.placed.push({ name, x, y: baseY + aboveM, z, yaw, scale, ...slope });
    this.mark(x, z, 1.5 * widest(scale));
    return true;
  }

  /** The same on the water, as deep in it as the model swims. */
  float(name: string, x: number, z: number, yaw: number, levelM: number, driftM: number, scale = 1): boolean {
    const size = modelSpec(name) && this.shelf.size(name);
    if (!size) return false;
    this.afloat.push({ name, x, y: levelM - waterlineOf(name) * size.y * scale, z, yaw, scale, driftM });
    this.mark(x, z, 1.5 * scale);
    return true;
  }

  animal(name: string, x: number, z: number, yaw: number, scale = 1, aboveM = 0, baseY = this.groundAt(x, z), swims = false): boolean {
    if (!hasClips(name)) return this.put(name, x, z, yaw, scale, aboveM, baseY);
    if (!this.shelf.has(name)) return false;
    this.animals.push({ name, x, y: baseY + aboveM, z, yaw, scale, heightM: (this.shelf.size(name)?.y ?? 1) * scale, swims });
    this.mark(x, z, 1.5 * scale);
    return true;
  }

  /** Somebody who stands on the ground, or on a floor of their own. */
  person(person: Omit<PlacedPerson, "y">, floorY = this.groundAt(person.x, person.z)): void {
    this.people.push({ ...person, y: floorY - 0.02 });
  }

  /** Whether there is room for something new: free, level and dry ground, away from roads, races and villages of other sections. */
  ok(x: number, z: number, r: number, roadM: number): boolean {
    return !this.blocked(x, z, r) && this.#isFirm(x, z, r, roadM) && !this.isInEvent(x, z) && !this.#isInForeignVillage(x, z);
  }

  /** The same for what belongs to a race: it may stand close together, but not in houses, landmarks or plants. */
  okEvent(x: number, z: number, r: number, roadM: number): boolean {
    if (!this.#isFirm(x, z, r, roadM) || this.#isReserved(x, z, r)) return false;
    this.#keepouts ??= this.#eventKeepouts();
    if (this.#keepouts.some((taken) => Math.hypot(taken.x - x, taken.z - z) < taken.r + r)) return false;
    return !this.isAmongPlants(x, z, r + 1.2);
  }

  blocked(x: number, z: number, r = 0): boolean { return this.#cells.has(x, z, r); }
  mark(x: number, z: number, r: number): void { this.#cells.mark(x, z, r); }

  /** Like `mark`, but also for what may stand closer together: at the roadside and at races. To be called before anything is placed. */
  reserve(circle: Circle): void {
    this.#reserved.push(circle);
    this.mark(circle.x, circle.z, circle.r);
  }

  #isReserved(x: number, z: number, r: number): boolean {
    return this.#reserved.some((circle) => Math.hypot(circle.x - x, circle.z - z) < circle.r + r);
  }

  /** Whether something small fits between the road and what lies beside it, where no race, bridge or tunnel is. It may stand closer to others than `ok` allows, and right behind those that it `passes`. */
  isRoadsideFree(distanceM: number, x: number, z: number, r: number, passes: (other: Placed) => boolean = () => false): boolean {
    const { world, placed } = this;
    return world.grid.dRoadAt(x, z) > shoulderM && !this.isInEvent(x, z) && !this.#isReserved(x, z, r) && !this.road.has(x, z, r, postM) && !this.#isInForeignVillage(x, z) && hasRoadside(world, world.route.wrap(distanceM))
      && !this.isAmongPlants(x, z, r + 0.5) && !placed.some((other) => this.#reaches(other, x, z, r) && !passes(other));
  }

  #reaches({ name, x, z, scale }: Placed, toX: number, toZ: number, marginM: number): boolean {
    const awayM = Math.hypot(x - toX, z - toZ) - marginM;
    if (awayM > longestM) return false;
    const size = this.shelf.size(name);
    return size !== undefined && awayM < Math.max(size.x, size.z) / 2 * widest(scale);
  }

  isInEvent(x: number, z: number): boolean {
    const { world } = this;
    if (this.#events.length === 0 || world.grid.dRoadAt(x, z) > eventReachM) return false;
    const place = routePlace(world, x, z);
    return place !== undefined && this.#events.some((spot) => routeSpanContains(world, spot, place.d));
  }

  /** A place beside the road, to the right where `lateralM` is positive. */
  side(distanceM: number, lateralM: number): Place {
    const { x, z } = besideRoute(this.world.route, this.world.route.wrap(distanceM), lateralM);
    return [x, z];
  }

  /** The same, where that belongs to this section. */
  ownSide(distanceM: number, lateralM: number): Place | undefined {
    const { world: { route }, section: { a, b } } = this;
    const d = route.wrap(distanceM);
    return d >= a && d < b && (route.loop || d === distanceM) ? this.side(d, lateralM) : undefined;
  }

  roadYaw(distanceM: number): number {
    const { dirX, dirZ } = this.world.route.pointAt(distanceM);
    return Math.atan2(dirX, dirZ);
  }

  faceRoad(x: number, z: number): number { return faceRoad(this.world, x, z); }

  /** The lowest ground below something `r` wide. */
  lowGround(x: number, z: number, r: number): number {
    const d = 0.7 * r;
    return Math.min(this.groundAt(x, z), this.groundAt(x + d, z + d), this.groundAt(x + d, z - d), this.groundAt(x - d, z + d), this.groundAt(x - d, z - d));
  }

  #isInForeignVillage(x: number, z: number): boolean {
    const place = this.world.grid.dRoadAt(x, z) < streetReachM ? routePlace(this.world, x, z) : undefined;
    return place !== undefined && this.#isForeignStreet(place.d);
  }

  /** Trees, bushes and rocks. */
  isAmongPlants(x: number, z: number, reachM: number): boolean {
    for (let ix = Math.floor((x - reachM) / tileM); ix <= Math.floor((x + reachM) / tileM); ix++) {
      for (let iz = Math.floor((z - reachM) / tileM); iz <= Math.floor((z + reachM) / tileM); iz++) {
        const { layers } = this.world.scenery.tile(ix, iz);
        for (const kind of solid) {
          const items = layers[kind];
          for (let at = 0; at < items.length; at += stride) if (Math.hypot(items[at] - x, items[at + 2] - z) < reachM) return true;
        }
      }
    }
    return false;
  }

  #isFirm(x: number, z: number, r: number, roadM: number): boolean {
    const { world, world: { grid, field } } = this;
    const awayM = grid.dRoadAt(x, z);
    if (awayM < roadM || grid.slopeAt(x, z) > steepest || this.groundAt(x, z) < (field.waterAt(x, z) ?? -Infinity) + aboveWaterM) return false;
    // What may stand so near to a road is no deeper than that.
    if (this.road.has(x, z, r, Math.min(r, awayM - roadM))) return false;
    // There, the ground beside a bridge is that of its deck.
    const place = awayM <= vergeReachM ? routePlace(world, x, z) : undefined;
    return !place || hasRoadside(world, place.d);
  }

  #housesAround(): VillageHouse[] {
    const { scenery } = this.world;
    return scenery.villagesIn(this.section.box).flatMap((village) => villageHomes(this.world, village).houses);
  }

  #eventKeepouts(): Circle[] {
    const { world, world: { scenery }, section: { featBox } } = this;
    const landmarks = scenery.landmarks();
    return [
      ...this.#housesAround().map(({ x, z, w, d }) => ({ x, z, r: 0.6 * Math.max(w, d) + 0.5 })),
      ...scenery.landmarksIn(featBox).flatMap((i) => landmarks[i].kind === "pylons" ? landmarks[i].masts.map(({ x, z }) => ({ x, z, r: 3 })) : [landmarks[i]]),
      ...landmarkKeepouts(world).map(({ x, z, r }) => ({ x, z, r: r + 1 })),
    ];
  }
}

function widest(scale: number | Readonly<Triple>): number {
  return typeof scale === "number" ? scale : Math.max(scale[0], scale[2]);
}

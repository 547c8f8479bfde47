import type { Steps } from "../../../core/steps";
import type { HeightAt } from "../../landscape/buildSite";
import type { Triple } from "../../mesh/polygons";
import type { WorldLayout, WorldSection } from "../../records";
import { hasKmStoneModel } from "../../road/kmStoneModel";
import { seededRandom } from "../../space/random";
import { hasClips } from "../catalog/animalTraits";
import { modelSpec } from "../catalog/modelSpec";
import { waterlineOf } from "../catalog/waterlines";
import type { ModelShelf } from "./modelShelf";
import type { Placed, PlacedAfloat, PlacedAnimal, PlacedPerson } from "./placed";
import { SectionGround } from "./sectionGround";

/** How a thing follows the ground, and whether it is far from the road. */
type Stand = Pick<Placed, "rise" | "riseAhead" | "isFar">;

export interface FarmSpot {
  x: number;
  z: number;
  yaw: number;
}

export interface PlacerSite {
  world: WorldLayout;
  /** Height of what things stand on: near a road, its verge. */
  groundAt: HeightAt;
  shelf: ModelShelf;
  /** Whether there should be fewer and lighter things. */
  isLow: boolean;
}

/** Metres that no placed thing exceeds from its middle to its edge. */
const longestM = 60;

/**
 * Puts things beside one section of the main road. It only keeps lists of what stands where, so that it runs without a
 * graphics card; meshes are made from them. The same section always comes out the same, as long as everybody draws in
 * the same order.
 */
export class SectionPlacer {
  readonly world: WorldLayout;
  readonly groundAt: HeightAt;
  readonly shelf: ModelShelf;
  readonly isLow: boolean;
  /** Tells where there is room. */
  readonly ground: SectionGround;
  readonly placed: Placed[] = [];
  readonly afloat: PlacedAfloat[] = [];
  readonly animals: PlacedAnimal[] = [];
  readonly people: PlacedPerson[] = [];
  readonly farms: FarmSpot[] = [];
  /**
   * Random numbers in three streams: what one step draws doesn't move what belongs to another stream. Most steps draw
   * from the last.
   */
  readonly streamA: () => number;
  readonly streamB: () => number;
  readonly random: () => number;

  constructor(
    { world, groundAt, shelf, isLow }: PlacerSite,
    readonly section: WorldSection,
  ) {
    this.world = world;
    this.groundAt = groundAt;
    this.shelf = shelf;
    this.isLow = isLow;
    this.ground = new SectionGround(world, section, groundAt);
    const {
      def: { seed },
    } = world;
    const { i } = section;
    this.streamA = seededRandom(seed + 911 + i * 7919);
    this.streamB = seededRandom(seed + 4243 + i * 104_729);
    this.random = seededRandom(seed + 7717 + i * 15_485_863);
  }

  get km(): number {
    return (this.section.b - this.section.a) / 1000;
  }

  /** Takes the ground on which something stands already. To be called before anything is placed. */
  takeGround(): Steps {
    return this.ground.take(!hasKmStoneModel(this.shelf.models));
  }

  /**
   * Places a model by its name, on the ground or at a height of its own. False, and nothing happens, when the world
   * doesn't have it.
   */
  put(
    name: string,
    x: number,
    z: number,
    yaw: number,
    scale: Placed["scale"] = 1,
    aboveM = 0,
    baseY = this.groundAt(x, z),
    stand: Stand = {},
  ): boolean {
    if (!this.shelf.has(name) || !modelSpec(name)) return false;
    this.placed.push({ name, x, y: baseY + aboveM, z, yaw, scale, ...stand });
    this.ground.mark(x, z, 1.5 * widest(scale));
    return true;
  }

  /** Places a model on the water, as deep in it as it swims. False when the world doesn't have it. */
  float(name: string, x: number, z: number, yaw: number, levelM: number, driftM: number, scale = 1): boolean {
    const size = modelSpec(name) && this.shelf.size(name);
    if (!size) return false;
    this.afloat.push({ name, x, y: levelM - waterlineOf(name) * size.y * scale, z, yaw, scale, driftM });
    this.ground.mark(x, z, 1.5 * scale);
    return true;
  }

  animal(
    name: string,
    x: number,
    z: number,
    yaw: number,
    scale = 1,
    aboveM = 0,
    baseY = this.groundAt(x, z),
    swims = false,
  ): boolean {
    if (!hasClips(name)) return this.put(name, x, z, yaw, scale, aboveM, baseY);
    if (!this.shelf.has(name)) return false;
    this.animals.push({
      name,
      x,
      y: baseY + aboveM,
      z,
      yaw,
      scale,
      heightM: (this.shelf.size(name)?.y ?? 1) * scale,
      swims,
    });
    this.ground.mark(x, z, 1.5 * scale);
    return true;
  }

  /** Places somebody on the ground, or on a floor at the height `floorY`. */
  person(person: Omit<PlacedPerson, "y">, floorY = this.groundAt(person.x, person.z)): void {
    this.people.push({ ...person, y: floorY - 0.02 });
  }

  /** Height of the lowest ground below something with the radius `r`. */
  lowGround(x: number, z: number, r: number): number {
    const d = 0.7 * r;
    return Math.min(
      this.groundAt(x, z),
      this.groundAt(x + d, z + d),
      this.groundAt(x + d, z - d),
      this.groundAt(x - d, z + d),
      this.groundAt(x - d, z - d),
    );
  }

  /**
   * Whether something small fits between the road and what lies beside it. It may stand closer to other things than
   * elsewhere.
   */
  isRoadsideFree(distanceM: number, x: number, z: number, r: number): boolean {
    return this.ground.isFreeAtRoad(distanceM, x, z, r) && !this.placed.some((other) => this.#reaches(other, x, z, r));
  }

  #reaches({ name, x, z, scale }: Placed, toX: number, toZ: number, marginM: number): boolean {
    const awayM = Math.hypot(x - toX, z - toZ) - marginM;
    if (awayM > longestM) return false;
    const size = this.shelf.size(name);
    return size !== undefined && awayM < (Math.max(size.x, size.z) / 2) * widest(scale);
  }
}

function widest(scale: number | Readonly<Triple>): number {
  return typeof scale === "number" ? scale : Math.max(scale[0], scale[2]);
}

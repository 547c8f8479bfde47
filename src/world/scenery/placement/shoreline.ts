import { lerp } from "../../../core/easing";
import type { Steps } from "../../../core/steps";
import { deepWaterAt } from "../../landscape/groundUse";
import type { Place, WorldLayout } from "../../records";
import type { SectionPlacer } from "./sectionPlacer";

/** The edge of the water, straight out from a place on the road. */
export interface Shore {
  /** Where the water begins, seen from the road. */
  x: number;
  z: number;
  /** Direction away from the road. */
  outX: number;
  outZ: number;
  levelM: number;
  /** Metres from the road's middle to the water. */
  roadM: number;
  /** Route distance. */
  atM: number;
  side: Side;
}

type Side = -1 | 1;
interface Edge {
  roadM: number;
  levelM: number;
}

const everyM = 10;
const nearestM = 10.6;
/**
 * Metres from the road up to which shores are looked for. A coast has wide beaches. Elsewhere, what lies further off is
 * no shore of this road.
 */
const farthestM = { coast: 220, lake: 90 } as const;
const strideM = 8;
const stepM = 2;
const deepM = 0.1;
/**
 * Most metres by which the shore's distance from the road may change from one station to the next. Beyond that, these
 * are two waters, or have land between them.
 */
const jumpM = 12;

const known = new WeakMap<SectionPlacer, Shoreline>();

/** Looks for the water beside a section, once for all who ask. Undefined where there is none. */
export function* shorelineOf(placer: SectionPlacer): Steps<Shoreline | undefined> {
  const {
    world: { coast, waterLevel },
    section: { lakes, ponds },
  } = placer;
  if (!coast && waterLevel === null && lakes.length === 0 && ponds.length === 0) return undefined;
  let line = known.get(placer);
  if (!line) {
    line = new Shoreline(placer);
    yield* line.scan();
    known.set(placer, line);
  }
  return line.isEmpty ? undefined : line;
}

/** Where land ends on both sides of a section. */
export class Shoreline {
  readonly #edges: Readonly<Record<Side, (Edge | undefined)[]>> = { [-1]: [], 1: [] };

  constructor(private readonly placer: SectionPlacer) {}

  get isEmpty(): boolean {
    return [...this.#edges[-1], ...this.#edges[1]].every((edge) => !edge);
  }

  *scan(): Steps {
    const { a, b } = this.placer.section;
    for (let atM = a; atM < b + everyM; atM += everyM) {
      for (const side of [-1, 1] as const) {
        this.#edges[side].push(edgeAt(this.placer.world, atM, side));
        yield;
      }
    }
  }

  /** Picks a random place along the shore where it is within `withinM` of the road. */
  pick(withinM: number, random: () => number): Shore | undefined {
    const stations = ([-1, 1] as const).flatMap((side) =>
      this.#edges[side].flatMap((edge, i) => (edge && edge.roadM < withinM ? [{ side, i }] : [])),
    );
    const station = stations.at(Math.floor(random() * stations.length));
    return (
      station &&
      this.at(Math.min(this.placer.section.b, this.placer.section.a + everyM * (station.i + random())), station.side)
    );
  }

  /** Picks `looks` random places along the shore, and returns the one nearest to the road. */
  pickNear(withinM: number, looks: number, random: () => number): Shore | undefined {
    let nearest = this.pick(withinM, random);
    for (let k = 1; k < looks; k++) {
      const other = this.pick(withinM, random);
      if (other && (!nearest || other.roadM < nearest.roadM)) nearest = other;
    }
    return nearest;
  }

  at(atM: number, side: Side): Shore | undefined {
    const {
      placer: {
        section: { a },
        world,
      },
    } = this;
    const station = (atM - a) / everyM;
    const [before, after] = [this.#edges[side].at(Math.floor(station)), this.#edges[side].at(Math.floor(station) + 1)];
    if (station < 0 || !before || !after || Math.abs(before.roadM - after.roadM) > jumpM) return undefined;
    return shoreOf(world, atM, side, { roadM: lerp(before.roadM, after.roadM, station % 1), levelM: before.levelM });
  }
}

type Waters = Pick<WorldLayout, "route" | "coast" | "field" | "grid">;

/** Finds the shore from one place on the road. That takes a while: for a whole section, use `shorelineOf`. */
export function findShore(world: Waters, atM: number, side: Side): Shore | undefined {
  const edge = edgeAt(world, atM, side);
  return edge && shoreOf(world, atM, side, edge);
}

function shoreOf({ route }: Waters, atM: number, side: Side, edge: Edge): Shore {
  const { x, z, dirX, dirZ } = route.pointAt(route.wrap(atM));
  const [outX, outZ] = [-dirZ * side, dirX * side];
  return { ...edge, atM, side, outX, outZ, x: x + outX * edge.roadM, z: z + outZ * edge.roadM };
}

function edgeAt(world: Waters, atM: number, side: Side): Edge | undefined {
  const { route, coast } = world;
  const endM = coast ? farthestM.coast : farthestM.lake;
  const { x, z, dirX, dirZ } = route.pointAt(route.wrap(atM));
  const levelAt = (roadM: number) => deepWaterAt(world, x - dirZ * side * roadM, z + dirX * side * roadM, deepM);
  let roadM = nearestM;
  while (roadM < endM && levelAt(roadM) === undefined) roadM += strideM;
  if (roadM >= endM) return undefined;
  while (roadM - stepM >= nearestM && levelAt(roadM - stepM) !== undefined) roadM -= stepM;
  return { roadM, levelM: levelAt(roadM)! };
}

/** A place `backM` metres before the water and `alongM` along it. */
export function beforeWater({ x, z, outX, outZ }: Shore, backM: number, alongM = 0): Place {
  return [x - outX * backM + outZ * alongM, z - outZ * backM - outX * alongM];
}

import type { Box, Circle, Footprint, LayoutInput, ScatterKind, ScatterRules } from "../records";
import { villageCircles } from "../routes/villageReach";
import { hash3 } from "../space/random";
import { valueNoise } from "../space/valueNoise";
import { OccupancyCells } from "./occupancy";
import { woodsAt } from "../terrain/woods";

const streetDeepM = 32;
/** Distances from a river's water between which its bank drops off. */
const rimM = [10, 27] as const;

/** Trees stand along rivers and lakes in stretches, so that riders see the water between them. */
export const isBankWooded = (x: number, z: number, seed: number): boolean =>
  valueNoise(x / 75, z / 75, seed + 512) >= 0.05;

/** What a tile asks of the layout that it belongs to. */
export interface ScatterSource {
  readonly inp: LayoutInput;
  readonly seed: number;
  rulesAt(x: number, z: number, ix: number, iz: number): ScatterRules;
  takenIn(box: Box): readonly Circle[];
  keepoutsIn(box: Box): readonly Footprint[];
}

/** Gives random numbers that depend on the cell alone, so that tiles can be made in any order. */
export type Draw = (n: number) => number;

export interface Spot {
  x: number;
  y: number;
  z: number;
  /** Height of the lake, pond or sea there. */
  water: number | undefined;
  /** Distance to the nearest road. */
  roadM: number;
  rules: ScatterRules;
  draw: Draw;
  /** The cell's first three draws: the third decides what grows. */
  a: number;
  b: number;
  c: number;
}

/** The land of one tile, while it is being planted. */
export class ScatterLand {
  readonly inp: LayoutInput;
  readonly seed: number;
  readonly #source: ScatterSource;
  readonly #taken: OccupancyCells;
  readonly #kept: OccupancyCells;
  readonly #planted: readonly Footprint[];
  readonly #streets: readonly Circle[];
  readonly #layers: Record<ScatterKind, number[]> = {
    broadleaf: [],
    pine: [],
    poplar: [],
    bush: [],
    rock: [],
    reed: [],
    vine: [],
    crop: [],
    dune: [],
  };

  constructor(source: ScatterSource, around: Box) {
    this.inp = source.inp;
    this.seed = source.seed;
    this.#source = source;
    const keepouts = source.keepoutsIn(around);
    this.#kept = new OccupancyCells(keepouts);
    this.#planted = keepouts.filter(({ plant }) => plant);
    this.#streets = villageCircles(source.inp).filter(
      ({ x, z, r }) => x + r > around.minX && x - r < around.maxX && z + r > around.minZ && z - r < around.maxZ,
    );
    this.#taken = new OccupancyCells(source.takenIn(around));
  }

  put(kind: ScatterKind, x: number, y: number, z: number, yaw: number, scale: number, pick: number): void {
    this.#layers[kind].push(x, y, z, yaw, scale, pick);
  }

  /** Whether a place lies beside a village's street: people have carried away the boulders there. */
  isStreet(x: number, z: number, roadM: number): boolean {
    return roadM < streetDeepM && this.#streets.some((street) => Math.hypot(street.x - x, street.z - z) < street.r);
  }

  /** Grows what people planted themselves. */
  plantGardens({ minX, maxX, minZ, maxZ }: Box): void {
    for (const { x, z, plant } of this.#planted) {
      if (!plant || x < minX || x >= maxX || z < minZ || z >= maxZ) continue;
      const draw = (n: number) => hash3(Math.round(4 * x), Math.round(4 * z), this.seed + n);
      this.put(plant.kind, x, this.inp.grid.heightAt(x, z) - 0.1, z, 2 * Math.PI * draw(541), plant.scale, draw(542));
    }
  }

  layers(): Record<ScatterKind, Float32Array> {
    return Object.fromEntries(
      Object.entries(this.#layers).map(([kind, values]) => [kind, Float32Array.from(values)]),
    ) as Record<ScatterKind, Float32Array>;
  }

  isTaken(x: number, z: number): boolean {
    return this.#taken.has(x, z);
  }

  isKeptOut(x: number, z: number): boolean {
    return this.#kept.has(x, z);
  }

  rulesAt(x: number, z: number, ix: number, iz: number): ScatterRules {
    return this.#source.rulesAt(x, z, ix, iz);
  }

  forestAt(rules: ScatterRules, x: number, z: number): number {
    return woodsAt(rules, x, z, this.seed);
  }

  /** Whether `y` lies in still water or close above it, or in a river. */
  isWet(x: number, y: number, z: number): boolean {
    const water = this.inp.field.waterAt(x, z);
    return (water !== undefined && y < water + 0.9) || this.isInRiver(x, y, z);
  }

  /** How densely trees stand along a river or lake; 0 away from its bank. */
  bankAt({ x, y, z, water, rules }: Spot): number {
    if (rules.grass < 0.1 || !isBankWooded(x, z, this.seed)) return 0;
    const { field } = this.inp;
    const isShore = water !== undefined && water !== field.opt.coast?.level && y < water + 2.2;
    return isShore || field.riverClear(x, z) < 11 ? 0.7 : 0;
  }

  /**
   * How densely thickets grow where land breaks off towards a river, 0 to 1. They show from afar that there is a river.
   */
  rimAt({ x, y, z, rules }: Spot): number {
    const { field } = this.inp;
    const bankM = field.riverClear(x, z);
    if (bankM < rimM[0] || bankM > rimM[1] || rules.grass < 0.1) return 0;
    const lower = field.baseHeight(x, z) - y;
    return lower > 0.3 && lower < 3.5 ? 0.65 + 0.6 * valueNoise(x / 22, z / 22, this.seed + 513) : 0;
  }

  isInRiver(x: number, y: number, z: number): boolean {
    const { field } = this.inp;
    const river = field.riverAt(x, z);
    // Beyond its banks the land may lie lower than the water and stay dry.
    return river !== undefined && river.d < field.riverWidth(river.river) / 2 + 6 && y < river.alt + 0.1;
  }
}

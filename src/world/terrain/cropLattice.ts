import type { Box, CropFields, CropPlot } from "../records";
import { plotHash } from "../space/cells";

/**
 * Metres from a road up to which vines are planted one by one. The ground looks different between them, so it knows its
 * distance from roads up to there.
 */
export const vinesToM = 130;

/** A place seen from its plot. */
export interface PlotPlace {
  /** Distance to the plot's nearest edge, and the way there in the world. */
  edge: number;
  ex: number;
  ez: number;
  /** Column of plots, and the plot's number within it. */
  i: number;
  j: number;
  /** The plot's own random number, 0 to 1. */
  pick: number;
}

/**
 * The fields of a theme: columns of plots, each column shifted along its length. The ground's shader draws the same
 * plots.
 */
export class CropLattice {
  readonly ca: number;
  readonly sa: number;
  readonly W: number;
  readonly L: number;
  /** Seed for the plots, from 0 to 96 so that shaders can use it without losing digits. */
  readonly so: number;
  readonly margin: number;
  /** Plots whose `pick` lies below this carry vines. It counts only the vines at the head of the list of crops. */
  readonly vineCut: number;
  /** What `at` found last. */
  readonly out: PlotPlace = { edge: NaN, ex: NaN, ez: NaN, i: 0, j: 0, pick: NaN };
  readonly #upTo: readonly number[];

  constructor(
    readonly fields: CropFields,
    seed: number,
  ) {
    const angle = (fields.angle * Math.PI) / 180;
    this.ca = Math.cos(angle);
    this.sa = Math.sin(angle);
    this.W = fields.width;
    this.L = fields.length;
    this.so = plotSeed(seed);
    this.margin = fields.margin;
    const total = fields.crops.reduce((sum, { weight }) => sum + weight, 0);
    let sum = 0;
    this.#upTo = fields.crops.map(({ weight }) => (sum += weight) / total);
    const others = fields.crops.findIndex(({ kind }) => kind !== "vines");
    const vines = others < 0 ? fields.crops.length : others;
    this.vineCut = vines > 0 ? this.#upTo[vines - 1] : 0;
  }

  /** Always the same record, overwritten by the next call. */
  at(x: number, z: number): PlotPlace {
    const { ca, sa, W, L, so, out } = this;
    const u = x * ca + z * sa;
    const i = Math.floor(u / W);
    const v = -x * sa + z * ca + plotHash(i, so + 7) * L;
    const j = Math.floor(v / L);
    const lu = u - i * W;
    const lv = v - j * L;

    let edge = lu;
    let toU = -lu;
    let toV = 0;
    if (W - lu < edge) edge = toU = W - lu;
    if (lv < edge) {
      edge = lv;
      toU = 0;
      toV = -lv;
    }
    if (L - lv < edge) {
      edge = toV = L - lv;
      toU = 0;
    }
    out.edge = edge;
    out.ex = toU * ca - toV * sa;
    out.ez = toU * sa + toV * ca;
    out.i = i;
    out.j = j;
    out.pick = plotHash(i + so, j);
    return out;
  }

  /** Index of the crop that a plot's `pick` stands for. */
  cropOf(pick: number): number {
    const crop = this.#upTo.findIndex((upTo) => upTo > pick);
    return crop < 0 ? this.#upTo.length - 1 : crop;
  }
}

const lattices = new WeakMap<CropFields, CropLattice>();

export function cropPlotAt(fields: CropFields, seed: number, x: number, z: number): CropPlot {
  let lattice = lattices.get(fields);
  if (lattice?.so !== plotSeed(seed)) lattices.set(fields, (lattice = new CropLattice(fields, seed)));
  const { edge, ex, ez, i, j, pick } = lattice.at(x, z);
  return { crop: lattice.cropOf(pick), edge, toEdgeX: ex, toEdgeZ: ez, alongV: plotHash(j + 3, i) >= 0.5 };
}

/** Sides of a plot in steep vineyards, in metres. Their land has been shared out among many. */
export const terracePlotM = [41, 58] as const;
/** Added to the seed of the fields, so that steep vineyards have draws of their own. */
export const terraceSeed = 5;
/**
 * Amplitude in metres, and metres per radian, of the waves in which the borders of steep vineyards go around what was
 * in the way.
 */
export const [terraceBendM, terraceBendEachM] = [2.6, 27];

/** The low corners of a steep vineyard's plots within a box. The ground's shader draws the same plots. */
export function* terraceCorners(
  { angle }: CropFields,
  seed: number,
  { minX, maxX, minZ, maxZ }: Box,
): Generator<{ x: number; z: number; i: number; j: number }> {
  const radians = (angle * Math.PI) / 180;
  const [ca, sa] = [Math.cos(radians), Math.sin(radians)];
  const [wide, long] = terracePlotM;
  const corners = [minX, maxX].flatMap((x) => [minZ, maxZ].map((z) => [x * ca + z * sa, z * ca - x * sa]));
  const [us, vs] = [0, 1].map((axis) => corners.map((corner) => corner[axis]));
  for (let i = Math.floor(Math.min(...us) / wide); i * wide <= Math.max(...us); i++) {
    const shiftM = plotHash(i, plotSeed(seed) + terraceSeed + 7) * long;
    for (let j = Math.floor((Math.min(...vs) + shiftM) / long); j * long - shiftM <= Math.max(...vs); j++) {
      const [u, v] = [i * wide, j * long - shiftM];
      const [atX, atZ] = [u * ca - v * sa, u * sa + v * ca];
      const [x, z] = [atX - terraceBend(atZ), atZ - terraceBend(atX)];
      if (x >= minX && x < maxX && z >= minZ && z < maxZ) yield { x, z, i, j };
    }
  }
}

const terraceBend = (atM: number) => terraceBendM * Math.sin(atM / terraceBendEachM);

export function plotSeed(seed: number): number {
  return ((seed % 97) + 97) % 97;
}

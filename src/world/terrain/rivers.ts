import { lerp } from "../../core/easing";
import type { Box, RiverHit, RiverShape } from "../records";
import { resampleSpline } from "../routes/curves";
import { smoothMin } from "../routes/shaping";
import { type GroundLine, lineBox, LineGrid } from "./lineGrid";

const spacingM = 12;
/** Distance from its banks up to which a river is found, in metres. */
const reachM = 120;
/** Metres that a river may cut into rising ground beyond its own depth. */
const gorgeM = 6;

/** The rivers of a world with the level of their water. */
export class Rivers {
  readonly lines: readonly GroundLine[];
  readonly boxes: readonly Box[];
  readonly #grid = new LineGrid(60);
  readonly #baseHeight: (x: number, z: number) => number;
  #alts: (Float64Array | undefined)[] = [];

  constructor(
    readonly shapes: readonly RiverShape[],
    baseHeight: (x: number, z: number) => number,
  ) {
    this.#baseHeight = baseHeight;
    this.lines = shapes.map(({ points }) => {
      const line = resampleSpline(points, spacingM, spacingM);
      return {
        xs: Float64Array.from(line.filter((_, k) => k % 2 === 0)),
        zs: Float64Array.from(line.filter((_, k) => k % 2 === 1)),
      };
    });
    this.lines.forEach((line, river) => this.#grid.add(line, shapes[river].width / 2 + reachM));
    this.boxes = this.lines.map(lineBox);
  }

  /** Forgets the water levels: they follow the ground, which changes when roads are added. */
  forgetLevels(): void {
    this.#alts = [];
  }

  alts(river: number): Float64Array {
    const { xs, zs } = this.lines[river];
    return (this.#alts[river] ??= waterLevels(
      Float64Array.from(xs, (x, k) => this.#baseHeight(x, zs[k])),
      this.shapes[river].depth,
    ));
  }

  at(x: number, z: number): RiverHit | undefined {
    if (!this.#grid.nearest(x, z)) return undefined;
    const { d, line } = this.#grid.found;
    return { d, alt: this.#levelThere(), river: line };
  }

  clear(x: number, z: number): number {
    return this.#grid.clearance(x, z, this.shapes);
  }

  /** The ground with the river's bed in it. */
  carved(h: number, x: number, z: number): number {
    if (!this.#grid.nearest(x, z)) return h;
    const { width, bank } = this.shapes[this.#grid.found.line];
    const beside = this.#grid.found.d - width / 2;
    const bed = this.#levelThere() - 1.6 + Math.max(0, beside) * bank + 0.5 * Math.max(0, beside - 70) ** 2;
    return smoothMin(h, bed, 4);
  }

  #levelThere(): number {
    const { line, segment, t } = this.#grid.found;
    const alts = this.alts(line);
    return lerp(alts[segment], alts[segment + 1], t);
  }
}

/**
 * Levels of the water along a river. Where the ground rises, the water stays level, and only climbs if it would lie too
 * deep otherwise.
 */
function waterLevels(ground: Float64Array, depth: number): Float64Array {
  const alts = new Float64Array(ground.length);
  const last = ground.length - 1;
  const isForward = ground[0] >= ground[last];
  let level = Infinity;
  for (let n = 0; n <= last; n++) {
    const k = isForward ? n : last - n;
    const bed = ground[k] - depth;
    alts[k] = level = Math.min(bed, Math.max(bed - gorgeM, level));
  }
  for (let pass = 0; pass < 3; pass++) {
    for (let k = 1; k < last; k++) alts[k] = (alts[k - 1] + 2 * alts[k] + alts[k + 1]) / 4;
  }
  return alts;
}

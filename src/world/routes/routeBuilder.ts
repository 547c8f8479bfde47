import type {
  CityRow,
  CitySiteKind,
  CitySiteSpec,
  CoastSpec,
  LakeSpec,
  LandmarkKind,
  LandmarkSpec,
  Place,
  PondSpec,
  RiverSpec,
  RouteSpec,
  ScatterRules,
  Side,
  TurtleStep,
  VillageSpec,
  WindparkSpec,
} from "../records";
import { altitudeMarks, withRollingHills, type RollingStretch } from "./altitudes";
import { closeLoop } from "./loopClosing";
import { seededRandom } from "../space/random";

export interface WanderOptions {
  /** Degrees by which the road swings at most. */
  dev?: number;
  rMin?: number;
  rMax?: number;
  sMin?: number;
  sMax?: number;
  /** Height of rolling hills, their spacing and steepest grade in percent. */
  roll?: number;
  rollLen?: number;
  rollGrade?: number;
  rollUp?: boolean;
}

/**
 * `gap`: metres from the road to the shore. `ahead`: metres by which the lake lies further along the road, where it
 * needs no dam. The stretch without hills stays where the recipe has arrived.
 */
export type LakeOptions = { gap?: number; ahead?: number } & Pick<LakeSpec, "depth" | "drop" | "boats">;
type RiverOptions = Pick<RiverSpec, "width" | "depth" | "bank">;

/** A place of a recipe: `ahead` metres after the start of a step. */
interface Mark {
  step: number;
  ahead: number;
}

/**
 * Composes a loop from straights, arcs and winding stretches, and places what stands beside it where the recipe has
 * just arrived. All chance comes from the seed, in the order of the calls: a changed length shifts everything that is
 * drawn after it.
 */
export class RouteBuilder {
  readonly steps: TurtleStep[] = [];
  readonly #random: () => number;
  readonly #alts = new Map<number, number>();
  readonly #placed: (Mark & { feature: { at: number } })[] = [];
  readonly #zones: (Mark & { scatter?: Partial<ScatterRules> })[] = [];
  readonly #rows: (Mark & { rows: CityRow[] })[] = [];
  readonly #rolls: RollingStretch[] = [];
  readonly #calm: number[] = [];
  readonly #sites: CitySiteSpec[] = [];
  readonly #villages: VillageSpec[] = [];
  readonly #lakes: LakeSpec[] = [];
  readonly #rivers: RiverSpec[] = [];
  readonly #ponds: PondSpec[] = [];
  readonly #windparks: WindparkSpec[] = [];
  readonly #landmarks: LandmarkSpec[] = [];
  #coast: { from: number; to?: number; sea: Omit<CoastSpec, "from" | "to"> } | undefined;

  constructor(readonly seed: number) {
    this.#random = seededRandom(seed);
  }

  /** A straight of `len` metres. */
  s(len: number, grade?: number): this {
    this.steps.push({ len, grade });
    return this;
  }

  /** An arc by `turn` degrees, positive to the right. */
  c(turn: number, radius: number, grade?: number): this {
    this.steps.push({ len: (radius * Math.abs(turn) * Math.PI) / 180, turn, grade });
    return this;
  }

  tunnel(len: number, grade?: number): this {
    this.steps.push({ len, grade, tunnel: true });
    return this;
  }

  /** A straight whose length `build` changes so that the loop closes. Every route has two. */
  fit(len: number): this {
    this.steps.push({ len, fit: true });
    return this;
  }

  alt(altitude: number): this {
    this.#alts.set(this.steps.length, altitude);
    return this;
  }

  /** Swings to both sides and ends in the direction in which it began, after about `len` metres. */
  wander(len: number, options: WanderOptions = {}): this {
    const {
      dev = 25,
      rMin = 140,
      rMax = 480,
      sMin = 180,
      sMax = 650,
      roll = 0,
      rollLen = 450,
      rollGrade = 6,
      rollUp = false,
    } = options;
    const first = this.steps.length;
    const turnTo = (heading: number) => this.c(heading - offset, rMin + this.#random() * (rMax - rMin));
    let remaining = len;
    let offset = 0;
    let sign = this.#random() < 0.5 ? 1 : -1;
    while (remaining > 0) {
      const straight = Math.min(remaining, sMin + this.#random() * (sMax - sMin));
      this.s(straight);
      remaining -= straight;
      if (remaining <= 120) break;
      const target = sign * dev * (0.35 + 0.65 * this.#random());
      sign = -sign;
      turnTo(target);
      remaining -= this.steps[this.steps.length - 1].len;
      offset = target;
    }
    if (offset !== 0) turnTo(0);
    if (roll !== 0)
      this.#rolls.push({
        from: first,
        to: this.steps.length,
        height: roll,
        spacing: rollLen,
        grade: rollGrade,
        up: rollUp,
      });
    return this;
  }

  /** Zigzags across the direction in which it began. */
  hairpins(count: number, straight: number, grade: number, arcGrade: number, direction: Side, radius = 29): this {
    let turned = 70 * direction;
    this.c(turned, 120, arcGrade);
    for (let k = 0; k < count; k++) {
      this.s(straight, grade);
      if (k === count - 1) break;
      const turn = (k % 2 === 0 ? -140 : 140) * direction;
      this.c(turn, radius, arcGrade);
      turned += turn;
    }
    return this.c(-turned, 120, arcGrade);
  }

  /** A series of bends, which ends in the direction in which it began. */
  bends(count: number, angle: number, radius: number, straight: number, direction: Side = 1): this {
    let turned = 0;
    for (let k = 0; k < count; k++) {
      const turn = k === count - 1 ? -turned : (k % 2 === 0 ? direction : -direction) * angle;
      this.s(straight).c(turn, radius);
      turned += turn;
    }
    return this;
  }

  /** Swings through a village and back. */
  through(side: Side, houses: number, church: boolean, angle: number, radius = 55): this {
    return this.s(60)
      .c(side * angle, radius)
      .s(90)
      .village(side, houses, church)
      .s(90)
      .c(-side * angle, radius)
      .s(60);
  }

  /** A level stretch along a lake. */
  lakeFlat(side: Side, radius: number, altitude: number, options: LakeOptions = {}): this {
    const half = radius + 250;
    return this.alt(altitude)
      .wander(half, { dev: 6 })
      .alt(altitude)
      .lake(side, radius, options)
      .wander(half, { dev: 6 })
      .alt(altitude);
  }

  village(side: Side, houses: number, church = false): this {
    return this.#place(this.#villages, { at: 0, side, houses, church });
  }

  lake(side: Side, radius: number, { gap = 70, ahead = 0, ...water }: LakeOptions = {}): this {
    this.#calm.push(this.steps.length);
    return this.#place(this.#lakes, { at: 0, side, r: radius, offset: radius + gap, ...water }, ahead);
  }

  river({ width, depth, bank, ...cross }: RiverOptions & { angle?: number; length?: number; meander?: number }): this {
    const crossing = { at: 0, ...cross };
    this.#calm.push(this.steps.length);
    this.#rivers.push({ cross: crossing, width, depth, bank });
    return this.#mark(crossing);
  }

  /** A river along points of its own, which meets the road `ahead` metres further on. */
  riverPts(points: readonly Place[], { ahead = 0, ...river }: RiverOptions & { ahead?: number }): this {
    const crossing = { at: 0 };
    this.#rivers.push({ points, cross: crossing, ...river });
    return this.#mark(crossing, ahead);
  }

  /** A pond `offset` metres beside the road, positive to the right. */
  pond(offset: number, radius: number, depth = 3, ahead = 0): this {
    return this.#place(this.#ponds, { at: 0, offset, r: radius, depth }, ahead);
  }

  windpark(count: number, side?: Side): this {
    return this.#place(this.#windparks, { at: 0, count, side });
  }

  landmark(kind: LandmarkKind, side: Side, offset: number, ahead = 0): this {
    return this.#place(this.#landmarks, { at: 0, kind, side, offset }, ahead);
  }

  /** A sight of the city, `ahead` metres further on. The city keeps the view of it open from `vor` metres before it. */
  site(kind: CitySiteKind, side: Side, offset: number, { ahead = 0, rot = 0, r = 20, vor = 0 } = {}): this {
    return this.#place(this.#sites, { at: 0, kind, side, offset, rot, r, ...(vor !== 0 && { vor }) }, ahead - vor);
  }

  /** Rows of houses from `ahead` metres further on, until the next call's. */
  rows(ahead: number, ...rows: CityRow[]): this {
    this.#rows.push({ step: this.steps.length, ahead, rows });
    return this;
  }

  coast(side: Side, level: number, depth = 14): this {
    this.#coast = { from: this.steps.length, sea: { side, level, depth } };
    return this;
  }

  coastEnd(): this {
    if (this.#coast) this.#coast.to = this.steps.length;
    return this;
  }

  /** Other plants from here on, until the next call. Without rules the theme's own grow again. */
  zone(scatter?: Partial<ScatterRules>): this {
    this.#zones.push({ step: this.steps.length, ahead: 0, scatter });
    return this;
  }

  /**
   * Closes the loop and works out where everything is. `bend` lets the whole loop swing gently, by about that many
   * degrees.
   */
  build(start: Place, heading: number, bend = 0): RouteSpec {
    const { steps, seed } = this;
    closeLoop(seed, steps, start, heading, bend);
    const starts = stepStarts(steps);
    const total = starts[steps.length];
    const share = ({ step, ahead }: Mark) => (starts[step] + ahead) / total;
    const marks = withRollingHills(altitudeMarks(steps, starts, this.#alts), starts, this.#rolls, this.#calm, seed);

    for (const { feature, ...mark } of this.#placed) feature.at = ((share(mark) % 1) + 1) % 1;
    const stretches = <M extends Mark>(list: M[]) =>
      list.map((mark, i) => ({ mark, from: share(mark), to: i + 1 < list.length ? share(list[i + 1]) : 1 }));
    const rows = stretches(this.#rows).flatMap(({ mark, from, to }) => mark.rows.map((row) => ({ ...row, from, to })));
    const coast = this.#coast;
    return {
      path: { type: "turtle", start, heading, steps },
      elevation: marks.filter(({ at }) => at < total - 0.5).map(({ at, alt }) => [at / total, alt]),
      zones: stretches(this.#zones).flatMap(({ mark: { scatter }, from, to }) =>
        scatter ? [{ from, to, scatter }] : [],
      ),
      villages: this.#villages,
      lakes: this.#lakes,
      rivers: this.#rivers,
      ponds: this.#ponds,
      windparks: this.#windparks,
      landmarks: this.#landmarks,
      ...((this.#sites.length > 0 || rows.length > 0) && { city: { sites: this.#sites, rows } }),
      ...(coast && {
        coast: {
          ...coast.sea,
          from: starts[coast.from] / total,
          to: coast.to === undefined ? 1 : starts[coast.to] / total,
        },
      }),
    };
  }

  #place<T extends { at: number }>(list: T[], feature: T, ahead = 0): this {
    list.push(feature);
    return this.#mark(feature, ahead);
  }

  #mark(feature: { at: number }, ahead = 0): this {
    this.#placed.push({ step: this.steps.length, ahead, feature });
    return this;
  }
}

/** Distance at which each step starts, and as the last entry, the length of all steps. */
export function stepStarts(steps: readonly TurtleStep[]): number[] {
  const starts = [0];
  for (const { len } of steps) starts.push(starts[starts.length - 1] + len);
  return starts;
}

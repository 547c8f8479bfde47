import { clamp } from "../../core/numbers";
import type { Crossing, ForkHint, ForkOption, Junction, JunctionGuide as Guide, Lap, RoutePath } from "../records";
import { crossingM } from "./junctionMarks";
import { lapCode } from "./lapCode";
import { composeLap, exitMain, type LapWorld, mainEq } from "./laps";

/** Metres from the road's middle, towards a junction's side, from which a rider who has picked no way takes it. */
export const lateralPickM = 2.8;
const hintM = 600;
const guideM = 180;
const guideOffsetM = 3;

type Pick = -1 | 0 | 1;

/** Which way a rider takes at the crossings of one ride. */
export class JunctionGuide implements Guide {
  lap: Lap;
  pickDir: Pick = 0;
  pickSet = false;
  /** Lap distance of the crossing that the pick belongs to. */
  pickAt = -1;
  readonly optCache = new Map<string, readonly ForkOption[]>();
  #crossings: readonly Crossing[] = [];
  #crossingsOf: Lap | undefined;

  constructor(readonly w: LapWorld) {
    this.lap = composeLap(w, []);
  }

  get route(): RoutePath {
    return this.lap.route;
  }

  get off(): boolean {
    return this.lap.ids.length > 0;
  }

  get code(): number {
    return lapCode(this.lap);
  }

  mainEq(d: number): number | null {
    return mainEq(this.lap, d);
  }

  exitMain(d: number): number | null {
    return exitMain(this.w, this.lap, d);
  }

  crossing(d: number): Crossing | null {
    if (this.#crossingsOf !== this.lap) {
      this.#crossings = crossingsOn(this.w, this.lap);
      this.#crossingsOf = this.lap;
    }
    // No closure: this is called several times per frame, and would make a new one each time.
    for (const crossing of this.#crossings) if (crossing.at >= d) return crossing;
    return null;
  }

  hint(d: number, lateral: number): ForkHint | null {
    const ahead = this.#near(d, hintM);
    if (!ahead) return null;
    this.syncPick(ahead.at);
    const steered = this.pickSet ? undefined : ahead.js.find(({ side }) => lateral * side >= lateralPickM);
    return {
      inM: ahead.at - d,
      pick: steered?.side ?? this.pickDir,
      set: this.pickSet,
      options: this.optionsAt(ahead.at, ahead.js),
    };
  }

  optionsAt(at: number, junctions: readonly Junction[]): readonly ForkOption[] {
    const { w, lap, optCache } = this;
    const key = `${lap.ids.join(",")}|${at.toFixed(1)}`;
    const known = optCache.get(key);
    if (known) return known;
    const lapM = lap.route.length;
    // Riders compare ways that begin and end at the same places: what a side road leaves out is ridden on the main one.
    const from = Math.min(...junctions.map(({ atM }) => atM));
    const to = Math.max(...junctions.map(({ joinM }) => joinM));
    const main: ForkOption = {
      dir: 0,
      junction: -1,
      kind: "main",
      lapM,
      deltaM: 0,
      wayM: to - from,
      climbM: climbAlong(w.route, from, to),
    };
    const options = [
      main,
      ...junctions
        .toSorted((a, b) => a.side - b.side)
        .map(({ id, side, kind, atM, joinM, linkM, climbM }): ForkOption => {
          const { length } = composeLap(w, [...lap.ids, id]).route;
          return {
            dir: side,
            junction: id,
            kind,
            lapM: length,
            deltaM: length - lapM,
            wayM: atM - from + linkM + to - joinM,
            climbM: climbAlong(w.route, from, atM) + climbM + climbAlong(w.route, joinM, to),
          };
        }),
    ];
    optCache.set(key, options);
    return options;
  }

  /** Forgets a pick that was made for another crossing. */
  syncPick(at: number): void {
    if (this.#isPicked(at)) return;
    this.pickAt = at;
    this.pickDir = 0;
    this.pickSet = false;
  }

  choose(step: number, d: number): boolean {
    const ahead = this.#near(d, hintM);
    if (!ahead) return false;
    this.syncPick(ahead.at);
    const isOpen = (dir: number): dir is Pick => dir === 0 || ahead.js.some(({ side }) => side === dir);
    const next = step === 0 ? 0 : clamp(this.pickDir + step, -1, 1);
    if (isOpen(next)) this.pickDir = next;
    else if (isOpen(Math.sign(step))) this.pickDir = Math.sign(step) as Pick;
    this.pickSet = true;
    return true;
  }

  picked(d: number): Junction | null {
    const ahead = this.#near(d, hintM);
    if (!ahead || !this.pickSet || !this.#isPicked(ahead.at)) return null;
    return ahead.js.find(({ side }) => side === this.pickDir) ?? null;
  }

  planned(d: number): Lap {
    const junction = this.picked(d);
    return junction ? composeLap(this.w, [...this.lap.ids, junction.id]) : this.lap;
  }

  guide(d: number): number | null {
    const junction = this.#near(d, guideM) && this.picked(d);
    return junction ? junction.side * guideOffsetM : null;
  }

  update(prevD: number, d: number, lateral: number): Junction | null {
    const ahead = d > prevD ? this.crossing(prevD) : null;
    return ahead && ahead.at <= d ? this.#take(ahead, prevD, d, lateral) : null;
  }

  #take(ahead: Crossing, prevD: number, d: number, lateral: number): Junction | null {
    const firstM = Math.min(...ahead.js.map(({ atM }) => atM));
    const taken = ahead.js.find(({ atM, side }) => {
      const fork = ahead.at + atM - firstM;
      if (fork <= prevD || fork > d) return false;
      this.syncPick(ahead.at);
      return this.pickSet ? this.pickDir === side : lateral * side >= lateralPickM;
    });
    if (!taken) return null;
    this.lap = composeLap(this.w, [...this.lap.ids, taken.id]);
    this.pickSet = false;
    this.pickDir = 0;
    return taken;
  }

  newLap(): void {
    this.lap = composeLap(this.w, []);
    this.pickAt = -1;
    this.pickSet = false;
    this.pickDir = 0;
  }

  #near(d: number, withinM: number): Crossing | null {
    const ahead = this.crossing(d);
    return ahead && ahead.at - d <= withinM ? ahead : null;
  }

  #isPicked(at: number): boolean {
    return at >= this.pickAt - 1 && at - this.pickAt <= crossingM;
  }
}

/** Finds the crossings ahead on a lap: one for each exit that still lies on it, with the exits close behind. */
function crossingsOn({ route, junctions }: LapWorld, { ids, pieces }: Lap): Crossing[] {
  if (!route.loop) return [];
  const last = pieces[pieces.length - 1];
  const exits = junctions
    .filter(({ id, atM }) => !ids.includes(id) && atM >= last.a)
    .map((junction) => ({ junction, at: last.at + junction.atM - last.a }))
    .sort((a, b) => a.at - b.at);
  return exits.map(({ at }, first) => {
    const near = exits
      .slice(first)
      .filter((exit) => exit.at - at <= crossingM)
      .map(({ junction }) => junction);
    return { at, js: near.filter(({ side }, k) => near.findIndex((other) => other.side === side) === k) };
  });
}

/** Returns the metres that a stretch climbs, looked at every 10 m. */
export function climbAlong(route: RoutePath, from: number, to: number): number {
  let climbM = 0;
  for (let at = from + 10; at <= to; at += 10) climbM += Math.max(0, route.altAt(at) - route.altAt(at - 10));
  return climbM;
}

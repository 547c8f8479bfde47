import type { CourseMark, FxFrameState, RiderSnapshot, RoutePath } from "../../world/records";
import { SpotTracker } from "../../world/routes/markTracker";
import { LapTimer, type LapResult } from "../course/lapTimer";
import { DraftTrigger } from "../riders/drafting";
import type { EggSpot } from "./eggSpots";
import { GhostLead } from "./ghostLead";
import type { Happening } from "./happenings";
import { aheadS, MarkWatch } from "./markWatch";

/**
 * A surprise that is found within this many seconds of the last one is only a small hint, unless it was the last that
 * the course has.
 */
const eggPauseS = 30;

export interface WatchedCourse {
  route: Pick<RoutePath, "length" | "loop">;
  marks: readonly CourseMark[];
  eggs: readonly EggSpot[];
  /** Fastest lap of all earlier rides on the course, null if there is none. */
  bestLapS: number | null;
  /** False in groups that pull the rider along: laps are then compared only with others of the same ride. */
  isFair?: boolean;
}

/** Reads the frames of one ride, and tells what has happened since the last one. */
export class RideWatch {
  readonly #eggs: SpotTracker;
  readonly #laps: LapTimer;
  readonly #marks: MarkWatch;
  readonly #lead = new GhostLead();
  readonly #draft = new DraftTrigger();
  #phase: FxFrameState["phase"] = "loading";
  #countdown = 0;
  #gear: number | null = null;
  #rings = 0;
  #charges = 0;
  #boosts = false;
  #lap = 1;
  #eggS = -Infinity;
  #hasDrafted = false;
  #sideRoad: RoutePath | undefined;
  #seesLine = false;
  #isOver = false;

  constructor(
    private readonly course: WatchedCourse,
    private readonly tell: (happened: Happening) => void,
  ) {
    const { route, marks, eggs, bestLapS, isFair = true } = course;
    this.#eggs = new SpotTracker(
      eggs.map(({ seenM }) => seenM),
      route.length,
      route.loop,
    );
    this.#laps = new LapTimer(isFair ? bestLapS : null);
    this.#marks = new MarkWatch(marks, route, tell);
  }

  frame(state: FxFrameState): void {
    const { phase, riders, selfId, draft, dt } = state;
    const self = riders.get(selfId);
    const isRiding = phase === "ride";
    this.#watchStart(state);
    this.#watchHands(state);
    if (isRiding && self) this.#watchRoad(state, self);
    if (this.#draft.update(draft, dt, isRiding)) {
      this.tell({ type: "draft", isFirst: !this.#hasDrafted });
      this.#hasDrafted = true;
    }
    if (phase === "finish") this.#end(state);
    this.#phase = phase;
  }

  #watchStart({ phase, countdown }: FxFrameState): void {
    const isNew = countdown !== this.#countdown;
    this.#countdown = countdown;
    if (phase === "countdown" && isNew && (countdown === 1 || countdown === 2 || countdown === 3))
      this.tell({ type: "count", n: countdown });
    if (phase === "ride" && this.#phase === "countdown") this.tell({ type: "go" });
  }

  /** Tells of gear shifts, collected rings and charges, and boosts. */
  #watchHands({ phase, gear, rings, charges, boostActive }: FxFrameState): void {
    if (this.#gear !== null && gear !== this.#gear && (phase === "ride" || phase === "countdown"))
      this.tell({ type: "shift", up: gear > this.#gear });
    if (rings > this.#rings) this.tell({ type: "ring" });
    if (charges > this.#charges) this.tell({ type: "charge" });
    if (boostActive && !this.#boosts) this.tell({ type: "boost" });
    this.#gear = gear;
    this.#rings = rings;
    this.#charges = charges;
    this.#boosts = boostActive;
  }

  #watchRoad(state: FxFrameState, { path, distM, speedMs }: RiderSnapshot): void {
    const { lap, laps, mainM, rideT, ghostS } = state;
    if (laps > 1) this.#closeLap(this.#laps.update(lap, rideT, path !== undefined));
    this.#marks.update(state, speedMs);
    if (!this.#seesLine && mainM !== null && mainM + aheadS * speedMs >= laps * this.course.route.length) {
      this.#seesLine = true;
      this.tell({ type: "lineAhead" });
    }
    this.#findEggs(mainM, rideT);
    if (lap > this.#lap && lap === laps) this.tell({ type: "lastLap" });
    this.#lap = lap;
    if (this.#lead.update(ghostS, rideT)) this.tell({ type: "lead", byS: -ghostS! });
    if (path && path !== this.#sideRoad) this.tell({ type: "fork", road: path, distM });
    this.#sideRoad = path;
  }

  #findEggs(mainM: number | null, rideS: number): void {
    const { eggs } = this.course;
    const found = this.#eggs.update(mainM);
    for (let i = 0; i < found.length; i++) {
      this.tell({
        type: "egg",
        egg: eggs[found[i]],
        n: this.#eggs.found - found.length + i + 1,
        of: eggs.length,
        isSoonAfter: rideS - this.#eggS < eggPauseS,
      });
      this.#eggS = rideS;
    }
  }

  #end({ finish, laps, rideT }: FxFrameState): void {
    if (!finish || this.#isOver) return;
    this.#isOver = true;
    const { newBest: best, early, points, timeS, levelUp } = finish;
    this.tell({ type: "end", best, early });
    if (points > 0) this.tell({ type: "points", n: points });
    if (early) return;
    this.tell({ type: "finish", best, timeS, levelUp });
    if (laps > 1) this.#closeLap(this.#laps.finish(rideT));
  }

  #closeLap(lap: LapResult | null): void {
    if (lap)
      this.tell({
        type: "lap",
        lap: this.course.isFair === false ? { ...lap, record: lap.record && "ride", short: true } : lap,
      });
  }
}

import type { CourseMark, FxFrameState, RoutePath } from "../../world/records";
import { MarkTracker, maxMarkJumpM } from "../../world/routes/markTracker";
import type { Happening } from "./happenings";

/** Seconds before the rider reaches an arch at which it is set off, so that they see what flies from it. */
export const aheadS = 2;

/** Times the rider over the marks of the course, and lets their arches greet them. */
export class MarkWatch {
  readonly #passed: MarkTracker;
  readonly #ahead: MarkTracker;
  readonly #bestS = new Map<CourseMark, number>();
  #aheadM = NaN;
  #mainM: number | null = null;

  constructor(
    marks: readonly CourseMark[],
    { length, loop }: Pick<RoutePath, "length" | "loop">,
    private readonly tell: (happened: Happening) => void,
  ) {
    this.#passed = new MarkTracker(marks, length, loop);
    this.#ahead = new MarkTracker(marks, length, loop);
  }

  update({ mainM, exitM, rideT }: Pick<FxFrameState, "mainM" | "exitM" | "rideT">, speedMs: number): void {
    this.#greet(mainM, speedMs, rideT);
    // Whoever turns off has ridden as far as the exit, where a mark may end.
    const atM = mainM ?? (this.#mainM === null ? null : exitM);
    this.#mainM = mainM;
    for (const event of this.#passed.update(atM, rideT)) {
      if (event.type === "start") this.tell({ type: "markStart", mark: event.mark });
      else this.#arrive(event.mark, event.timeS);
    }
  }

  #greet(mainM: number | null, speedMs: number, timeS: number): void {
    const soonM = mainM === null ? NaN : mainM + aheadS * speedMs;
    // This point doesn't go back when the rider brakes.
    this.#aheadM = this.#aheadM - soonM < maxMarkJumpM ? Math.max(this.#aheadM, soonM) : soonM;
    for (const { type, mark } of this.#ahead.update(Number.isNaN(this.#aheadM) ? null : this.#aheadM, timeS)) {
      this.tell({ type: type === "start" ? "startAhead" : "endAhead", mark });
    }
  }

  #arrive(mark: CourseMark, timeS: number): void {
    const bestS = this.#bestS.get(mark);
    this.#bestS.set(mark, Math.min(timeS, bestS ?? Infinity));
    this.tell({ type: "markEnd", mark, timeS, gainS: bestS === undefined ? null : timeS - bestS });
  }
}

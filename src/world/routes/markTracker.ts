import type { CourseMark } from "../records";

/** Metres that a rider may move between two frames: whoever moves further has been put elsewhere. */
export const maxMarkJumpM = 60;

export type MarkEvent = { type: "start"; mark: CourseMark } | { type: "end"; mark: CourseMark; timeS: number };

/**
 * Whether somebody who rides from `fromM` to `toM` passes a point of the lap, in any lap. A point right at `fromM` was
 * passed before.
 */
export function passedPoint(fromM: number, toM: number, pointM: number, lapM: number, loop: boolean): boolean {
  if (!(toM > fromM)) return false;
  if (!loop) return fromM < pointM && pointM <= toM;
  return (Math.floor((fromM - pointM) / lapM) + 1) * lapM + pointM <= toM;
}

/** Follows one rider along the main route. Their distance is null while they are elsewhere. */
class Passage {
  // Fields instead of a pair that is handed out: every rider comes through here in every frame.
  #fromM = NaN;
  #toM = NaN;

  constructor(
    private readonly lapM: number,
    private readonly loop: boolean,
  ) {}

  /** Takes the rider's next distance. Returns false after a jump or a step back: then nothing was passed. */
  advance(distanceM: number | null): boolean {
    this.#fromM = this.#toM;
    this.#toM = distanceM ?? NaN;
    return this.#toM >= this.#fromM && this.#toM - this.#fromM <= maxMarkJumpM;
  }

  /** Whether a point of the lap lay on the way between the last two calls of `advance`. */
  passed(pointM: number): boolean {
    return passedPoint(this.#fromM, this.#toM, pointM, this.lapM, this.loop);
  }
}

const none: readonly never[] = [];

/** Times a rider on a route's timed stretches. */
export class MarkTracker {
  readonly #passage: Passage;
  /** Stretches that the rider is on, with their start time, the one begun first in front. */
  readonly #open = new Map<CourseMark, number>();

  constructor(
    private readonly marks: readonly CourseMark[],
    lapM: number,
    loop: boolean,
  ) {
    this.#passage = new Passage(lapM, loop);
  }

  update(mainM: number | null, timeS: number): readonly MarkEvent[] {
    if (!this.#passage.advance(mainM)) {
      this.#open.clear();
      return none;
    }
    let events: MarkEvent[] | undefined;
    for (const mark of this.marks) {
      const startedS = this.#open.get(mark);
      if (startedS !== undefined && this.#passage.passed(mark.endM)) {
        this.#open.delete(mark);
        (events ??= []).push({ type: "end", mark, timeS: timeS - startedS });
      }
      if (this.#passage.passed(mark.startM)) {
        this.#open.delete(mark);
        this.#open.set(mark, timeS);
        (events ??= []).push({ type: "start", mark });
      }
    }
    return events ?? none;
  }

  active(): CourseMark | null {
    for (const mark of this.#open.keys()) return mark;
    return null;
  }
}

/** Notices what a rider finds beside the road, each once. */
export class SpotTracker {
  readonly #passage: Passage;
  readonly #found = new Set<number>();

  constructor(
    private readonly spotsM: readonly number[],
    lapM: number,
    loop: boolean,
  ) {
    this.#passage = new Passage(lapM, loop);
  }

  get found(): number {
    return this.#found.size;
  }

  update(distanceM: number | null): readonly number[] {
    if (!this.#passage.advance(distanceM)) return none;
    let now: number[] | undefined;
    for (let i = 0; i < this.spotsM.length; i++) {
      if (this.#found.has(i) || !this.#passage.passed(this.spotsM[i])) continue;
      this.#found.add(i);
      (now ??= []).push(i);
    }
    return now ?? none;
  }
}

import type { CourseMark } from "../records";

/** Whoever moves further between two frames has been put elsewhere. */
export const maxMarkJumpM = 60;

export type MarkEvent = { type: "start"; mark: CourseMark } | { type: "end"; mark: CourseMark; timeS: number };

/** Whether a point of the lap lies behind `fromM` and not beyond `toM`, in any lap. */
export function passedPoint(fromM: number, toM: number, pointM: number, lapM: number, loop: boolean): boolean {
  if (!(toM > fromM)) return false;
  if (!loop) return fromM < pointM && pointM <= toM;
  return (Math.floor((fromM - pointM) / lapM) + 1) * lapM + pointM <= toM;
}

/** Follows one rider along the main route; null while they are elsewhere. */
class Passage {
  // Fields, not a pair that is handed out: every rider comes through here in every frame.
  #fromM = NaN;
  #toM = NaN;

  constructor(
    private readonly lapM: number,
    private readonly loop: boolean,
  ) {}

  /** False after a jump or a step back: then nothing was passed. */
  advance(distanceM: number | null): boolean {
    this.#fromM = this.#toM;
    this.#toM = distanceM ?? NaN;
    return this.#toM >= this.#fromM && this.#toM - this.#fromM <= maxMarkJumpM;
  }

  /** Whether that point of the lap lay on the way since the call before. */
  passed(pointM: number): boolean {
    return passedPoint(this.#fromM, this.#toM, pointM, this.lapM, this.loop);
  }
}

const none: readonly never[] = [];

/** Times a rider's way through the marks. */
export class MarkTracker {
  readonly #passage: Passage;
  /** Open marks with their start time, the one opened first in front. */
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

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
  #lastM: number | null = null;

  /** The stretch since the last call; none after a jump or a step back. */
  advance(distanceM: number | null): [fromM: number, toM: number] | null {
    const fromM = this.#lastM;
    this.#lastM = distanceM;
    if (distanceM === null || fromM === null || distanceM < fromM || distanceM - fromM > maxMarkJumpM) return null;
    return [fromM, distanceM];
  }
}

const none: readonly never[] = [];

/** Times a rider's way through the marks. */
export class MarkTracker {
  readonly #passage = new Passage();
  /** Open marks with their start time, the one opened first in front. */
  readonly #open = new Map<CourseMark, number>();

  constructor(private readonly marks: readonly CourseMark[], private readonly lapM: number, private readonly loop: boolean) {}

  update(mainM: number | null, timeS: number): readonly MarkEvent[] {
    const stretch = this.#passage.advance(mainM);
    if (!stretch) {
      this.#open.clear();
      return none;
    }
    let events: MarkEvent[] | undefined;
    for (const mark of this.marks) {
      const startedS = this.#open.get(mark);
      if (startedS !== undefined && this.#passed(stretch, mark.endM)) {
        this.#open.delete(mark);
        (events ??= []).push({ type: "end", mark, timeS: timeS - startedS });
      }
      if (this.#passed(stretch, mark.startM)) {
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

  #passed([fromM, toM]: [number, number], pointM: number): boolean {
    return passedPoint(fromM, toM, pointM, this.lapM, this.loop);
  }
}

/** Notices what a rider finds beside the road, each once. */
export class SpotTracker {
  readonly #passage = new Passage();
  readonly #found = new Set<number>();

  constructor(private readonly spotsM: readonly number[], private readonly lapM: number, private readonly loop: boolean) {}

  get found(): number { return this.#found.size; }

  update(distanceM: number | null): readonly number[] {
    const stretch = this.#passage.advance(distanceM);
    if (!stretch) return none;
    let now: number[] | undefined;
    this.spotsM.forEach((spotM, i) => {
      if (this.#found.has(i) || !passedPoint(stretch[0], stretch[1], spotM, this.lapM, this.loop)) return;
      this.#found.add(i);
      (now ??= []).push(i);
    });
    return now ?? none;
  }
}

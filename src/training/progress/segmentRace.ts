import type { MarkKind } from "../../core/rideEvents";
import type { CourseMark } from "../../world/records";
import { MarkTracker } from "../../world/routes/markTracker";
import { courseMarkKeys } from "./courseMarks";

export interface SegmentRider {
  id: string;
  name: string;
  /** Distance along the main route over all laps; null while the rider is elsewhere or out of sight. */
  mainM: number | null;
}

export interface MarkResult {
  key: string;
  kind: MarkKind;
  riderId: string;
  name: string;
  timeS: number;
}
export interface RunningMark {
  key: string;
  kind: MarkKind;
  timeS: number;
  mark: CourseMark;
}
/** A rider's best time over one mark in this ride. */
export interface Standing {
  id: string;
  name: string;
  timeS: number;
}

interface RiderState {
  tracker: MarkTracker;
  lastM: number | null;
  open: { mark: CourseMark; startS: number } | null;
}

/** Steps back of less than this are only jitter. */
const jitterM = 5;
const none: readonly MarkResult[] = [];

/** Times all riders over the marks of a course, which are its sprints and climbs. */
export class SegmentRace {
  readonly #marks: readonly { key: string; mark: CourseMark }[];
  readonly #keys: ReadonlyMap<CourseMark, string>;
  readonly #standings: ReadonlyMap<string, Map<string, Standing>>;
  readonly #riders = new Map<string, RiderState>();
  #holders: ReadonlyMap<MarkKind, Standing> = new Map();
  #jerseys: ReadonlyMap<string, readonly MarkKind[]> = new Map();

  constructor(
    courseId: string,
    marks: readonly CourseMark[],
    private readonly lapM: number,
    private readonly loop: boolean,
  ) {
    this.#marks = courseMarkKeys(courseId, marks);
    this.#keys = new Map(this.#marks.map(({ key, mark }) => [mark, key]));
    this.#standings = new Map(this.#marks.map(({ key }) => [key, new Map()]));
  }

  get marks(): readonly { key: string; mark: CourseMark }[] {
    return this.#marks;
  }
  /** For each kind of mark, the rider with the shortest time of this ride over any one of them. */
  get holders(): ReadonlyMap<MarkKind, Standing> {
    return this.#holders;
  }
  /** Jerseys of each rider, by the rider's id. Stays the same map until something changes. */
  get jerseys(): ReadonlyMap<string, readonly MarkKind[]> {
    return this.#jerseys;
  }

  update(rideS: number, riders: readonly SegmentRider[]): readonly MarkResult[] {
    if (this.#marks.length === 0) return none;
    let results: MarkResult[] | undefined;
    for (const rider of riders) {
      const state = this.#stateOf(rider.id);
      const { lastM } = state;
      state.lastM =
        rider.mainM !== null && lastM !== null && rider.mainM < lastM && lastM - rider.mainM < jitterM
          ? lastM
          : rider.mainM;
      for (const event of state.tracker.update(state.lastM, rideS)) {
        if (event.type === "start") {
          state.open = { mark: event.mark, startS: rideS };
          continue;
        }
        if (state.open?.mark === event.mark) state.open = null;
        (results ??= []).push(this.#arrive(rider, event.mark, event.timeS));
      }
      // After a jump along the road, the tracker has given up its open marks.
      if (state.open && !state.tracker.active()) state.open = null;
    }
    return results ?? none;
  }

  /** Moves times and jerseys to a rider's new id, which they get when they come back after losing the connection. */
  rename(formerId: string, id: string): void {
    this.#riders.delete(formerId);
    for (const rows of this.#standings.values()) {
      const former = rows.get(formerId);
      if (former && former.timeS <= (rows.get(id)?.timeS ?? Infinity)) rows.set(id, { ...former, id });
      rows.delete(formerId);
    }
    this.#dress();
  }

  running(riderId: string, rideS: number): RunningMark | null {
    const open = this.#riders.get(riderId)?.open;
    if (!open) return null;
    const { mark, startS } = open;
    return { key: this.#keys.get(mark)!, kind: mark.kind, timeS: Math.max(0, rideS - startS), mark };
  }

  /** Best times of all riders over a mark, fastest first. */
  standings(key: string): Standing[] {
    return [...(this.#standings.get(key)?.values() ?? [])].toSorted((a, b) => a.timeS - b.timeS);
  }

  /** Returns a rider's place over a mark. Equal times share a place. */
  place(key: string, riderId: string): { place: number; of: number; timeS: number } | null {
    const rows = this.#standings.get(key);
    const own = rows?.get(riderId);
    if (!rows || !own) return null;
    return {
      place: 1 + [...rows.values()].filter(({ timeS }) => timeS < own.timeS).length,
      of: rows.size,
      timeS: own.timeS,
    };
  }

  #stateOf(riderId: string): RiderState {
    let state = this.#riders.get(riderId);
    if (!state) {
      state = {
        tracker: new MarkTracker(
          this.#marks.map(({ mark }) => mark),
          this.lapM,
          this.loop,
        ),
        lastM: null,
        open: null,
      };
      this.#riders.set(riderId, state);
    }
    return state;
  }

  #arrive({ id, name }: SegmentRider, mark: CourseMark, timeS: number): MarkResult {
    const key = this.#keys.get(mark)!;
    const rows = this.#standings.get(key)!;
    if (timeS < (rows.get(id)?.timeS ?? Infinity)) {
      rows.set(id, { id, name, timeS });
      this.#dress();
    }
    return { key, kind: mark.kind, riderId: id, name, timeS };
  }

  #dress(): void {
    const holders = new Map<MarkKind, Standing>();
    for (const {
      key,
      mark: { kind },
    } of this.#marks) {
      const [fastest] = this.standings(key);
      if (fastest && fastest.timeS < (holders.get(kind)?.timeS ?? Infinity)) holders.set(kind, fastest);
    }
    const jerseys = new Map<string, MarkKind[]>();
    for (const [kind, { id }] of holders) jerseys.set(id, [...(jerseys.get(id) ?? []), kind]);
    this.#holders = holders;
    this.#jerseys = jerseys;
  }
}

import type { RideMoment } from "../../core/feedback/rideMoment";
import type { MarkKind } from "../../core/rideEvents";
import { translate, translateFormat } from "../../i18n/translate";
import type { CourseMark } from "../../world/records";
import type { RideMeta } from "../records";
import { formatMarkTime, markGap, markKindName } from "./courseMarks";
import { cleanDoneFlags } from "./parseProgress";
import { pointValues } from "./points";
import { isImprovement, type DoneFlags, type MarksRidden, type SegmentResult } from "./progressRecord";
import { progressStore, type AwardResult, type ProgressStore } from "./progressStore";
import { SegmentRace, type SegmentRider } from "./segmentRace";

export interface LiveSegment {
  kind: MarkKind;
  timeS: number;
  bestS: number | null;
  lengthM: number;
}
export interface SegmentHolder {
  kind: MarkKind;
  id: string;
  name: string;
  timeS: number;
  me: boolean;
}
export interface WorldAward extends AwardResult {
  segs: readonly SegmentResult[];
  holders: readonly SegmentHolder[];
}

interface FinishedRide {
  ride: Pick<RideMeta, "id" | "startedAt" | "title" | "durationS">;
  distM: number;
  ascentM: number;
  done: { [Flag in keyof DoneFlags]: DoneFlags[Flag] | boolean };
}

const ownId = "self";

/**
 * One rider's view of the race over a course's marks. At the finish, the whole ride goes into their progress. Best
 * times go there at once, but not if others helped (`isFair` is false).
 */
export class SegmentSession {
  readonly #race: SegmentRace;
  readonly #bests = new Map<string, number>();
  readonly #results: SegmentResult[] = [];
  /** Latest result, until the moment about its mark has told of it. */
  #fresh: SegmentResult | null = null;

  constructor(
    private readonly courseId: string,
    marks: readonly CourseMark[],
    lapM: number,
    loop: boolean,
    private readonly store: ProgressStore = progressStore,
    private readonly isFair = true,
  ) {
    this.#race = new SegmentRace(courseId, marks, lapM, loop);
    for (const { key } of this.#race.marks) {
      const best = store.segmentBest(key);
      if (best) this.#bests.set(key, best.timeS);
    }
  }

  /** Jerseys that riders hold right now, by rider. */
  get jerseys(): ReadonlyMap<string, readonly MarkKind[]> {
    return this.#race.jerseys;
  }

  /** Times everybody over the marks. The program's own rider has the id "self". */
  update(rideS: number, riders: readonly SegmentRider[]): void {
    for (const { key, kind, riderId, timeS } of this.#race.update(rideS, riders)) {
      if (riderId !== ownId) continue;
      const prevS = this.#bests.get(key) ?? null;
      const isFastest = prevS === null || timeS < prevS;
      // Times with help aren't stored as a best. As long as none is stored, the next time is compared with the fastest
      // of this ride.
      const isBest = this.isFair
        ? this.store.recordSegment(key, this.courseId, kind, timeS).best
        : isFastest && !this.store.segmentBest(key);
      if (isBest) this.#bests.set(key, timeS);
      const { place, of } = this.#race.place(key, ownId) ?? { place: 1, of: 1 };
      this.#fresh = { key, kind, timeS, prevS, best: this.isFair && isFastest, place, of };
      this.#results.push(this.#fresh);
    }
  }

  rename(formerId: string, id: string): void {
    this.#race.rename(formerId, id);
  }

  /** Adds the time that was just ridden to the moment about its mark. */
  enrich(moment: RideMoment): RideMoment {
    const result = this.#fresh;
    if (!result || moment.kind !== result.kind) return moment;
    this.#fresh = null;
    const { kind, timeS, prevS, place, of } = result;
    const isImproved = isImprovement(result);
    const sub = [
      isImproved && markKindName(kind),
      formatMarkTime(timeS),
      prevS === null
        ? translate("Erste Zeit")
        : isImproved
          ? markGap(timeS, prevS)
          : translateFormat("{d} zur Bestzeit", { d: markGap(timeS, prevS) }),
      of > 1 && translateFormat("Platz {n} von {m}", { n: place, m: of }),
    ]
      .filter(Boolean)
      .join("\u00a0· ");
    return {
      ...moment,
      sub,
      mark: kind,
      pts: pointValues.segment + (isImproved ? pointValues.segmentBest : 0),
      ...(isImproved ? { kind: "segBest", title: translate("Neue Bestzeit!") } : { title: markKindName(kind) }),
    };
  }

  live(rideS: number): LiveSegment | null {
    const running = this.#race.running(ownId, rideS);
    if (!running) return null;
    const { key, kind, timeS, mark } = running;
    return { kind, timeS, bestS: this.#bests.get(key) ?? null, lengthM: mark.endM - mark.startM };
  }

  holders(): SegmentHolder[] {
    return [...this.#race.holders].map(([kind, holder]) => ({ ...holder, kind, me: holder.id === ownId }));
  }

  /** Own results with the places as they are now: others may have finished a mark later, and faster. */
  results(): SegmentResult[] {
    return this.#results.map((result) => {
      const now = this.#race.place(result.key, ownId);
      return now?.timeS === result.timeS ? { ...result, place: now.place, of: now.of } : result;
    });
  }

  /** What the ride has achieved so far. */
  ridden(): Required<MarksRidden> {
    // A jersey counts only if somebody else rode for it.
    const hadRivals = (kind: MarkKind) =>
      this.#race.marks.some(({ key, mark }) => mark.kind === kind && this.#race.standings(key).length > 1);
    return {
      courseId: this.courseId,
      marks: this.#race.marks.length,
      segs: this.results(),
      jerseys: this.holders()
        .filter(({ kind, me }) => me && hadRivals(kind))
        .map(({ kind }) => kind),
    };
  }

  /** Awards the ride. Null for one that is too short. */
  finish({ ride, distM, ascentM, done }: FinishedRide): WorldAward | null {
    const ridden = this.ridden();
    const award = this.store.award({
      id: ride.id,
      at: ride.startedAt,
      kind: "world",
      title: ride.title,
      durationS: ride.durationS,
      distM,
      ascentM,
      done: cleanDoneFlags(done),
      ...ridden,
    });
    return award && { ...award, segs: ridden.segs, holders: this.holders() };
  }
}

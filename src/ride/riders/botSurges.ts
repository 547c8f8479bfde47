import type { CourseMark } from "../../world/records";
import type { BotProfile } from "./botRoster";

export type SurgeKind = "sprint" | "attack";

/** `lapM` is 0 where there are no laps. */
interface Course {
  marks: readonly CourseMark[];
  lapM: number;
  totalM: number;
}

/** Decides when a computer rider gives everything: before a sprint line, at the finish, and now and then on a climb. */
export class BotSurges {
  kind: SurgeKind | null = null;
  /** Power as a multiple of its threshold. */
  factor = 1;
  #news: SurgeKind | null = null;
  #untilS = 0;
  #nextAttackS: number;
  /** Sprint lines that were decided on, numbered over all laps. */
  readonly #used = new Set<number>();
  #finishUsed = false;

  constructor(
    private readonly profile: BotProfile,
    private readonly course: Course,
    private readonly random: () => number,
  ) {
    this.#nextAttackS = 20 + 20 * random();
  }

  /** A surge that began since the last call. */
  take(): SurgeKind | null {
    const news = this.#news;
    this.#news = null;
    return news;
  }

  /** `reserve` is 0 to 1. */
  update(timeS: number, distM: number, gradePct: number, reserve: number): void {
    if (this.kind) {
      if (timeS >= this.#untilS || reserve < 0.06) this.kind = null;
      else return;
    }
    if (this.#trySprint(timeS, distM, reserve)) return;
    if (this.course.totalM - distM < 250 && !this.#finishUsed) {
      this.#finishUsed = true;
      if (reserve > 0.25 && this.random() < 0.4 + 0.6 * this.profile.sprint) this.#start("sprint", timeS);
      return;
    }
    if (timeS >= this.#nextAttackS) this.#tryAttack(timeS, distM, gradePct, reserve);
  }

  /** Returns whether a sprint line was decided on. */
  #trySprint(timeS: number, distM: number, reserve: number): boolean {
    const { marks, lapM } = this.course;
    const lap = this.#lapOf(distM);
    const inLapM = distM - lap * lapM;
    for (let i = 0; i < marks.length; i++) {
      const { kind, endM } = marks[i];
      const line = lap * marks.length + i;
      if (kind !== "sprint" || inLapM <= endM - 250 || inLapM >= endM || this.#used.has(line)) continue;
      this.#used.add(line);
      if (reserve > 0.4 && this.random() < 0.25 + 0.75 * this.profile.sprint) this.#start("sprint", timeS);
      return true;
    }
    return false;
  }

  #tryAttack(timeS: number, distM: number, gradePct: number, reserve: number): void {
    const { marks, lapM } = this.course;
    const inLapM = distM - this.#lapOf(distM) * lapM;
    this.#nextAttackS = timeS + 30 + 20 * this.random();
    const isOnClimb = marks.some(({ kind, startM, endM }) => kind === "kom" && inLapM > startM && inLapM < endM - 150);
    if (
      (gradePct < 4 && !isOnClimb) ||
      reserve <= 0.7 ||
      this.random() >= this.profile.attack * (isOnClimb ? 0.35 : 0.12)
    )
      return;
    this.#start("attack", timeS);
    this.#nextAttackS = timeS + 150 + 120 * this.random();
  }

  #lapOf(distM: number): number {
    const { lapM } = this.course;
    return lapM > 0 ? Math.floor(distM / lapM) : 0;
  }

  #start(kind: SurgeKind, timeS: number): void {
    const { sprint, attack } = this.profile;
    this.kind = this.#news = kind;
    this.factor = kind === "sprint" ? 1.8 + 0.6 * sprint : 1.3 + 0.25 * attack;
    this.#untilS = timeS + (kind === "sprint" ? 12 + 6 * this.random() : 10 + 15 * this.random());
  }
}

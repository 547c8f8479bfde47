import type { CourseMark } from "../../world/records";
import type { BotProfile } from "./botRoster";

export type SurgeKind = "sprint" | "attack";

export interface SurgeMoment { timeS: number; gradePct: number; distM: number; totalM: number; lapM: number; reserve: number }

const lapNumber = (distM: number, lapM: number) => lapM > 0 ? Math.floor(distM / lapM) : 0;

/** Decides when a computer rider gives everything: before a sprint line, at the finish, and now and then on a climb. */
export class BotSurges {
  kind: SurgeKind | null = null;
  /** Power as a multiple of its threshold. */
  factor = 1;
  #news: SurgeKind | null = null;
  #untilS = 0;
  #nextAttackS: number;
  /** The lines of all laps that were decided on, by number: a text for each would be made anew in every frame. */
  readonly #used = new Set<number>();
  #finishUsed = false;

  constructor(private readonly profile: BotProfile, private readonly marks: readonly CourseMark[], private readonly random: () => number) {
    this.#nextAttackS = 20 + 20 * random();
  }

  /** A surge that began since the last call. */
  take(): SurgeKind | null {
    const news = this.#news;
    this.#news = null;
    return news;
  }

  update(moment: SurgeMoment): void {
    const { timeS, distM, totalM, reserve } = moment;
    if (this.kind) {
      if (timeS >= this.#untilS || reserve < 0.06) this.kind = null;
      else return;
    }
    if (this.#trySprint(moment)) return;
    if (totalM - distM < 250 && !this.#finishUsed) {
      this.#finishUsed = true;
      if (reserve > 0.25 && this.random() < 0.4 + 0.6 * this.profile.sprint) this.#start("sprint", timeS);
      return;
    }
    if (timeS >= this.#nextAttackS) this.#tryAttack(moment);
  }

  /** Returns whether a sprint line was decided on. */
  #trySprint({ timeS, reserve, distM, lapM }: SurgeMoment): boolean {
    const lap = lapNumber(distM, lapM);
    const inLapM = distM - lap * lapM;
    for (let i = 0; i < this.marks.length; i++) {
      const { kind, endM } = this.marks[i];
      if (kind !== "sprint" || inLapM <= endM - 250 || inLapM >= endM) continue;
      const line = lap * this.marks.length + i;
      if (this.#used.has(line)) continue;
      this.#used.add(line);
      if (reserve > 0.4 && this.random() < 0.25 + 0.75 * this.profile.sprint) this.#start("sprint", timeS);
      return true;
    }
    return false;
  }

  #tryAttack({ timeS, gradePct, reserve, distM, lapM }: SurgeMoment): void {
    const inLapM = distM - lapNumber(distM, lapM) * lapM;
    this.#nextAttackS = timeS + 30 + 20 * this.random();
    const isOnClimb = this.marks.some(({ kind, startM, endM }) => kind === "kom" && inLapM > startM && inLapM < endM - 150);
    if ((gradePct < 4 && !isOnClimb) || reserve <= 0.7 || this.random() >= this.profile.attack * (isOnClimb ? 0.35 : 0.12)) return;
    this.#start("attack", timeS);
    this.#nextAttackS = timeS + 150 + 120 * this.random();
  }

  #start(kind: SurgeKind, timeS: number): void {
    const { sprint, attack } = this.profile;
    this.kind = this.#news = kind;
    this.factor = kind === "sprint" ? 1.8 + 0.6 * sprint : 1.3 + 0.25 * attack;
    this.#untilS = timeS + (kind === "sprint" ? 12 + 6 * this.random() : 10 + 15 * this.random());
  }
}

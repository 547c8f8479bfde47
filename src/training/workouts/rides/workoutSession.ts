import type { FxLevel } from "../../../core/feedback/fxLevel";
import type { RideMoment } from "../../../core/feedback/rideMoment";
import { clamp } from "../../../core/numbers";
import type { ControllerAction } from "../../../core/records";
import { rideEvents } from "../../../core/rideEvents";
import { clampErgWatts } from "../../../core/trainer/commands";
import { formatNumber } from "../../../i18n/format";
import { translate, translateFormat } from "../../../i18n/translate";
import type { Workout } from "../../records";
import { IntervalCheck } from "../intervalCheck";
import { intervalCount, isHardStep } from "../steps";
import { WorkoutPlayer, type PlayerEvent } from "../workoutPlayer";
import { aimAtGrade, aimAtWatts, type RideReadings, type SessionHub, type TrainingSession } from "./trainingSession";

/** A place in the plan and what was ridden there, as a share of the FTP. */
export type TracePoint = readonly [posS: number, ftpShare: number];

/** Follows a workout and judges its hard sections. */
export class WorkoutSession implements TrainingSession {
  readonly player: WorkoutPlayer;
  readonly intervals: number;
  /** Seconds left in the step, during its last three. */
  countdown: number | null = null;
  /** Watts that the trainer holds; null while a sprint is ridden by shifting. */
  watts: number | null;
  /** What was ridden so far. A new list for each new point. */
  trace: readonly TracePoint[] = [];
  moment: RideMoment | null = null;
  passed = 0;
  readonly #check = new IntervalCheck();
  /**
   * Power below which the rider gives too little. After a rest it climbs from 0 to the plan, which takes 12 s or
   * longer: trainers take their time, and sprints are short.
   */
  #leastW = 0;
  #sinceTraceS = Infinity;

  /** `sprintsFree`: in sprints the rider shifts, and the trainer holds no watts. */
  constructor(
    private readonly hub: SessionHub,
    { steps }: Workout,
    private readonly sprintsFree: boolean,
    private readonly fxLevel: () => FxLevel,
  ) {
    this.player = new WorkoutPlayer(steps);
    this.intervals = intervalCount(steps);
    this.watts = clampErgWatts(this.player.targetW(hub.settings.ftpW), hub.settings.limits);
  }

  /** Number of the current step among the hard ones, from 1; null in all other steps. */
  get interval(): number | null {
    return isHardStep(this.player.seg) ? this.#numberOf(this.player.index) : null;
  }

  get isFreeSprint(): boolean {
    return this.sprintsFree && this.player.seg.kind === "sprint";
  }

  /** How fast `#leastW` climbs, in watts per second. Slower for riders who want their watts to change slowly. */
  get #climbWS(): number {
    return Math.min((this.watts ?? 0) / 12, this.hub.settings.limits.wattRateWS / 2);
  }

  act(action: ControllerAction): boolean {
    if (action === "up") this.player.adjust(0.05);
    if (action === "down") this.player.adjust(-0.05);
    return false;
  }

  /** Goes on to the next step. What is skipped never counts as ridden. Returns whether that was the last step. */
  skip(): boolean {
    this.#check.close(this.hub.settings.ftpW);
    return this.#handle(this.player.skip());
  }

  /** Gives the legs 4 s to get going after a break. */
  wait(): void {
    this.#leastW = -4 * this.#climbWS;
  }

  tick(dtS: number, { power3sW }: RideReadings): boolean {
    const { player, hub } = this;
    if (player.done) return false;
    // The first tick after a pause: the resistance is still free.
    if (hub.target.kind === "free") this.wait();
    if (this.#handle(player.advance(dtS))) return true;
    const { ftpW } = hub.settings;
    let askedW: number | null = null;
    if (this.isFreeSprint) {
      this.watts = null;
      aimAtGrade(hub, 0);
    } else {
      this.watts = aimAtWatts(hub, player.targetW(ftpW));
      const { powerW } = hub.live;
      const isResting = powerW < 5 && this.#leastW >= 0;
      this.#leastW = isResting ? 0 : Math.min(this.watts, this.#leastW + this.#climbWS * dtS);
      // While nobody pedals, the full plan is asked for. Otherwise whatever the legs give just passes, since nine
      // tenths are enough, unless it is less than `#leastW`.
      askedW = isResting ? this.watts : clamp(powerW * 1.1, this.#leastW, this.watts);
    }
    if (isHardStep(player.seg)) this.#check.feed(dtS, hub.live.powerW, askedW);
    this.#sinceTraceS += dtS;
    if (this.#sinceTraceS >= 1) {
      this.#sinceTraceS = 0;
      this.trace = [...this.trace, [player.posS, power3sW / ftpW]];
    }
    return false;
  }

  #handle(events: readonly PlayerEvent[]): boolean {
    for (const event of events) {
      if (event.kind === "countdown") {
        this.countdown = event.n;
        continue;
      }
      this.countdown = null;
      if (event.kind === "done") {
        void this.hub.vibrateAll(600);
        return true;
      }
      const wasPassed = this.#judge(event.index - 1);
      void this.hub.vibrateAll(wasPassed && this.fxLevel() !== "off" ? 500 : 300);
    }
    return false;
  }

  #judge(index: number): boolean {
    const result = this.#check.close(this.hub.settings.ftpW);
    const step = this.player.segs.at(index);
    if (!result || !step || !isHardStep(step)) return false;
    rideEvents.emit({ kind: "interval", ok: result.ok });
    if (!result.ok) return false;
    this.passed++;
    this.moment = {
      id: (this.moment?.id ?? 0) + 1,
      kind: "interval",
      title: translate("Intervall geschafft!"),
      sub: `${translateFormat("{n} von {m}", { n: this.#numberOf(index), m: this.intervals })} · ${formatNumber(result.avgW)} W`,
    };
    return true;
  }

  #numberOf(index: number): number {
    return intervalCount(this.player.segs.slice(0, index + 1));
  }
}

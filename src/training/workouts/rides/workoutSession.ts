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
  /** Null while a sprint is ridden by shifting. */
  watts: number | null;
  /** A new list for each new point. */
  trace: readonly TracePoint[] = [];
  moment: RideMoment | null = null;
  passed = 0;
  readonly #check = new IntervalCheck();
  /** Too little power only counts below this line. It climbs to the plan within 12 s, after a rest from 0: trainers take their time, and sprints are short. */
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

  /** The current step among the hard ones, counted from 1; null in the others. */
  get interval(): number | null {
    return isHardStep(this.player.seg) ? this.#numberOf(this.player.index) : null;
  }

  get isFreeSprint(): boolean {
    return this.sprintsFree && this.player.seg.kind === "sprint";
  }

  /** Slower for riders who want their watts to change slowly. */
  get #climbWS(): number {
    return Math.min((this.watts ?? 0) / 12, this.hub.settings.limits.wattRateWS / 2);
  }

  act(action: ControllerAction): boolean {
    if (action === "up") this.player.adjust(0.05);
    if (action === "down") this.player.adjust(-0.05);
    return false;
  }

  /** What is skipped never counts as ridden. Returns whether that was the last step. */
  skip(): boolean {
    this.#check.close(this.hub.settings.ftpW);
    return this.#handle(this.player.skip());
  }

  /** After a break, the legs may take 4 s to get going. */
  wait(): void {
    this.#leastW = -4 * this.#climbWS;
  }

  tick(dtS: number, { power3sW }: RideReadings): boolean {
    const { player, hub } = this;
    if (player.done) return false;
    // After a pause, the legs are still free.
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
      // A rest counts in full. Nine tenths are a pass: above the line, what the legs give is just enough.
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

import { lerp } from "../../../core/easing";
import type { FxLevel } from "../../../core/feedback/fxLevel";
import type { RideMoment } from "../../../core/feedback/rideMoment";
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

/** A trainer takes up to about so long to do what it was told, and to say so: many report the mean of some seconds. */
const followsS = 2.5;
/** After a break, the legs may take so long to get going. */
const mountsS = 4;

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
  /** Nobody can be ahead of the trainer, which takes seconds to reach its watts, and more after a stop: much of a short sprint. Who lets up is still asked for as much. */
  #askedW = 0;
  /** How long the legs have been at rest. Below 0, they may be. */
  #restedS = 0;
  #sinceTraceS = Infinity;

  /** `sprintsFree`: in sprints the rider shifts, and the trainer holds no watts. */
  constructor(private readonly hub: SessionHub, { steps }: Workout, private readonly sprintsFree: boolean, private readonly fxLevel: () => FxLevel) {
    this.player = new WorkoutPlayer(steps);
    this.intervals = intervalCount(steps);
    this.watts = clampErgWatts(this.player.targetW(hub.settings.ftpW), hub.settings.limits);
  }

  /** The current step among the hard ones, counted from 1; null in the others. */
  get interval(): number | null {
    return isHardStep(this.player.seg) ? this.#numberOf(this.player.index) : null;
  }

  get isFreeSprint(): boolean { return this.sprintsFree && this.player.seg.kind === "sprint"; }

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

  /** After a break, the trainer begins anew. */
  wait(): void {
    this.#askedW = 0;
    this.#restedS = -mountsS;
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
      // Rest counts as missing. What the trainer then takes to begin anew doesn't.
      const isResting = hub.live.powerW < 5;
      this.#restedS = isResting ? this.#restedS + dtS : 0;
      if (isResting) this.#askedW = 0;
      // It stays low for legs that hardly turn. These are asked for most of the plan a minute later.
      const heldW = Math.min(this.watts, Math.max(lerp(this.#askedW, this.watts, 0.05), hub.heldW));
      this.#askedW += (heldW - this.#askedW) * Math.min(1, dtS / followsS);
      askedW = this.#restedS > 0 ? this.watts : this.#askedW;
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

import { clamp, finiteOr } from "../../core/numbers";
import type { TrainerHub } from "../../core/trainerHub";
import { rideEvents } from "../../core/rideEvents";
import type { ForkHint, MotionState, RiderSnapshot, RoutePath } from "../../world/records";
import { cornerLimit, roadCurvature } from "../../world/routes/corners";
import { draftSaving, easeDraft } from "../riders/drafting";
import { RiderMotion, type MotionInput } from "../riders/riderMotion";
import { SelfRider } from "../riders/selfRider";
import { assistStrengths, assistTarget, type AssistInput, type AssistReason } from "../steering/assistTarget";
import { LaneWatch } from "../steering/laneWatch";
import { keepRightM, roadEdgeM, shoulderLimitM } from "../steering/roadPlace";
import { SteerControl } from "../steering/steerControl";
import { paddleSteer } from "../steering/steerInputs";
import { lateralPickM } from "../../world/routes/junctionGuide";

const forkMarginM = 0.6;
const rumbleGapS = 2;
const nobody: readonly never[] = [];

const leadsTo = ({ options }: ForkHint, side: number) => side !== 0 && options.some(({ dir }) => dir === side);

/** The one on the real bike: how they move, steer and sit in the wind. */
export class OwnRide {
  readonly rider: SelfRider;
  readonly steer = new SteerControl(keepRightM);
  /** Shown speed: the trainer's own, without its steps. */
  speedMs = 0;
  /** Share of the air drag that a wheel ahead spares. */
  draftSaving = 0;
  readonly #motion = new RiderMotion();
  readonly #lanes = new LaneWatch();
  /** Filled again in every frame, like the one below. */
  readonly #assist: AssistInput = {
    idleS: 0, distM: 0, lateralM: 0, speedMs: 0, riders: nobody, oncoming: nobody, hold: false, comfort: false, keepInside: Infinity,
  };
  readonly #moved: MotionInput = { speedMs: 0, cadenceRpm: 0, powerW: 0, gradePct: 0, curvature: 0, cornerLimitMs: 0, ftpW: 0 };
  #forkFree = true;
  #forkInM = Infinity;
  #why: AssistReason | null = null;
  #lastRumbleS = -Infinity;

  constructor(private readonly hub: TrainerHub, private readonly vibrate: (ms: number) => void) {
    this.rider = new SelfRider(hub.settings.riderName);
    this.rider.snapshot.lateralM = keepRightM;
  }

  get snapshot(): RiderSnapshot { return this.rider.snapshot; }
  get motion(): Readonly<MotionState> { return this.#motion.motion; }
  get lateralM(): number { return this.steer.lateralM; }

  start(): void {
    this.#motion.reset();
  }

  easeSpeed(stepS: number): void {
    const target = this.hub.live.speedMs;
    if (Number.isFinite(target) && stepS > 0) this.speedMs += (target - this.speedMs) * (1 - Math.exp(-stepS / 0.35));
  }

  /** Where the ride would lead an idle rider. `mainM` is null on a side road: nobody else is there. */
  assist(mainM: number | null, hint: ForkHint | null, others: readonly RiderSnapshot[], oncoming: readonly RiderSnapshot[]): void {
    if (!hint || hint.inM > this.#forkInM + 1) this.#forkFree = true;
    if (hint && this.steer.steering) this.#forkFree = false;
    this.#forkInM = hint ? hint.inM : Infinity;
    const isBesideFork = hint && !hint.set && this.#forkFree && leadsTo(hint, Math.sign(this.lateralM));
    const input = this.#assist;
    input.idleS = this.steer.idleS;
    input.distM = mainM ?? 0;
    input.lateralM = this.lateralM;
    input.speedMs = this.speedMs;
    input.riders = mainM === null ? nobody : others;
    input.oncoming = mainM === null ? nobody : oncoming;
    input.hold = hint !== null;
    input.comfort = this.hub.settings.steerAssist;
    input.keepInside = isBesideFork ? lateralPickM - forkMarginM : Infinity;
    const target = assistTarget(input);
    if (target) this.steer.assist(target.lat, assistStrengths[target.why]);
    else if (hint) this.steer.assist(null);
    if (target?.why === "oncoming" && this.#why !== "oncoming") {
      this.vibrate(150);
      rideEvents.emit({ kind: "dodge", strength: 0.5 });
    }
    if (target || !this.steer.assisting) this.#why = target?.why ?? null;
  }

  /** `timeS` counts in every phase. */
  ride(stepS: number, timeS: number): void {
    const { speedMs } = this.hub.live;
    this.steer.update(stepS, speedMs, this.#paddles());
    for (const event of this.#lanes.update(this.lateralM, this.steer.vyMs, shoulderLimitM)) rideEvents.emit(event);
    if (Math.abs(this.lateralM) <= roadEdgeM || speedMs <= 0.5 || timeS - this.#lastRumbleS < rumbleGapS) return;
    this.#lastRumbleS = timeS;
    this.vibrate(120);
  }

  shelter(stepS: number, own: RiderSnapshot, others: readonly RiderSnapshot[]): void {
    this.draftSaving = easeDraft(this.draftSaving, draftSaving(own, others), stepS);
  }

  /** After the line the legs rest and the bike rolls on. */
  rollOut(stepS: number, endM: number): void {
    const { snapshot } = this;
    snapshot.speedMs = Math.max(0, snapshot.speedMs - 3 * stepS);
    snapshot.cadenceRpm = Math.max(0, snapshot.cadenceRpm - 60 * stepS);
    snapshot.distM = Math.min(endM, snapshot.distM + snapshot.speedMs * stepS);
    this.steer.update(stepS, snapshot.speedMs);
  }

  /** Body, bike and the wish to brake for a corner. */
  animate(stepS: number, main: RoutePath, riding: boolean): void {
    const { snapshot, steer, hub } = this;
    const route = snapshot.path ?? main;
    const atM = route.wrap(snapshot.distM);
    const moved = this.#moved;
    moved.speedMs = snapshot.speedMs;
    moved.cadenceRpm = snapshot.cadenceRpm;
    moved.powerW = hub.live.powerW;
    moved.gradePct = route.gradeAt(atM);
    moved.curvature = roadCurvature(route, atM);
    moved.cornerLimitMs = cornerLimit(route, atM, snapshot.speedMs);
    moved.ftpW = hub.settings.ftpW;
    const motion = this.#motion.update(stepS, moved);
    hub.setBrake(riding ? motion.cornerBrake : 0);
    snapshot.lateralM = steer.lateralM;
    snapshot.curveLeanRad = motion.leanRad;
    snapshot.leanRad = steer.leanRad;
    snapshot.barRad = steer.barRad;
  }

  #paddles(): number {
    let sum = 0;
    for (const snapshot of this.hub.snapshots.values()) sum += paddleSteer(snapshot);
    return clamp(finiteOr(sum, 0), -1, 1);
  }
}

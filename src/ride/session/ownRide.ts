import { approach } from "../../core/easing";
import { clamp, finiteOr } from "../../core/numbers";
import type { TrainerHub } from "../../core/trainerHub";
import { rideEvents } from "../../core/rideEvents";
import type { ForkHint, MotionState, RiderSnapshot, RoutePath } from "../../world/records";
import { cornerLimit, roadCurvature } from "../../world/routes/corners";
import { RiderMotion, type MotionInput } from "../riders/riderMotion";
import { rollingOut, selfRollsOutMs2 } from "../riders/rollingOut";
import { SelfRider } from "../riders/selfRider";
import { type AssistInput, assistStrengths, assistTarget, type AssistReason } from "../steering/assistTarget";
import { LaneWatch } from "../steering/laneWatch";
import { keepRightM, roadEdgeM, shoulderLimitM } from "../steering/roadPlace";
import { SteerControl } from "../steering/steerControl";
import { paddleSteer } from "../steering/steerInputs";
import { lateralPickM } from "../../world/routes/junctionGuide";

const forkMarginM = 0.6;
const rumbleGapS = 2;
const nobody: readonly never[] = [];

const leadsTo = ({ options }: ForkHint, side: number) => side !== 0 && options.some(({ dir }) => dir === side);

/** The rider on the real bike: speed, steering and posture. */
export class OwnRide {
  readonly rider: SelfRider;
  readonly steer = new SteerControl(keepRightM);
  /** Speed in the picture: the trainer's own, but without its steps. */
  speedMs = 0;
  /**
   * Metres ridden at the trainer's speed, as long as the world moves, with what a group that keeps together adds or
   * takes. Forks and new laps don't change it.
   */
  riddenM = 0;
  readonly #motion = new RiderMotion();
  /** Records that are filled again in every frame. */
  readonly #input = {} as MotionInput;
  readonly #asked = {} as AssistInput;
  readonly #lanes = new LaneWatch();
  #forkFree = true;
  #forkInM = Infinity;
  #why: AssistReason | null = null;
  #lastRumbleS = -Infinity;

  constructor(
    private readonly hub: TrainerHub,
    private readonly vibrate: (ms: number) => void,
  ) {
    this.rider = new SelfRider(hub.settings.riderName);
    this.rider.snapshot.lateralM = keepRightM;
  }

  get snapshot(): RiderSnapshot {
    return this.rider.snapshot;
  }
  get motion(): Readonly<MotionState> {
    return this.#motion.motion;
  }
  get lateralM(): number {
    return this.steer.lateralM;
  }

  start(): void {
    this.#motion.reset();
  }

  /** Moves the speed towards the trainer's. `together` is the factor by which a group takes the rider along. */
  easeSpeed(stepS: number, together: number): void {
    const target = this.hub.live.speedMs;
    if (!Number.isFinite(target)) return;
    this.riddenM += target * together * stepS;
    this.speedMs = approach(this.speedMs, target, stepS, 0.35);
  }

  /**
   * Steers for a rider who doesn't. `mainM` is null on a side road, where nobody else is. `isClose` says that a friend
   * is at the same spot. Then it only keeps the rider safe: each of the two sees the other beside them, and steering
   * into a wheel would lead them through one another.
   */
  assist(
    mainM: number | null,
    hint: ForkHint | null,
    wheels: readonly RiderSnapshot[],
    oncoming: readonly RiderSnapshot[],
    isClose: boolean,
  ): void {
    if (!hint || hint.inM > this.#forkInM + 1) this.#forkFree = true;
    if (hint && this.steer.steering) this.#forkFree = false;
    this.#forkInM = hint ? hint.inM : Infinity;
    const isBesideFork = hint && !hint.set && this.#forkFree && leadsTo(hint, Math.sign(this.lateralM));
    const asked = this.#asked;
    asked.idleS = this.steer.idleS;
    asked.distM = mainM ?? 0;
    asked.lateralM = this.lateralM;
    asked.speedMs = this.speedMs;
    asked.riders = mainM === null ? nobody : wheels;
    asked.oncoming = mainM === null ? nobody : oncoming;
    asked.hold = hint !== null;
    asked.comfort = this.hub.settings.steerAssist && (mainM === null || !isClose);
    asked.keepInside = isBesideFork ? lateralPickM - forkMarginM : Infinity;
    const target = assistTarget(asked);
    if (target) this.steer.assist(target.lat, assistStrengths[target.why]);
    else if (hint) this.steer.assist(null);
    if (target?.why === "oncoming" && this.#why !== "oncoming") {
      this.vibrate(150);
      rideEvents.emit({ kind: "dodge", strength: 0.5 });
    }
    if (target || !this.steer.assisting) this.#why = target?.why ?? null;
  }

  /** Steers for one step, and lets the controllers vibrate on the verge. `timeS` counts in every phase. */
  ride(stepS: number, timeS: number): void {
    const { speedMs } = this.hub.live;
    this.steer.update(stepS, speedMs, this.#paddles());
    for (const event of this.#lanes.update(this.lateralM, this.steer.vyMs, shoulderLimitM)) rideEvents.emit(event);
    if (Math.abs(this.lateralM) <= roadEdgeM || speedMs <= 0.5 || timeS - this.#lastRumbleS < rumbleGapS) return;
    this.#lastRumbleS = timeS;
    this.vibrate(120);
  }

  /** Lets the bike roll on after the line while the legs rest, up to somebody who stands `freeM` ahead. */
  rollOut(stepS: number, endM: number, freeM: number): void {
    const { snapshot } = this;
    snapshot.speedMs = rollingOut(snapshot.speedMs, stepS, selfRollsOutMs2, freeM);
    snapshot.cadenceRpm = Math.max(0, snapshot.cadenceRpm - 60 * stepS);
    snapshot.powerW = this.hub.live.powerW;
    snapshot.distM = Math.min(endM, snapshot.distM + snapshot.speedMs * stepS);
    this.steer.update(stepS, snapshot.speedMs);
  }

  /** Computes how body and bike move, and how much to brake for a corner. */
  animate(stepS: number, main: RoutePath, riding: boolean): void {
    const { snapshot, steer, hub } = this;
    const route = snapshot.path ?? main;
    const atM = route.wrap(snapshot.distM);
    const input = this.#input;
    input.speedMs = snapshot.speedMs;
    input.cadenceRpm = snapshot.cadenceRpm;
    input.powerW = hub.live.powerW;
    input.gradePct = route.gradeAt(atM);
    input.curvature = roadCurvature(route, atM);
    input.cornerLimitMs = cornerLimit(route, atM, snapshot.speedMs);
    input.ftpW = hub.settings.ftpW;
    const motion = this.#motion.update(stepS, input);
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

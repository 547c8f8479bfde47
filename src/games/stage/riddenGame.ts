import { clamp, finiteOr } from "../../core/numbers";
import type { ControllerButton, RideTarget } from "../../core/records";
import type { TrainerHub } from "../../core/trainerHub";
import type { RecordedRide } from "../../training/record/recordedRide";
import { FixedStepper, longestFrameS, slowestFrameS } from "../kit/frames";
import type { GameEvent, GameInput, GameSession } from "../records";
import { PacedTarget } from "./pacedTarget";
import { plainGear } from "./plainGear";

export interface RidingParts {
  hub: TrainerHub;
  /** Creates the record of the ride, which passes its targets for the trainer to `setTarget`. */
  record: (title: string, setTarget: (target: RideTarget) => void) => RecordedRide;
  steadyMs: () => number;
}

const vibrationGapMs = 140;

/**
 * Connects a game with its rider: power, cadence and buttons go to the game; its resistance, gears and vibration go to
 * trainer and controllers.
 */
export class RiddenGame {
  readonly #held = new Set<ControllerButton>();
  readonly #input: GameInput = { powerW: 0, cadenceRpm: 0, gear: 0, held: this.#held };
  readonly #stepper = new FixedStepper(1 / 120, 120 * slowestFrameS);
  readonly #target: PacedTarget;
  readonly #ride: RecordedRide;
  #ownGear: number | null;
  #vibratedMs = -Infinity;
  #playedMs = 0;
  #frameS = 0;

  constructor(
    readonly session: GameSession,
    title: string,
    private readonly parts: RidingParts,
  ) {
    this.#target = new PacedTarget((target) => parts.hub.setTarget(target), parts.steadyMs);
    this.#ownGear = parts.hub.gear;
    parts.hub.setGear(plainGear(parts.hub));
    this.#ride = parts.record(title, (target) => this.#target.send(target));
  }

  /** Seconds that have passed since the game's last step. */
  get aheadS(): number {
    return this.#stepper.aheadS;
  }

  pause(): void {
    this.#held.clear();
    this.#stepper.reset();
    this.#ride.pause();
  }

  /** Ends the ride, releases the trainer and puts the rider's own gear back. */
  end(): void {
    this.#stepper.reset();
    this.#ride.dispose();
    if (this.#ownGear !== null) this.parts.hub.setGear(this.#ownGear);
    this.#ownGear = null;
  }

  isHeld(button: ControllerButton): boolean {
    return this.#held.has(button);
  }

  hold(button: ControllerButton, down: boolean): void {
    if (down) this.#held.add(button);
    else this.#held.delete(button);
  }

  /**
   * Passes a button to the game at once, together with the moment of the press: the last frame may be 17 ms old, which
   * is a lot to a drummer.
   */
  press(button: ControllerButton, down: boolean, atMs: number): void {
    const mostS = longestFrameS(this.#frameS);
    const sinceFrameS = clamp((atMs - this.#playedMs) / 1000, -mostS, mostS);
    this.session.button(button, down, this.aheadS + sinceFrameS);
  }

  /**
   * Advances the game by one frame. The recording starts here and not with the countdown: a slow phone may still be
   * painting the backdrop then.
   */
  play(dt: number): void {
    const { session } = this;
    this.#ride.ride();
    this.#playedMs = this.parts.steadyMs();
    this.#frameS = dt;
    this.#readLegs();
    this.#stepper.advance(dt, this.#step);
    const events = session.drainEvents();
    if (events.length > 0) this.#answer(events);
    this.#tellTrainer();
  }

  /**
   * Runs during the countdown, so that the trainer already brakes for the first hill and the game can show the rider's
   * watts.
   */
  wait(dt: number): void {
    this.#readLegs();
    this.session.wait(this.#input, dt);
    this.#tellTrainer();
  }

  #tellTrainer(): void {
    this.#target.offer(this.session.target());
  }

  #readLegs(): void {
    const { live, gear } = this.parts.hub;
    // A trainer may report NaN, and a game's state would never get rid of it.
    this.#input.powerW = Math.max(0, finiteOr(live.powerW, 0));
    this.#input.cadenceRpm = Math.max(0, finiteOr(live.cadenceRpm, 0));
    this.#input.gear = gear;
  }

  readonly #step = (stepS: number): void => {
    if (!this.session.over) this.session.step(this.#input, stepS);
  };

  #answer(events: readonly GameEvent[]): void {
    const { hub, steadyMs } = this.parts;
    let vibrateMs = 0;
    for (const event of events) {
      vibrateMs = Math.max(vibrateMs, event.vibrateMs);
      if (event.tag === "gear" && Number.isFinite(event.value)) hub.setGear(event.value!);
    }
    if (vibrateMs <= 0 || steadyMs() - this.#vibratedMs <= vibrationGapMs) return;
    this.#vibratedMs = steadyMs();
    void hub.vibrateAll(vibrateMs);
  }
}

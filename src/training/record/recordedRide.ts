import { keepAwake } from "../../core/keepAwake";
import type { RideTarget } from "../../core/records";
import { trainerHub } from "../../core/trainerHub";
import { shortestRideS, type RideKind, type RideRecord } from "../records";
import { RideKeeper } from "./rideKeeper";
import { rideRecorder, type RideRecorder } from "./rideRecorder";

export type RideState = "ready" | "riding" | "paused" | "over";

export interface RecordedRideInfo {
  kind: RideKind;
  title: string;
  routeId?: string;
}

export interface RecordedRideParts {
  recorder: RideRecorder;
  /** Sets the trainer's target at once. */
  setTarget: (target: RideTarget) => void;
}

const ownParts: RecordedRideParts = { recorder: rideRecorder, setTarget: (target) => trainerHub.setTarget(target) };

/**
 * One ride from the choice to its record, in worlds, training and games alike. Whenever nobody rides, the trainer's
 * resistance is free.
 */
export class RecordedRide {
  /** Whether the ride has been stored for certain; known once it is over. Never rejects. */
  stored: Promise<boolean> = Promise.resolve(false);
  #state: RideState = "ready";
  #hasBegun = false;
  /** Ends the request that keeps the screen on: nobody touches it while a world loads or while riding. */
  readonly #letSleep = keepAwake();
  #keeper: RideKeeper | undefined;
  readonly #parts: RecordedRideParts;
  readonly #gradeSource: () => number;

  constructor(
    private readonly info: RecordedRideInfo,
    parts: Partial<RecordedRideParts> = {},
  ) {
    this.#parts = { ...ownParts, ...parts };
    this.#gradeSource = this.#parts.recorder.gradeSource;
  }

  get state(): RideState {
    return this.#state;
  }

  /** Begins the ride, or goes on after a pause. */
  ride(): void {
    if (this.#state === "riding" || this.#state === "over") return;
    if (this.#hasBegun) this.#parts.recorder.setPaused(false);
    else this.#begin();
    this.#state = "riding";
  }

  /** Pauses the ride and frees the resistance, also while the rider waits for the start or the end of a pause. */
  pause(): void {
    if (this.#state === "over") return;
    if (this.#hasBegun) this.#parts.recorder.setPaused(true);
    this.#parts.setTarget({ kind: "free" });
    this.#state = "paused";
  }

  /** Ends the ride and stores it if it was long enough. Returns null when nothing was recorded. */
  end(): RideRecord | null {
    return this.#close(true);
  }

  /** Ends the ride and keeps nothing of it. */
  drop(): void {
    this.#close(false);
  }

  /** A ride that is left in the middle is kept like one that was ended. */
  dispose(): void {
    this.end();
    const { recorder } = this.#parts;
    recorder.gradeSource = this.#gradeSource;
    recorder.positionSource = recorder.marksSource = recorder.riddenSource = null;
  }

  #begin(): void {
    const { recorder } = this.#parts;
    const { kind, title, routeId } = this.info;
    recorder.start(kind, title, routeId);
    this.#keeper = recorder.running && new RideKeeper(recorder, recorder.running);
    this.#hasBegun = true;
  }

  #close(save: boolean): RideRecord | null {
    const { recorder, setTarget } = this.#parts;
    setTarget({ kind: "free" });
    this.#letSleep();
    const wasOver = this.#state === "over";
    this.#state = "over";
    if (wasOver || !this.#hasBegun) return null;
    const ride = recorder.stop(save);
    this.stored = recorder.lastSave;
    const isKept = save && ride !== null && ride.durationS >= shortestRideS;
    void this.#keeper?.end(isKept ? this.stored : null);
    return ride;
  }
}

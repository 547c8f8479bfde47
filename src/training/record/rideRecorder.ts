import { Emitter } from "../../core/emitter";
import { trainerHub, type TrainerHub } from "../../core/trainerHub";
import type { MarksRidden } from "../progress/progressRecord";
import { shortestRideS, type RideHead, type RideKind, type RideRecord, type RideSample } from "../records";
import { saveRide } from "./rideHistory";
import { runningRides, type RunningRides } from "./runningRides";
import { interpolateSample, roundSample, summarizeRide, type Reading } from "./samples";

interface Place {
  x: number;
  z: number;
}

/** Time and distance since the start of a ride, pauses left out. */
export interface Ridden {
  timeS: number;
  distanceM: number;
  /** Speed at this moment, not the mean. */
  speedMs: number;
}

export interface RecorderParts {
  hub: TrainerHub;
  /** Never rejects; false when the ride isn't stored. */
  save: (ride: RideRecord) => Promise<boolean>;
  /** Keeps running rides on the disk. Without it, a ride exists only in memory until it is stopped. */
  running?: RunningRides;
  /** A clock that never jumps, in ms. */
  steadyMs: () => number;
  wallMs: () => number;
}

/** Longest gap to fill, in seconds. After a longer silence, as on a sleeping machine, nobody was riding. */
const longestGapS = 300;

/** Writes down every second of a ride, whatever screen runs it. */
export class RideRecorder {
  /** Returns the grade in percent. Unless a ride on a road sets its own, it is that of the trainer's target. */
  gradeSource: () => number;
  positionSource: (() => Place | null) | null = null;
  marksSource: (() => MarksRidden) | null = null;
  /** Returns how far a ride in a world has come: its world may stand still while clock and trainer go on. */
  riddenSource: (() => Readonly<Ridden>) | null = null;
  /** Route of the current or latest ride; may change until the ride is stopped. */
  routeId: string | undefined;
  /** Whether the last stopped ride has been stored for certain. Never rejects. */
  lastSave: Promise<boolean> = Promise.resolve(false);
  readonly onSeconds = new Emitter();

  #samples: RideSample[] = [];
  #timer: ReturnType<typeof setInterval> | undefined;
  #ride = { kind: "free" as RideKind, title: "", startedAt: 0, ftpW: 0 };
  #paused = false;
  #activeMs = 0;
  #lastMs = 0;
  /** Latest reading, and how many milliseconds had been ridden by then, pauses left out. */
  #anchor: { atMs: number; reading: Reading } | undefined;
  /** The hub's distance where this ride has 0. What is rolled in pauses is added to it. */
  #startM = 0;
  #hubM = 0;

  constructor(private readonly parts: RecorderParts) {
    this.gradeSource = () => {
      const { target } = parts.hub;
      return target.kind === "ride" ? target.gradePct : target.kind === "grade" ? target.pct : 0;
    };
  }

  get running(): RunningRides | undefined {
    return this.parts.running;
  }
  get active(): boolean {
    return this.#timer !== undefined;
  }
  get elapsedS(): number {
    return this.#samples.length;
  }
  /** Seconds recorded so far. This is the list itself: it grows while somebody holds it. */
  get current(): readonly RideSample[] {
    return this.#samples;
  }

  /** What is known of the current or latest ride besides its seconds. */
  get head(): RideHead {
    const { routeId } = this;
    return { id: String(this.#ride.startedAt), ...this.#ride, ...(routeId !== undefined && { routeId }) };
  }

  /** Begins a ride. One that is still running is dropped. */
  start(kind: RideKind, title: string, routeId?: string): void {
    clearInterval(this.#timer);
    const { hub, steadyMs, wallMs } = this.parts;
    this.#ride = { kind, title, startedAt: wallMs(), ftpW: hub.settings.ftpW };
    this.routeId = routeId;
    // A new list: the old one may still be on its way into the history.
    this.#samples = [];
    this.#startM = this.#hubM = hub.live.distanceM;
    this.#paused = false;
    this.#activeMs = 0;
    this.#lastMs = steadyMs();
    this.#anchor = undefined;
    this.#timer = setInterval(() => this.tick(), 1000);
  }

  setPaused(paused: boolean): void {
    if (paused) this.#endSecond();
    if (this.active) this.#countTime();
    const hubM = this.parts.hub.live.distanceM;
    if (this.#paused && !paused) this.#startM += hubM - this.#hubM;
    if (this.#paused !== paused) this.#hubM = hubM;
    this.#paused = paused;
  }

  /** Adds the seconds that have passed since the last call. */
  tick(): void {
    const { distanceM } = this.parts.hub.live;
    if (this.#paused) this.#startM += distanceM - this.#hubM;
    this.#hubM = distanceM;
    this.#countTime();
    if (this.#paused) return;

    const count = this.#samples.length;
    // A timer that is a little early still ends its second.
    let due = Math.floor((this.#activeMs + 100) / 1000);
    const lostS = due - count - longestGapS;
    if (lostS > 0) {
      this.#activeMs -= lostS * 1000;
      due -= lostS;
    }
    if (due <= count) return;

    const reading = this.#read();
    const { atMs, reading: before } = this.#anchor ?? { atMs: 0, reading: { ...reading, distanceM: 0, altM: 0 } };
    const spanMs = this.#activeMs - atMs;
    for (let s = count; s < due; s++) {
      const fraction = spanMs > 0 ? Math.min(1, Math.max(0, ((s + 1) * 1000 - atMs) / spanMs)) : 1;
      this.#samples.push(roundSample(interpolateSample(before, reading, fraction), s));
    }
    this.#anchor = { atMs: this.#activeMs, reading };
    this.onSeconds.emit();
  }

  /** Ends the ride. Returns null when nothing was recorded. Rides of less than a minute are never stored. */
  stop(save = true): RideRecord | null {
    this.#endSecond();
    clearInterval(this.#timer);
    this.#timer = undefined;
    // The last second may have been written down a little early. It must not count beyond the time that a world shows
    // at the finish.
    if (this.riddenSource && this.#samples.length * 1000 > this.#activeMs) this.#samples.pop();
    this.lastSave = Promise.resolve(false);
    if (this.#samples.length === 0) return null;
    const ride = summarizeRide(this.head, this.#samples);
    if (save && ride.durationS >= shortestRideS) this.lastSave = this.parts.save(ride);
    return ride;
  }

  /** Records a second that is full although the timer isn't due yet: pauses shift the timer. */
  #endSecond(): void {
    if (this.active && !this.#paused && this.#samples.length > 0) this.tick();
  }

  #countTime(): void {
    const nowMs = this.parts.steadyMs();
    const passedMs = nowMs - this.#lastMs;
    if (this.riddenSource) this.#activeMs = this.riddenSource().timeS * 1000;
    else if (!this.#paused && passedMs > 0) this.#activeMs += passedMs;
    this.#lastMs = nowMs;
  }

  #read(): Reading {
    const { live, gear } = this.parts.hub;
    const { distanceM, speedMs } = this.riddenSource?.() ?? {
      distanceM: live.distanceM - this.#startM,
      speedMs: live.speedMs,
    };
    const gradePct = this.gradeSource();
    const before = this.#anchor?.reading;
    const place = this.positionSource?.();
    return {
      ...(place && Number.isFinite(place.x) && Number.isFinite(place.z) && { xM: place.x, zM: place.z }),
      powerW: live.powerW,
      cadenceRpm: live.cadenceRpm,
      heartRateBpm: live.heartRateBpm,
      speedMs,
      distanceM,
      gradePct,
      altM: (before?.altM ?? 0) + ((distanceM - (before?.distanceM ?? 0)) * gradePct) / 100,
      gear,
    };
  }
}

export const rideRecorder = new RideRecorder({
  hub: trainerHub,
  save: saveRide,
  running: runningRides,
  steadyMs: () => performance.now(),
  wallMs: () => Date.now(),
});

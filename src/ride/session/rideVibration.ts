import { VibrationThrottle } from "../../core/feedback/vibrationThrottle";

/** What the rider's hands feel of a ride. Of all that is asked for between two pictures, the longest counts. */
export class RideVibration {
  readonly #throttle = new VibrationThrottle();
  #askedMs = 0;

  constructor(
    private readonly vibrate: (ms: number) => void,
    private readonly steadyMs: () => number,
  ) {}

  ask(ms: number): void {
    this.#askedMs = Math.max(this.#askedMs, ms);
  }

  /** Called once for each picture. */
  update(): void {
    const ms = this.#throttle.take(this.#askedMs, this.steadyMs());
    // A longer vibration waits until a shorter one is over: a greeting or the rumble of the verge never swallows a
    // finish.
    if (ms === 0 && this.#askedMs > this.#throttle.lastMs) return;
    this.#askedMs = 0;
    if (ms > 0) this.vibrate(ms);
  }
}

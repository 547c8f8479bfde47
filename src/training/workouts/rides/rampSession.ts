import type { ControllerAction } from "../../../core/records";
import { clampErgWatts } from "../../../core/trainer/commands";
import { RampTest } from "../rampTest";
import { aimAtWatts, type SessionHub, type TrainingSession } from "./trainingSession";

/** Every minute harder, until the rider stops. */
export class RampSession implements TrainingSession {
  readonly test = new RampTest();
  /** Time of the trainer's last report before a break. */
  #heardAt = -Infinity;

  constructor(private readonly hub: SessionHub) {}

  get watts(): number {
    return this.wattsOf(this.test.step);
  }
  /** Watts of the next step; null when the rider's own limit allows no more. */
  get nextW(): number | null {
    const nextW = this.wattsOf(this.test.step + 1);
    return nextW > this.watts ? nextW : null;
  }

  wattsOf(step: number): number {
    return clampErgWatts(this.test.targetOf(step), this.hub.settings.limits);
  }

  act(action: ControllerAction): boolean {
    if (action !== "confirm") return false;
    this.test.end("manual");
    return true;
  }

  /** After a break, a low cadence counts only once the rider has got going again, as at the start. */
  wait(): void {
    this.test.armed = false;
    this.test.lowS = 0;
    this.#heardAt = this.hub.live.lastSampleAt;
  }

  tick(dtS: number): boolean {
    const { test, hub } = this;
    if (test.over) return false;
    // The first tick after a pause: the resistance is still free.
    if (hub.target.kind === "free") this.wait();
    const before = test.step;
    test.feed(dtS, hub.live.powerW, hub.live.lastSampleAt === this.#heardAt ? 0 : hub.live.cadenceRpm);
    if (test.over) {
      void hub.vibrateAll(600);
      return true;
    }
    if (test.step !== before) void hub.vibrateAll(200);
    aimAtWatts(hub, this.watts);
    return false;
  }
}

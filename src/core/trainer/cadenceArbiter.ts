import { estimateCadence, type Drivetrain } from "../gearing";
import type { CadenceSource, LiveValues, TrainerSample } from "../records";

/**
 * Whose cadence counts: a sensor heard lately, else a trainer that has ever reported one, else an estimate. Times are
 * on the wall clock.
 */
export class CadenceArbiter {
  #source: CadenceSource | null = null;
  #trainerSeen = false;
  #sensorAt = -Infinity;

  get source(): CadenceSource | null {
    return this.#source;
  }

  resetTrainer(): void {
    this.#trainerSeen = false;
    if (this.#source !== "sensor") this.#source = null;
  }

  sensorActive(now: number): boolean {
    return now - this.#sensorAt < 3000;
  }

  fromSensor(rpm: number, now: number): number {
    this.#sensorAt = now;
    this.#source = "sensor";
    return rpm;
  }

  /**
   * Returns the cadence to show after a trainer's sample; undefined leaves it as it is. `live` must already hold the
   * sample's power and speed.
   */
  fromTrainer(
    sample: TrainerSample,
    live: Pick<LiveValues, "powerW" | "trainerSpeedKmh">,
    drivetrain: Drivetrain,
    now: number,
  ): number | undefined {
    if (this.sensorActive(now)) return undefined;
    if ((sample.cadenceRpm ?? 0) > 0) this.#trainerSeen = true;
    if (this.#trainerSeen) {
      if (sample.cadenceRpm !== undefined) this.#source = "trainer";
      return sample.cadenceRpm;
    }
    if (sample.speedKmh === undefined && sample.powerW === undefined) return undefined;
    this.#source = "estimate";
    return estimateCadence(drivetrain, live.trainerSpeedKmh, live.powerW);
  }
}

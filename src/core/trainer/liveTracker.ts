import type { Drivetrain } from "../gearing";
import { finiteOr } from "../numbers";
import type { LiveValues, TrainerSample } from "../records";
import { integrateSpeed } from "../ridePhysics";
import type { RiderModel } from "../riderModel";
import { CadenceArbiter } from "./cadenceArbiter";

/**
 * Gathers what the devices report, forgets what has grown old, and moves the virtual rider. Times are on the wall
 * clock.
 */
export class LiveTracker {
  readonly values: LiveValues = {
    powerW: 0,
    cadenceRpm: 0,
    cadenceSource: null,
    trainerSpeedKmh: 0,
    heartRateBpm: null,
    resistanceLevel: null,
    lastSampleAt: 0,
    speedMs: 0,
    distanceM: 0,
    lastCommand: "",
    lastResult: null,
    avgAckMs: null,
  };
  readonly #cadence = new CadenceArbiter();
  #pulseAt = -Infinity;

  /**
   * Takes over a trainer's values. While a heart rate strap is in use, the trainer's heart rate doesn't count, even if
   * the strap is silent.
   */
  takeSample(sample: TrainerSample, drivetrain: Drivetrain, hasStrap: boolean, now: number): void {
    const live = this.values;
    live.powerW = sample.powerW ?? live.powerW;
    live.trainerSpeedKmh = sample.speedKmh ?? live.trainerSpeedKmh;
    live.cadenceRpm = this.#cadence.fromTrainer(sample, live, drivetrain, now) ?? live.cadenceRpm;
    live.cadenceSource = this.#cadence.source;
    live.resistanceLevel = sample.resistanceLevel ?? live.resistanceLevel;
    if (!hasStrap && (sample.heartRateBpm ?? 0) > 0) this.takePulse(sample.heartRateBpm ?? null, now);
    live.lastSampleAt = now;
  }

  takeCadence(rpm: number, now: number): void {
    this.values.cadenceRpm = this.#cadence.fromSensor(rpm, now);
    this.values.cadenceSource = this.#cadence.source;
  }

  /** Straps report 0 while they feel no heartbeat. */
  takePulse(bpm: number | null, now: number): void {
    this.values.heartRateBpm = bpm || null;
    this.#pulseAt = now;
  }

  /** For a change of trainers: which values the next one reports isn't known yet. */
  forgetTrainer(): void {
    this.values.lastSampleAt = 0;
    this.#cadence.resetTrainer();
  }

  setSpeed(speedMs: number): void {
    this.values.speedMs = Math.max(0, finiteOr(speedMs, 0));
  }

  move(model: RiderModel, gradePct: number, stepS: number, windMs: number, brakeWish: number, now: number): void {
    const live = this.values;
    if (now - live.lastSampleAt >= 3000) {
      live.powerW = 0;
      if (!this.#cadence.sensorActive(now)) live.cadenceRpm = 0;
    }
    if (now - this.#pulseAt >= 5000) live.heartRateBpm = null;
    live.speedMs = integrateSpeed(model, live.speedMs, live.powerW, gradePct, stepS, windMs, brakeWish);
    live.distanceM += live.speedMs * stepS;
  }
}

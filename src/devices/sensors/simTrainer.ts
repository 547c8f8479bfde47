import { Emitter } from "../../core/emitter";
import { roundTo } from "../../core/numbers";
import type { DeviceState, SendResult, TrainerCommand, TrainerDriver, TrainerSample } from "../../core/records";
import { defaultRiderModel } from "../../core/riderModel";
import { integrateSpeed } from "../../core/ridePhysics";
import { sleep } from "../../core/sleep";

const tickMs = 250;

/** A trainer and its rider in one, for those without hardware. */
export class SimTrainer implements TrainerDriver {
  readonly kind = "sim";
  readonly name = "Simulator";
  readonly info = { Modell: "Simulator" };
  readonly onSample = new Emitter<TrainerSample>();
  readonly onState = new Emitter<DeviceState>();
  state: DeviceState = "idle";
  /** Power and cadence of the simulated rider. The devices screen changes both. */
  riderPowerW = 150;
  cadenceRpm = 85;
  readonly #random: () => number;
  #command: TrainerCommand = { kind: "sim", gradePct: 0, cwKgM: 0, crr: 0.004 };
  #powerW = 0;
  #speedMs = 0;
  #heartRateBpm = 70;
  #timer: ReturnType<typeof setInterval> | undefined;
  #lastTickMs = 0;

  constructor(random: () => number = Math.random) {
    this.#random = random;
  }

  async connect(): Promise<void> {
    clearInterval(this.#timer);
    this.#lastTickMs = performance.now();
    this.#timer = setInterval(() => this.#tick(), tickMs);
    this.#setState("connected");
  }

  async disconnect(): Promise<void> {
    clearInterval(this.#timer);
    this.#setState("idle");
  }

  async send(command: TrainerCommand): Promise<SendResult> {
    const answerMs = 30 + 40 * this.#random();
    await sleep(answerMs);
    this.#command = command;
    return { ok: true, ackMs: Math.round(answerMs), text: "ok" };
  }

  #setState(state: DeviceState): void {
    this.state = state;
    this.onState.emit(state);
  }

  #tick(): void {
    const now = performance.now();
    // A hidden page ticks rarely.
    const stepS = Math.min(1, (now - this.#lastTickMs) / 1000);
    this.#lastTickMs = now;
    const command = this.#command;
    const isPedalling = this.cadenceRpm > 5;
    const wantedW = !isPedalling ? 0 : command.kind === "erg" ? command.watts : this.riderPowerW;
    this.#powerW += (wantedW - this.#powerW) * Math.min(1, stepS / 1.2);
    const gradePct = command.kind === "sim" ? command.gradePct : 0;
    this.#speedMs = integrateSpeed(defaultRiderModel, this.#speedMs, this.#powerW, gradePct, stepS);
    this.#heartRateBpm += (70 + 0.42 * this.#powerW - this.#heartRateBpm) * Math.min(1, stepS / 30);
    this.onSample.emit({
      t: Date.now(),
      powerW: Math.max(0, Math.round(this.#powerW + (isPedalling ? this.#noise() : 0))),
      cadenceRpm: isPedalling ? Math.round(this.cadenceRpm + this.#noise() / 2) : 0,
      speedKmh: roundTo(this.#speedMs * 3.6, 0.01),
      heartRateBpm: Math.round(this.#heartRateBpm),
      resistanceLevel: command.kind === "resistance" ? command.level : undefined,
    });
  }

  /** A random step from −2 to 2, since real readings never stand still. */
  #noise(): number {
    return (this.#random() - 0.5) * 4;
  }
}

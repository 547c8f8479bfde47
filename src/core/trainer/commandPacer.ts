import { roundTo } from "../numbers";
import type { LiveValues, SendResult, TrainerCommand, TrainerDriver } from "../records";
import { defaultSettings, type TrainerLimits } from "../settings";
import { clampErgWatts, commandLabel, freeRideCommand, sameCommand } from "./commands";
import { applyLaunchRamp, freeLegsRpm, LaunchRamp, RateLimiter } from "./ramps";

/**
 * Turns wishes into commands that no rider feels as a jolt, and sends them no more often than needed. Times are on a
 * steady clock.
 */
export class CommandPacer {
  launch = new LaunchRamp();
  readonly #live: LiveValues;
  readonly #steadyMs: () => number;
  readonly #grade = new RateLimiter(defaultSettings.limits.gradeRatePctS);
  readonly #watts = new RateLimiter(defaultSettings.limits.wattRateWS);
  readonly #ackMs: number[] = [];
  #limits = defaultSettings.limits;
  #lastSent: { command: TrainerCommand; atMs: number } | null = null;
  /** Grows whenever a command is sent or forgotten. An answer counts only if nothing newer has happened since. */
  #entry = 0;
  #waitingFor: TrainerDriver | null = null;

  constructor(live: LiveValues, steadyMs: () => number) {
    this.#live = live;
    this.#steadyMs = steadyMs;
  }

  setLimits(limits: TrainerLimits): void {
    this.#limits = limits;
    this.#grade.setRate(limits.gradeRatePctS);
    this.#watts.setRate(limits.wattRateWS);
  }

  /** Starts to hold watts, from the rider's current power on. Legs that already turn need no gentle start. */
  beginErg(): void {
    if (this.#live.cadenceRpm >= freeLegsRpm) this.launch = new LaunchRamp();
    this.#rampFromPower();
  }

  /** Asks for these watts at once, without a ramp, to test how fast the trainer follows. */
  jumpTo(watts: number): void {
    this.launch = new LaunchRamp();
    this.#watts.reset(watts);
  }

  /** Forgets the last command, so that the next one is sent at once, even if it is the same. */
  forget(): void {
    this.#note(null);
  }

  /**
   * Starts anew with a trainer that has just connected: a climb begins at 0 %, a descent at once, and watts at their
   * minimum.
   */
  restart(wish: TrainerCommand): void {
    const last = this.#lastSent?.command;
    const gradePct = wish.kind === "sim" ? Math.min(0, wish.gradePct, last?.kind === "sim" ? last.gradePct : 0) : 0;
    this.#grade.reset(gradePct);
    this.#watts.reset(this.#limits.minErgWatt);
    this.forget();
  }

  /**
   * Takes the resistance away at once, even while another command awaits its answer: the rider may be standing on the
   * pedals.
   */
  release(trainer: TrainerDriver): void {
    this.#grade.reset(0);
    this.#note(freeRideCommand);
    void trainer.send(freeRideCommand);
  }

  /**
   * One step towards the wish. Sends nothing while an answer is due, nor what the trainer was told within the last 5 s.
   */
  async pace(trainer: TrainerDriver, wish: TrainerCommand, stepS: number, isAttached: () => boolean): Promise<void> {
    if (this.#waitingFor === trainer) return;
    const command = this.#limit(applyLaunchRamp(wish, this.launch.factor, this.#limits.minErgWatt), stepS);
    const last = this.#lastSent;
    if (last && sameCommand(last.command, command) && this.#steadyMs() - last.atMs < 5000) return;
    const entry = ++this.#entry;
    this.#waitingFor = trainer;
    try {
      const result = await trainer.send(command);
      if (!isAttached()) return;
      if (entry === this.#entry) this.#note(command);
      this.#report(command, result);
    } finally {
      if (this.#waitingFor === trainer) this.#waitingFor = null;
    }
  }

  #limit(wish: TrainerCommand, stepS: number): TrainerCommand {
    if (wish.kind === "sim") return { ...wish, gradePct: roundTo(this.#grade.step(wish.gradePct, stepS), 0.01) };
    this.#grade.reset(0);
    if (wish.kind === "resistance") return wish;
    // After a simulated grade, or the low resistance of a hidden page, full watts at once would feel like a wall.
    if (this.#lastSent && this.#lastSent.command.kind !== "erg") this.#rampFromPower();
    const { lastSampleAt, powerW, cadenceRpm } = this.#live;
    const { minErgWatt } = this.#limits;
    // Watts that rise before the legs turn would brake a rolling wheel to a stand.
    const areAwaitingLegs = this.#watts.current === minErgWatt && lastSampleAt > 0 && powerW < 5 && cadenceRpm < 5;
    const watts = this.#watts.step(areAwaitingLegs ? minErgWatt : wish.watts, stepS);
    return { ...wish, watts: Math.round(clampErgWatts(watts, this.#limits)) };
  }

  #rampFromPower(): void {
    this.#watts.reset(Math.max(this.#live.powerW, this.#limits.minErgWatt));
  }

  #note(command: TrainerCommand | null): void {
    this.#entry++;
    this.#lastSent = command && { command, atMs: this.#steadyMs() };
  }

  #report(command: TrainerCommand, result: SendResult): void {
    this.#live.lastCommand = commandLabel(command);
    this.#live.lastResult = result;
    if (!result.ok) return;
    this.#ackMs.push(result.ackMs);
    if (this.#ackMs.length > 20) this.#ackMs.shift();
    this.#live.avgAckMs = Math.round(this.#ackMs.reduce((sum, ms) => sum + ms, 0) / this.#ackMs.length);
  }
}

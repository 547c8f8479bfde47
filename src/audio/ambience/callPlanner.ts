import { clamp } from "../../core/numbers";
import { randomInterval } from "../mixer/curves";
import { ambienceShotStyles, ambienceShotKinds, type CallKind, type CallRates } from "./ambienceCalls";

export interface AmbienceShot {
  kind: CallKind;
  rate: number;
  gain: number;
  /** From −1 (left) to 1 (right). */
  pan: number;
}

/** Lets one call follow another as in nature: unevenly, with pauses, and seldom the same twice. */
export class AmbientShotPlanner {
  time = 0;
  lastKind: CallKind | null = null;
  readonly #random: () => number;
  readonly #playedAt = new Map<CallKind, number>();
  #nextAt: number;

  constructor(random: () => number, firstDelayS = 3) {
    this.#random = random;
    this.#nextAt = firstDelayS + 3 * random();
  }

  /** Returns the next call once it is due, otherwise null. `ratesNow` is only called when one is due. */
  step(dt: number, ratesNow: () => CallRates): AmbienceShot | null {
    this.time += clamp(dt, 0, 1);
    if (this.time < this.#nextAt) return null;
    const rates = ratesNow();
    let sum = 0;
    for (const rate of rates.values()) sum += Math.max(0, rate);
    this.#nextAt = this.time + (sum > 0 ? randomInterval(60 / sum, 4, this.#random()) : 2);
    const kind = this.#choose(rates);
    return kind && this.#call(kind);
  }

  /** Returns a call at once, whatever the rates are. The next random one comes at least 8 seconds later. */
  force(kind: CallKind): AmbienceShot {
    this.#nextAt = Math.max(this.#nextAt, this.time + 8);
    return this.#call(kind);
  }

  #choose(rates: CallRates): CallKind | null {
    const rested = ambienceShotKinds.filter(
      (kind) =>
        (rates.get(kind) ?? 0) > 0 &&
        this.time - (this.#playedAt.get(kind) ?? -Infinity) >= ambienceShotStyles[kind].minGapS,
    );
    const candidates = rested.length > 1 ? rested.filter((kind) => kind !== this.lastKind) : rested;
    let left = this.#random() * candidates.reduce((sum, kind) => sum + rates.get(kind)!, 0);
    return candidates.find((kind) => (left -= rates.get(kind)!) <= 0) ?? candidates.at(-1) ?? null;
  }

  #call(kind: CallKind): AmbienceShot {
    this.lastKind = kind;
    this.#playedAt.set(kind, this.time);
    const { gain, width } = ambienceShotStyles[kind];
    return {
      kind,
      rate: 0.92 + 0.16 * this.#random(),
      gain: gain * (0.7 + 0.3 * this.#random()),
      pan: (2 * this.#random() - 1) * width,
    };
  }
}

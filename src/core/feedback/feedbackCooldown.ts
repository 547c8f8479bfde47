import { type FeedbackKind, feedbackKinds } from "./rideMoment";

/** Limits how often moments of the same kind are celebrated. */
export class FeedbackCooldown {
  readonly #lastS = new Map<FeedbackKind, number>();

  /** Whether a moment of this kind may be celebrated now. Doesn't start the wait for the next one. */
  ready(kind: FeedbackKind, timeS: number): boolean {
    const sinceS = timeS - (this.#lastS.get(kind) ?? -Infinity);
    return sinceS >= feedbackKinds[kind].coolS;
  }

  /** Whether a moment of this kind may be celebrated now. If so, the wait for the next one starts. */
  allow(kind: FeedbackKind, timeS: number): boolean {
    if (!this.ready(kind, timeS)) return false;
    this.#lastS.set(kind, timeS);
    return true;
  }
}

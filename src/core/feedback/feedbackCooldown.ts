import { type FeedbackKind, feedbackKinds } from "./rideMoment";

/** Keeps moments that come often from coming too often. */
export class FeedbackCooldown {
  readonly #lastS = new Map<FeedbackKind, number>();

  /** Asks without starting the wait for the next one. */
  ready(kind: FeedbackKind, timeS: number): boolean {
    const sinceS = timeS - (this.#lastS.get(kind) ?? -Infinity);
    return sinceS >= feedbackKinds[kind].coolS;
  }

  /** Asks, and starts the wait for the next one. */
  allow(kind: FeedbackKind, timeS: number): boolean {
    if (!this.ready(kind, timeS)) return false;
    this.#lastS.set(kind, timeS);
    return true;
  }
}

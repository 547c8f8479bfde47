import { Emitter } from "../../core/emitter";
import type { MomentTier, RideMoment } from "../../core/feedback/rideMoment";

export interface QueuedMoment {
  m: RideMoment;
  tier: MomentTier;
  /** The whole screen lights up with it. */
  flash: boolean;
}

export interface ShownMoments {
  big: QueuedMoment | null;
  band: QueuedMoment | null;
  hints: readonly QueuedMoment[];
}

interface Shown {
  moment: QueuedMoment;
  sinceMs: number;
  timer: ReturnType<typeof setTimeout>;
}

/** How long a moment is shown, by its tier: hint, band, big card. The next two lists have the same order. */
const shownMs = [1600, 2200, 2400] as const;
const mostShown = [2, 1, 1] as const;
const mostWaiting = [3, Infinity, 4] as const;
/** A moment that was shown for less than this counts as unread. */
const unreadMs = 900;

/** Lets celebrations take turns: one big card alone, otherwise one band with two hints below. */
export class MomentQueue {
  readonly onChange = new Emitter<ShownMoments>();
  readonly #waiting: readonly [QueuedMoment[], QueuedMoment[], QueuedMoment[]] = [[], [], []];
  #shown: readonly Shown[] = [];
  #isHeld = false;

  add(moment: QueuedMoment): void {
    const line = this.#waiting[moment.tier];
    line.push(moment);
    if (line.length > mostWaiting[moment.tier]) line.shift();
    this.#pump();
  }

  /**
   * Hides everything while something else covers the screen. Hints from before are dropped, since they would be old
   * news afterwards.
   */
  hold(isHeld: boolean): void {
    if (isHeld === this.#isHeld) return;
    this.#isHeld = isHeld;
    const hadAny = this.#shown.length > 0;
    if (isHeld) {
      this.#takeDown();
      this.#waiting[0].length = 0;
    }
    this.#pump(hadAny);
  }

  /** Drops all hints, because what they speak of is over. */
  forgetHints(): void {
    this.#waiting[0].length = 0;
    const hints = this.#shown.filter(({ moment }) => moment.tier === 0);
    if (hints.length === 0) return;
    for (const { timer } of hints) clearTimeout(timer);
    this.#shown = this.#shown.filter((one) => !hints.includes(one));
    this.#tell();
  }

  /** Forgets everything, and returns the ids of what nobody will see any more. */
  reset(): number[] {
    const held = [...this.#shown.map(({ moment }) => moment), ...this.#waiting.flat()].map(({ m }) => m.id);
    const hadAny = this.#shown.length > 0;
    this.#takeDown();
    for (const line of this.#waiting) line.length = 0;
    if (hadAny) this.#tell();
    return held;
  }

  #pump(hasChanged = false): void {
    for (const tier of [2, 1, 0] as const) {
      const line = this.#waiting[tier];
      while (line.length > 0 && this.#hasRoom(tier)) {
        const next = line.shift()!;
        if (tier === 2) this.#takeDown();
        this.#show(next);
        hasChanged = true;
      }
    }
    if (hasChanged) this.#tell();
  }

  #hasRoom(tier: MomentTier): boolean {
    return !this.#isHeld && this.#of(2).length === 0 && this.#of(tier).length < mostShown[tier];
  }

  #show(moment: QueuedMoment): void {
    const timer = setTimeout(() => {
      this.#shown = this.#shown.filter((shown) => shown.moment !== moment);
      this.#pump(true);
    }, shownMs[moment.tier]);
    this.#shown = [...this.#shown, { moment, sinceMs: performance.now(), timer }];
  }

  /** Removes everything that is shown. Moments that nobody had time to read are queued again. */
  #takeDown(): void {
    for (const { moment, sinceMs, timer } of this.#shown.toReversed()) {
      clearTimeout(timer);
      if (performance.now() - sinceMs < unreadMs) this.#waiting[moment.tier].unshift(moment);
    }
    this.#shown = [];
  }

  #of(tier: MomentTier): QueuedMoment[] {
    return this.#shown.map(({ moment }) => moment).filter((moment) => moment.tier === tier);
  }

  #tell(): void {
    this.onChange.emit({ big: this.#of(2).at(0) ?? null, band: this.#of(1).at(0) ?? null, hints: this.#of(0) });
  }
}

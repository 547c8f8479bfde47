import { roundTo } from "../../core/numbers";

export type ScalerAction = { kind: "scale"; scale: number } | { kind: "tier"; step: -1 | 1 };

interface Trial {
  kind: "scale" | "tier";
  beforeMs: number;
  prevScale: number;
  settle: number;
}

/**
 * Longest frame that counts, in seconds: nobody rides on with longer ones. The limit is high, since slow machines need
 * help the most.
 */
const longestFrameS = 5;
const defaults = { budgetMs: 20, goodMs: 17.5, windowS: 1, warmupS: 3, minScale: 0.6 };

/**
 * Keeps a ride near its frame time: fewer pixels first, then a plainer tier, and back up once there is room. Undoes
 * what didn't help.
 */
export class RenderScaler {
  /** Factor on the pixel ratio. */
  scale = 1;
  minScale: number;
  /** Mean duration of a frame in the last window, in milliseconds. */
  lastAvgMs = 0;
  readonly #settings: typeof defaults;
  #startAt: number | undefined;
  #frames: number[] = [];
  #framesS = 0;
  #slow = 0;
  #fast = 0;
  #lastChange = -1e9;
  #lastUpAt = -1e9;
  #upWait = 4;
  #tierUpWait = 12;
  #noScaleUntil = -1;
  #cappedUntil = -1;
  #trial: Trial | undefined;

  constructor(settings: Partial<typeof defaults> = {}) {
    this.#settings = { ...defaults, ...settings };
    this.minScale = this.#settings.minScale;
  }

  /** Takes the duration of each frame and the time, both in seconds. Returns a change to make, if there is one. */
  push(dt: number, time: number, canDown: boolean, canUp: boolean): ScalerAction | undefined {
    this.#startAt ??= time;
    if (time - this.#startAt < this.#settings.warmupS || !(dt > 0) || dt > longestFrameS) return undefined;
    this.#frames.push(dt);
    this.#framesS += dt;
    if (this.#framesS < this.#settings.windowS) return undefined;
    const meanMs = (this.lastAvgMs = 1000 * meanWithoutHitches(this.#frames));
    this.#frames = [];
    this.#framesS = 0;
    return this.#evaluate(meanMs, time, canDown, canUp);
  }

  #evaluate(meanMs: number, time: number, canDown: boolean, canUp: boolean): ScalerAction | undefined {
    const { budgetMs, goodMs } = this.#settings;
    const trial = this.#trial;
    if (trial) {
      if (trial.settle > 0) {
        trial.settle--;
        return undefined;
      }
      this.#trial = undefined;
      if (meanMs > budgetMs && meanMs > 0.93 * trial.beforeMs) return this.#undo(trial, time, canUp);
    }
    if (meanMs > budgetMs) {
      this.#fast = 0;
      this.#slow++;
      return this.#lighten(meanMs, time, canDown);
    }
    this.#slow = 0;
    if (meanMs >= goodMs) {
      this.#fast = 0;
      return undefined;
    }
    this.#fast++;
    return this.#enrich(meanMs, time, canUp);
  }

  #undo({ kind, prevScale }: Trial, time: number, canUp: boolean): ScalerAction | undefined {
    this.#markChange(time);
    if (kind === "tier") {
      this.#cappedUntil = time + 180;
      return canUp ? { kind, step: 1 } : undefined;
    }
    this.#noScaleUntil = time + 60;
    this.scale = prevScale;
    return { kind, scale: prevScale };
  }

  #lighten(meanMs: number, time: number, canDown: boolean): ScalerAction | undefined {
    if (time < this.#cappedUntil || this.#slow < 2 || time - this.#lastChange < 2) return undefined;
    // The last step up came too early.
    if (time - this.#lastUpAt < 12) this.#upWait = Math.min(32, 2 * this.#upWait);
    const prevScale = this.scale;
    if (time >= this.#noScaleUntil && prevScale > this.minScale + 0.001) {
      this.scale = Math.max(this.minScale, roundTo(prevScale * 0.85, 0.01));
      this.#markChange(time);
      this.#trial = { kind: "scale", beforeMs: meanMs, prevScale, settle: 1 };
      return { kind: "scale", scale: this.scale };
    }
    if (!canDown) return undefined;
    this.#markChange(time);
    this.#tierUpWait = Math.min(240, 2 * this.#tierUpWait);
    this.#trial = { kind: "tier", beforeMs: meanMs, prevScale, settle: 2 };
    return { kind: "tier", step: -1 };
  }

  #enrich(meanMs: number, time: number, canUp: boolean): ScalerAction | undefined {
    if (time - this.#lastChange < 4) return undefined;
    const { budgetMs } = this.#settings;
    const next = Math.min(1, roundTo(this.scale + 0.1, 0.01));
    if (this.scale < 1) {
      const isAffordable = meanMs * (next / this.scale) ** 2 < 0.9 * budgetMs;
      if (!isAffordable || this.#fast < this.#upWait) return undefined;
      this.scale = next;
      this.#markChange(time);
      this.#lastUpAt = time;
      return { kind: "scale", scale: next };
    }
    const isReady =
      canUp &&
      time >= this.#cappedUntil &&
      meanMs < 0.6 * budgetMs &&
      this.#fast >= Math.max(this.#tierUpWait, 2 * this.#upWait);
    if (!isReady) return undefined;
    this.#markChange(time);
    this.#lastUpAt = time;
    return { kind: "tier", step: 1 };
  }

  #markChange(time: number): void {
    this.#lastChange = time;
    this.#slow = this.#fast = 0;
  }
}

/** Mean duration of a frame without the hitches: a single long frame says nothing about the others. */
function meanWithoutHitches(frames: readonly number[]): number {
  const median = frames.toSorted((a, b) => a - b)[Math.floor(frames.length / 2)];
  const usual = frames.filter((dt) => dt <= 2 * median);
  return usual.length > 0 ? usual.reduce((sum, dt) => sum + dt, 0) / usual.length : median;
}

import { idleSchedule, type Schedule } from "../../../../core/idleSchedule";
import type { Steps } from "../../../../core/steps";
import type { BikeLevel } from "../../../records";
import { disposeBikeInstance } from "../bikeParts";
import type { BikeLook, BikeParts } from "../bikeRecords";
import { cloneBikeParts, disposeBikeCopy, buildFarLevel } from "../jointedBike";
import { bikeModelFiles } from "../models/bikeModelFiles";
import { buildBikeSteps } from "../models/buildBike";

/** Statistics for those who look for slow frames. Times are milliseconds. */
export interface BikeCacheStats {
  templates: number;
  queued: number;
  maxSliceMs: number;
  maxStepMs: number;
  syncBuilds: number;
  maxSyncMs: number;
}

interface Entry {
  readonly key: string;
  readonly look: BikeLook;
  readonly level: BikeLevel;
  bike: BikeParts | undefined;
  job: Steps<BikeParts> | undefined;
  /** Number of copies that riders have. */
  users: number;
  /** Number of the request that last asked for it. */
  used: number;
  hasFailed: boolean;
}

interface Options {
  maxEntries?: number;
  /** Null when only `pump` builds. */
  schedule?: Schedule | null;
  build?: typeof buildBikeSteps;
  now?: () => number;
}

const leastIdleMs = 0.3;

/** Bikes of one ride, each look and level built once. Riders get copies that share its shapes. */
export class BikeBuildCache {
  readonly stats: BikeCacheStats = {
    templates: 0,
    queued: 0,
    maxSliceMs: 0,
    maxStepMs: 0,
    syncBuilds: 0,
    maxSyncMs: 0,
  };
  readonly #entries = new Map<string, Entry>();
  /** First come, first built. */
  #queue: Entry[] = [];
  readonly #owners = new Map<BikeParts, Entry>();
  readonly #maxEntries: number;
  readonly #schedule: Schedule | null;
  readonly #build: typeof buildBikeSteps;
  readonly #now: () => number;
  #callOff: (() => void) | undefined;
  #tick = 0;
  /** Milliseconds that the next step may take, judged by those before. */
  #stepMs = 0.5;
  #isDisposed = false;

  constructor({
    maxEntries = 48,
    schedule = idleSchedule,
    build = buildBikeSteps,
    now = () => performance.now(),
  }: Options = {}) {
    this.#maxEntries = maxEntries;
    this.#schedule = schedule;
    this.#build = build;
    this.#now = now;
  }

  get size(): number {
    return this.#entries.size;
  }

  /** Queues a level, to be built when nothing else is to be done. */
  request(look: BikeLook, level: BikeLevel): void {
    if (!this.#isDisposed) this.#enqueue(this.#entry(look, level));
  }

  /**
   * Returns a copy for one rider, to be given back by `release`. Undefined when that level isn't built yet, unless
   * `isNow`: then it is built at once, and errors are thrown.
   */
  take(look: BikeLook, level: BikeLevel, isNow = false): BikeParts | undefined {
    if (this.#isDisposed) return undefined;
    const entry = this.#entry(look, level);
    if (!entry.bike && isNow) this.#finishNow(entry);
    if (!entry.bike) {
      this.#enqueue(entry);
      return undefined;
    }
    const copy = cloneBikeParts(entry.bike);
    entry.users++;
    this.#owners.set(copy, entry);
    this.#evict();
    return copy;
  }

  release(copy: BikeParts): void {
    const entry = this.#owners.get(copy);
    if (!entry) return;
    this.#owners.delete(copy);
    entry.users--;
    copy.root.removeFromParent();
    disposeBikeCopy(copy);
    this.#evict();
  }

  /** Builds for about `budgetMs`, at least one step. Returns the milliseconds that it took. */
  pump(budgetMs: number): number {
    const startMs = this.#now();
    let spentMs = 0;
    for (
      let isFirst = true;
      this.#queue.length > 0 && (isFirst || spentMs + this.#stepMs < budgetMs);
      isFirst = false
    ) {
      const entry = this.#queue[0];
      const beforeMs = this.#now();
      try {
        if (entry.bike) this.#queue.shift();
        else this.#step(entry);
      } catch (error) {
        // Riders keep the level that they have.
        console.error(`A bike isn't drawn as ${entry.key}.`, error);
        this.#queue.shift();
      }
      const tookMs = this.#now() - beforeMs;
      this.stats.maxStepMs = Math.max(this.stats.maxStepMs, tookMs);
      this.#stepMs = Math.max(tookMs, 0.9 * this.#stepMs);
      spentMs = this.#now() - startMs;
    }
    this.stats.queued = this.#queue.length;
    this.stats.maxSliceMs = Math.max(this.stats.maxSliceMs, spentMs);
    this.#evict();
    return spentMs;
  }

  dispose(): void {
    this.#isDisposed = true;
    this.#callOff?.();
    for (const copy of this.#owners.keys()) disposeBikeCopy(copy);
    for (const { bike, job } of this.#entries.values()) {
      job?.return(undefined as never);
      if (bike) disposeBikeInstance(bike);
    }
    this.#entries.clear();
    this.#queue = [];
    this.#owners.clear();
    Object.assign(this.stats, { templates: 0, queued: 0 });
  }

  #entry(look: BikeLook, level: BikeLevel): Entry {
    const key = bikeCacheKey(look, level);
    let entry = this.#entries.get(key);
    if (!entry) {
      entry = { key, look: { ...look }, level, bike: undefined, job: undefined, users: 0, used: 0, hasFailed: false };
      this.#entries.set(key, entry);
    }
    entry.used = ++this.#tick;
    return entry;
  }

  /** Puts a bike into the queue. One that has failed isn't tried again. */
  #enqueue(entry: Entry): void {
    if (entry.bike || entry.hasFailed || this.#queue.includes(entry)) return;
    this.#queue.push(entry);
    this.stats.queued = this.#queue.length;
    this.#kick();
  }

  *#steps({ look, level }: Entry): Steps<BikeParts> {
    const { type, ...rest } = look;
    if (level !== "far") return yield* this.#build(type, { ...rest, detail: level });
    const low = this.#entry(look, "low");
    while (!low.bike) {
      this.#step(low);
      yield;
    }
    return buildFarLevel(low.bike);
  }

  /**
   * Does one step of a bike's build. Building a far level also does the steps of the low one, which it is made from.
   */
  #step(entry: Entry): void {
    entry.job ??= this.#steps(entry);
    try {
      const step = entry.job.next();
      if (step.done) this.#finish(entry, step.value);
    } catch (error) {
      entry.job = undefined;
      entry.hasFailed = true;
      throw error;
    }
  }

  #finishNow(entry: Entry): void {
    const startMs = this.#now();
    while (!entry.bike) this.#step(entry);
    this.stats.syncBuilds++;
    this.stats.maxSyncMs = Math.max(this.stats.maxSyncMs, this.#now() - startMs);
  }

  #finish(entry: Entry, bike: BikeParts): void {
    entry.job = undefined;
    entry.bike = bike;
    entry.hasFailed = false;
    this.#queue = this.#queue.filter((queued) => queued !== entry);
    this.stats.templates++;
    this.stats.queued = this.#queue.length;
  }

  #kick(): void {
    if (this.#callOff || !this.#schedule || this.#queue.length === 0 || this.#isDisposed) return;
    this.#callOff = this.#schedule((budgetMs) => {
      this.#callOff = undefined;
      if (this.#isDisposed) return;
      if (budgetMs > leastIdleMs) this.pump(budgetMs);
      this.#kick();
    });
  }

  /** Frees the bikes that have been unused for longest, once there are more than `#maxEntries`. */
  #evict(): void {
    let excess = this.#entries.size - this.#maxEntries;
    if (excess <= 0) return;
    const idle = [...this.#entries.values()]
      .filter((entry) => entry.bike && entry.users === 0 && !this.#queue.includes(entry))
      .sort((a, b) => a.used - b.used);
    for (const { key, bike } of idle) {
      if (excess-- <= 0) return;
      this.#entries.delete(key);
      disposeBikeInstance(bike!);
      this.stats.templates--;
    }
  }
}

/** Bikes without a model of their own are all the same road bike. */
function bikeCacheKey({ color, accent, tape, tanWalls, saddleHeight = 0, type }: BikeLook, level: BikeLevel): string {
  const hex = (colour?: number) => (colour === undefined ? "-" : colour.toString(16).padStart(6, "0"));
  return [
    level,
    hex(color),
    hex(accent),
    hex(tape),
    tanWalls ? 1 : 0,
    saddleHeight.toFixed(3),
    ...(bikeModelFiles.hasBikeModel(type) ? [type] : []),
  ].join("|");
}

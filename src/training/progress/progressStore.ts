import { onChangeElsewhere, scopedKey } from "../../core/accountStorage";
import { Emitter, type Unsubscribe } from "../../core/emitter";
import { parseJson } from "../../core/json";
import type { MarkKind } from "../../core/rideEvents";
import { pageStore } from "../../core/storage";
import { shortestRideS } from "../records";
import { newBadges, type Badge } from "./badges";
import { unlockedCosmetic, type CosmeticSlot } from "./cosmetics";
import { parseProgressRecord } from "./parseProgress";
import { levelInfo, pointsBreakdown, type LevelInfo, type PointsPart } from "./points";
import { entryOf, type LedgerEntry, type ProgressRecord, type SegmentBest } from "./progressRecord";
import { progressStats } from "./progressStats";

/** What one ride brought its rider. */
export interface AwardResult {
  points: number;
  parts: readonly PointsPart[];
  before: LevelInfo;
  after: LevelInfo;
  /** New badges, in the order of the catalog. */
  badges: readonly Badge[];
}

export type UnlockEvent = { type: "badge"; badge: Badge } | { type: "level"; level: number };

export interface ProgressStorage {
  load: () => string | null;
  save: (text: string) => void;
}

/** Owns the rider's progress record: reads it when first asked, writes it after every change. */
export class ProgressStore {
  readonly changed = new Emitter();
  readonly unlocked = new Emitter<UnlockEvent>();
  #read: { data: ProgressRecord; isFrozen: boolean } | undefined;
  #points: number | undefined;

  constructor(
    private readonly storage: ProgressStorage,
    private readonly nowMs = () => Date.now(),
  ) {}

  get data(): ProgressRecord {
    return this.#current.data;
  }
  /** Whether a newer program wrote the record. Changes then last only until this program ends. */
  get frozen(): boolean {
    return this.#current.isFrozen;
  }

  get points(): number {
    return (this.#points ??= Object.values(this.data.ledger).reduce((sum, { pts }) => sum + pts, 0));
  }

  get level(): LevelInfo {
    return levelInfo(this.points);
  }

  segmentBest(key: string): SegmentBest | undefined {
    return entryOf(this.data.segments, key);
  }
  ride(id: string): LedgerEntry | undefined {
    return entryOf(this.data.ledger, id);
  }
  hasRide(id: string): boolean {
    return this.ride(id) !== undefined;
  }

  commit(): void {
    this.data.updatedAt = this.nowMs();
    this.#changeTo(this.data);
  }

  /** Takes over a record and its time of change as they are, such as one merged with the account's. */
  adopt(record: ProgressRecord): void {
    this.#changeTo(record);
  }

  /**
   * Reads the record anew, after another tab has written it: else the next change here would undo what was earned
   * there.
   */
  reload(): void {
    this.#read = undefined;
    this.#points = undefined;
    this.changed.emit();
  }

  /** Chooses an item, or with null the standard one. Returns false if the rider's level doesn't reach the item. */
  choose(slot: CosmeticSlot, itemId: string | null): boolean {
    if (itemId !== null && !unlockedCosmetic(slot, { [slot]: itemId }, this.level.level)) return false;
    const { [slot]: _, ...others } = this.data.cosmetics.chosen;
    const [nowMs, lastMs] = [this.nowMs(), this.data.cosmetics.updatedAt];
    // Of two devices the later choice wins, even when the last choice was made by a clock that was ahead. The new
    // choice then gets the time of the last one and a tiny amount more, which grows with the clock, so that of two new
    // choices the later one still wins.
    const updatedAt = nowMs < lastMs ? lastMs + nowMs / 1e7 : nowMs;
    this.data.cosmetics = { chosen: itemId === null ? others : { ...others, [slot]: itemId }, updatedAt };
    this.commit();
    return true;
  }

  recordSegment(
    key: string,
    courseId: string,
    kind: MarkKind,
    timeS: number,
    at = this.nowMs(),
  ): { prevS: number | null; best: boolean } {
    if (!(Number.isFinite(timeS) && timeS > 0)) return { prevS: null, best: false };
    const old = this.segmentBest(key);
    const best = !old || timeS < old.timeS;
    const tries = (old?.tries ?? 0) + 1;
    this.data.segments = {
      ...this.data.segments,
      [key]: best ? { courseId, kind, timeS, at, tries } : { ...old, tries },
    };
    this.commit();
    return { prevS: old?.timeS ?? null, best };
  }

  /** Adds a ride and what it earns. Returns null for a ride that was awarded before or is too short. */
  award(entry: Omit<LedgerEntry, "pts">): AwardResult | null {
    if (this.hasRide(entry.id) || !(entry.durationS >= shortestRideS)) return null;
    const before = this.level;
    const { total, parts } = pointsBreakdown(entry);
    const { data } = this;
    data.ledger = { ...data.ledger, [entry.id]: { ...entry, pts: total } };
    const badges = newBadges(progressStats(data), data.badges);
    data.badges = {
      ...data.badges,
      ...Object.fromEntries(badges.map(({ id }) => [id, { at: entry.at, rideId: entry.id }])),
    };
    this.commit();
    const after = this.level;
    for (const badge of badges) this.unlocked.emit({ type: "badge", badge });
    if (after.level > before.level) this.unlocked.emit({ type: "level", level: after.level });
    return { points: total, parts, before, after, badges };
  }

  get #current() {
    return (this.#read ??= readRecord(this.storage));
  }

  #changeTo(data: ProgressRecord): void {
    const { isFrozen } = this.#current;
    this.#read = { data, isFrozen };
    this.#points = undefined;
    if (!isFrozen) this.storage.save(JSON.stringify(data));
    this.changed.emit();
  }
}

function readRecord({ load }: ProgressStorage): { data: ProgressRecord; isFrozen: boolean } {
  const { data, newer } = parseProgressRecord(parseJson(load()));
  return { data, isFrozen: newer };
}

const storageKey = "tarnwell.progress";
export const progressStorage: ProgressStorage = {
  load: () => pageStore.get(scopedKey(storageKey)),
  save: (text) => pageStore.set(scopedKey(storageKey), text),
};

export const progressStore = new ProgressStore(progressStorage);

/** Reads the record anew whenever another tab of the rider has changed it. */
export const followProgressElsewhere = (): Unsubscribe => onChangeElsewhere(storageKey, () => progressStore.reload());

import { parseJson } from "../../core/json";
import { roundTo } from "../../core/numbers";
import { pageStore, type TextStore } from "../../core/storage";
import type { LapResult } from "../course/lapTimer";

const storageKey = "tarnwell.fx.laps.v1";

const isTime = (seconds: unknown): seconds is number => Number.isFinite(seconds) && (seconds as number) > 0;

function readBests(store: TextStore): Map<string, number> {
  const stored = parseJson(store.get(storageKey));
  const entries = typeof stored === "object" && stored !== null && !Array.isArray(stored) ? Object.entries(stored) : [];
  return new Map(entries.filter((entry): entry is [string, number] => isTime(entry[1])));
}

/** The best lap so far on a course, in seconds. */
export function storedLapBest(course: string, store = pageStore): number | null {
  return readBests(store).get(course) ?? null;
}

/** Stores a lap's time if it is better than what is known. */
export function storeLapBest(course: string, seconds: number, store = pageStore): void {
  const bests = readBests(store);
  if (!isTime(seconds) || seconds >= (bests.get(course) ?? Infinity)) return;
  bests.set(course, roundTo(seconds, 0.1));
  store.set(storageKey, JSON.stringify(Object.fromEntries(bests)));
}

export const countsForLapBest = ({ short, record, prevBestS }: LapResult): boolean =>
  !short && (record !== null || prevBestS === null);

import { membersOf } from "../../account/client/values";
import { scopedKey } from "../../core/accountStorage";
import { parseJson } from "../../core/json";
import { clamp, finiteOr } from "../../core/numbers";
import { storageGet, storageSet } from "../../core/storage";

export interface HrSettings { maxHr: number; restHr: number }

const storageKey = "quenmark.training.hr.v1";
let kept: { key: string; value: HrSettings } | undefined;

/** Read once for each account, since live values ask many times a second. */
export function hrSettings(): HrSettings {
  const key = scopedKey(storageKey);
  if (kept?.key !== key) kept = { key, value: normalizeHrSettings(parseJson(storageGet(key))) };
  return kept.value;
}

export function setHrSettings(settings: unknown): HrSettings {
  const key = scopedKey(storageKey);
  kept = { key, value: normalizeHrSettings(settings) };
  storageSet(key, JSON.stringify(kept.value));
  return kept.value;
}

export function normalizeHrSettings(stored: unknown): HrSettings {
  const { maxHr, restHr } = membersOf(stored);
  const highest = clamp(Math.round(finiteOr(maxHr, 185)), 120, 230);
  return { maxHr: highest, restHr: Math.min(clamp(Math.round(finiteOr(restHr, 60)), 30, 110), highest - 40) };
}

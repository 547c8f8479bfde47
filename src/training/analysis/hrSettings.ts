import { membersOf } from "../../account/client/values";
import { scopedKey } from "../../core/accountStorage";
import { parseJson } from "../../core/json";
import { clamp, finiteOr } from "../../core/numbers";
import { storageGet, storageSet } from "../../core/storage";

export interface HrSettings {
  maxHr: number;
  restHr: number;
}

export const hrBounds = { maxHr: { min: 120, max: 230 }, restHr: { min: 30, max: 110 } } as const;

const storageKey = "quenmark.training.hr.v1";
let kept: { key: string; value: HrSettings } | undefined;

/** Read from storage once for each account, since live displays ask many times a second. */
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
  const bounded = (name: keyof HrSettings, value: number) =>
    clamp(Math.round(value), hrBounds[name].min, hrBounds[name].max);
  const highest = bounded("maxHr", finiteOr(maxHr, 185));
  return { maxHr: highest, restHr: Math.min(bounded("restHr", finiteOr(restHr, 60)), highest - 40) };
}

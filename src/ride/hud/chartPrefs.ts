import { parseJson } from "../../core/json";
import { storageGet, storageSet } from "../../core/storage";
import { flag, record } from "../../core/storedFields";

const storageKey = "tarnwell.hud.chart.v1";

export const chartWindowsMin = [5, 10] as const;
export interface HudChartPrefs {
  on: boolean;
  min: (typeof chartWindowsMin)[number];
}

const readPrefs = record<HudChartPrefs>({ on: flag(true), min: (stored) => (stored === 10 ? 10 : 5) });

export const loadChartPrefs = (): HudChartPrefs => readPrefs(parseJson(storageGet(storageKey)));

export const saveChartPrefs = (prefs: HudChartPrefs): void => storageSet(storageKey, JSON.stringify(prefs));

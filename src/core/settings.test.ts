import { expect, it } from "vitest";
import { defaultSettings, normaliseSettings, parseSettings, syncedRiderKeys, syncedSettingsKeys } from "./settings";

it.each([
  { stored: { limits: { maxWatt: 2000 } }, read: { limits: { ...defaultSettings.limits, maxWatt: 1500 } } },
  {
    stored: { limits: { minGradePct: -20, maxGradePct: "5" } },
    read: { limits: { ...defaultSettings.limits, minGradePct: -15 } },
  },
  { stored: { limits: 7 }, read: {} },
  { stored: { riderKg: "80" }, read: { riderKg: 75 } },
  { stored: { riderKg: 250, ftpW: 49 }, read: { riderKg: 200, ftpW: 50 } },
  { stored: { chainring: 34.5, music: 0 }, read: { chainring: 34.5, music: true } },
  { stored: { theme: "Dark", graphics: "ultra" }, read: { theme: "system", graphics: "ultra" } },
  { stored: { riderName: "Anna Katharina Müller-Lüdenscheidt" }, read: { riderName: "Anna Katharina Mülle" } },
  { stored: { unknown: 1 }, read: {} },
  { stored: [1, 2], read: {} },
  { stored: null, read: {} },
])("reads the stored $stored", ({ stored, read }) => {
  expect(parseSettings(JSON.stringify(stored))).toEqual({ ...defaultSettings, ...read });
});

it("reads a broken or missing text as fresh defaults", () => {
  for (const text of ['{"theme":', "", null]) {
    const settings = parseSettings(text);
    expect(settings).toEqual(defaultSettings);
    expect(settings.limits).not.toBe(defaultSettings.limits);
  }
});

it("keeps only name, graphics and developer overlay on the device", () => {
  const synced = new Set<string>([...syncedSettingsKeys, ...syncedRiderKeys]);
  expect(Object.keys(normaliseSettings()).filter((key) => !synced.has(key))).toEqual([
    "riderName",
    "graphics",
    "devOverlay",
  ]);
});

import { afterEach, expect, it, vi } from "vitest";
import { LightningStorm, stormChance } from "./lightning";
import { weatherEvents } from "./weatherEvents";

afterEach(() => {
  weatherEvents.onLightning.clear();
  vi.restoreAllMocks();
});

it("has storms in rain alone: each evening, and a third of the days", () => {
  const seeds = Array.from({ length: 300 }, (_, seed) => seed);
  const noons = seeds.map((seed) => stormChance("rain", "noon", seed)).filter((strength) => strength > 0);
  expect(noons.length / seeds.length).toBeCloseTo(1 / 3, 1);
  expect([Math.min(...noons), Math.max(...noons)]).toEqual([expect.closeTo(0.55, 1), expect.closeTo(0.95, 1)]);
  expect(Math.min(...seeds.map((seed) => stormChance("rain", "night", seed)))).toBeGreaterThanOrEqual(0.75);
  expect(stormChance("snow", "night", 1)).toBe(0);
});

it.each([
  { strength: 1, least: 8, most: 25 },
  { strength: 0.55, least: 10.16, most: 31.75 },
])("strikes every $least to $most s in a storm of $strength", ({ strength, least, most }) => {
  const storm = new LightningStorm(strength, 3);
  const strikes: { atS: number; distanceM: number; peak: number }[] = [];
  weatherEvents.onLightning.add((distanceM) => {
    strikes.push({ atS: storm.time, distanceM, peak: 0 });
  });
  for (let i = 0; i < 60 * 3600; i++) {
    const flash = storm.update(1 / 60);
    const last = strikes.at(-1);
    if (last) last.peak = Math.max(last.peak, flash);
  }
  const pauses = strikes.slice(1).map(({ atS }, i) => atS - strikes[i].atS);
  expect(strikes[0].atS).toBeGreaterThan(5);
  expect(strikes[0].atS).toBeLessThan(14.1);
  expect(Math.min(...pauses)).toBeGreaterThan(least - 0.1);
  expect(Math.max(...pauses)).toBeLessThan(most + 0.1);
  // The nearer, the brighter.
  const byDistance = strikes.toSorted((a, b) => a.distanceM - b.distanceM);
  expect(byDistance[0].distanceM).toBeGreaterThanOrEqual(300);
  expect(byDistance[0].peak).toBeGreaterThan(0.6);
  expect(byDistance.at(-1)!.peak).toBeLessThan(0.2);
});

it("tells everybody of a strike, whoever of them fails", () => {
  const complaint = vi.spyOn(console, "error").mockImplementation(() => {});
  const heard = vi.fn();
  weatherEvents.onLightning
    .add(() => {
      throw new Error("no sound");
    })
    .add(heard);
  const storm = new LightningStorm(1, 1);
  storm.strike();
  expect(heard).toHaveBeenCalledWith(storm.lastDistance);
  expect(complaint).toHaveBeenCalledOnce();
});

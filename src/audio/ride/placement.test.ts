import { expect, it } from "vitest";
import { headingPan, topLevels } from "./placement";
import { resetRideSoundState, rideSoundState, rideSoundStateFresh } from "./rideSoundState";
import { knownTime, knownWeather } from "./soundFrame";
import { soundBudget } from "./soundKit";

it("lets the loudest sound, as many as the machine can bear", () => {
  expect([...topLevels([0.5, 0.002, 0.5, 0.7], 2)]).toEqual([3, 0]);
  expect(topLevels([1], -1).size).toBe(0);
  expect(soundBudget("low")).toEqual({ beds: 2, shots: 2, riders: 1, cityPlaces: 2, cityBeds: 1 });
  expect(soundBudget("toString")).toBe(soundBudget("high"));
});

it("places a sound where the rider would look for it", () => {
  // Heading south, west is on the right.
  expect(headingPan(0, 1, -10, 0)).toBeCloseTo(0.8);
  expect(headingPan(0, 1, 10, 0)).toBeCloseTo(-0.8);
  expect(headingPan(0, 1, 0, 10)).toBeCloseTo(0);
  expect(headingPan(NaN, 1, NaN, 10)).toBeCloseTo(0);
});

it("knows the hours and weathers that sound, and forgets what is old", () => {
  expect([knownTime("dusk"), knownTime("auto"), knownWeather("fog"), knownWeather("hail")]).toEqual([
    "dusk",
    null,
    "fog",
    null,
  ]);
  expect(rideSoundStateFresh()).toBe(false);
  rideSoundState.at = performance.now() / 1000;
  expect(rideSoundStateFresh()).toBe(true);
  resetRideSoundState();
  expect(rideSoundState).toMatchObject({ at: -1, ftpW: 200 });
});

import { expect, it, test } from "vitest";
import { backingStep, gridOriginS, beatHitNote, stepAt } from "../beat/music/backingTrack";
import { combo, levelUp } from "./effects";
import { GameSound, gameVolumeCurve } from "./gameSound";

test.each([
  [5, 4],
  [10, 4],
  [15, 1],
  [3, 1],
  [NaN, 1],
])("a row of %s hits sounds with %s voices", (count, voices) => {
  expect(combo(count)).toHaveLength(voices);
});

it("knows levels, volume and the notes of each lane", () => {
  expect(levelUp(7)).toHaveLength(7);
  expect(levelUp(7)[0][1]).toBe(73);
  expect([gameVolumeCurve(0.5), gameVolumeCurve(7)]).toEqual([0.225, 0.9]);
  expect([beatHitNote(0, 0), beatHitNote(2, 0), beatHitNote(0, 16)]).toEqual([81, 86, 77]);
});

it("lets the band come in with the first note", () => {
  expect(gridOriginS(100)).toBeCloseTo(-1.8);
  expect(stepAt(3.001, 100)).toBe(32);
  expect(backingStep(16, 0, false, true)).toMatchObject({ kick: true, hat: true, bass: null, pad: null });
  expect(backingStep(32, 0, false, false)).toMatchObject({ kick: true, bass: 36, pad: [60, 63, 67], lead: null });
  expect(backingStep(34, 0, true, false).openHat).toBe(true);
});

it("is silent where no sound can be made", () => {
  const sound = new GameSound(() => {
    throw new Error("no sound");
  });
  sound.setLive(true);
  sound.thud();
  sound.loop("wind", 1, 300);
  expect([sound.isLive, sound.now]).toEqual([false, 0]);
});

import { Vector3 } from "three";
import { afterEach, expect, it } from "vitest";
import { cameraMoveUniform, smearTime, trackCameraMove } from "./motionSmear";

afterEach(() => {
  cameraMoveUniform.value.set(0, 0, 0);
});

it.each([{ fps: 20 }, { fps: 60 }, { fps: 144 }])(
  "blurs the same at $fps frames a second, and not at all where a card would blur in all directions",
  ({ fps }) => {
    const place = new Vector3();
    const blurM = (anisotropy: number) => {
      for (let i = 0; i < 60; i++) trackCameraMove(place.setX(place.x + 12 / fps), smearTime(anisotropy) * fps);
      return cameraMoveUniform.value.x;
    };
    expect(blurM(16)).toBeCloseTo(0.1, 3);
    expect(blurM(1)).toBeCloseTo(0, 3);
  },
);

it("blurs by the camera's even movement, and not by cuts", () => {
  const place = new Vector3(1e6, 0, 0);
  const ride = (stepM: number, frames = 1) => {
    for (let i = 0; i < frames; i++) trackCameraMove(place.setX(place.x + stepM), 1);
    return cameraMoveUniform.value.x;
  };
  ride(0);
  expect(ride(0.4, 60)).toBeCloseTo(0.4, 3);
  expect(ride(500)).toBeCloseTo(0.4 * 0.85, 3);
  expect(ride(NaN)).toBeLessThan(0.4 * 0.85);
  place.setX(0);
  expect(ride(0, 60)).toBeCloseTo(0, 3);
});

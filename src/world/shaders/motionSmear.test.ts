import { Vector3 } from "three";
import { afterEach, expect, it } from "vitest";
import { cameraMoveUniform, trackCameraMove } from "./motionSmear";

afterEach(() => { cameraMoveUniform.value.set(0, 0, 0); });

it("blurs by the camera's even movement, and not by cuts", () => {
  const place = new Vector3(1e6, 0, 0);
  const ride = (stepM: number, frames = 1) => {
    for (let i = 0; i < frames; i++) trackCameraMove(place.setX(place.x + stepM));
    return cameraMoveUniform.value.x;
  };
  ride(0);
  expect(ride(0.4, 60)).toBeCloseTo(0.4, 3);
  expect(ride(500)).toBeCloseTo(0.4 * 0.85, 3);
  expect(ride(NaN)).toBeLessThan(0.4 * 0.85);
  place.setX(0);
  expect(ride(0, 60)).toBeCloseTo(0, 3);
});

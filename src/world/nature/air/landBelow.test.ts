import { Vector2, Vector3 } from "three";
import { expect, it } from "vitest";
import { LandBelow, type SurfaceAt } from "./landBelow";

/** One bank, 100 m wide, that lies at (300, 0) until the wind carries it on. */
function plane(surfaceAt: SurfaceAt, { camera = new Vector3(), drift = new Vector2(), pace = 1 } = {}) {
  const land = new LandBelow({
    places: Float32Array.of(300, 2, 0),
    sizes: Float32Array.of(100, 10, 0.5),
    paces: Float32Array.of(pace),
    reachM: 700,
    baseY: 10,
    surfaceAt,
  });
  land.follow(camera, drift);
  return Array.from(land.planes.array);
}

it.each<{ land: string; surfaceAt: SurfaceAt; has: number[] }>([
  { land: "level ground", surfaceAt: () => 12, has: [12, 0, 0, 1] },
  { land: "a gentle slope", surfaceAt: (x, z) => 10 + 0.02 * (x - 300) - 0.01 * z, has: [10, 0.02, -0.01, 1] },
  { land: "a steep slope", surfaceAt: (x) => 10 + 0.5 * (x - 300), has: [10, 0.5, 0, 0] },
  { land: "a ridge", surfaceAt: (x) => 20 - 0.5 * Math.abs(x - 300), has: [20, 0, 0, 0] },
  { land: "a level hilltop", surfaceAt: (x, z) => 30 - 0.0003 * ((x - 300) ** 2 + z ** 2), has: [30, 0, 0, 0] },
  { land: "a high plain", surfaceAt: () => 400, has: [400, 0, 0, 0] },
])("knows how mist lies on $land", ({ surfaceAt, has }) => {
  expect(plane(surfaceAt)).toEqual(has.map((value) => expect.closeTo(value, 4)));
});

it("finds the land of a bank that the wind has carried past the edge and round again", () => {
  const heights = [1, 0.5].map(
    (pace) => plane((x) => 0.01 * x, { camera: new Vector3(5000, 0, 0), drift: new Vector2(500, 0), pace })[0],
  );
  // From the camera it lies at 800 − 5000, which is 0 after three squares of 1400 m. A slower one is 250 m behind.
  expect(heights).toEqual([expect.closeTo(50, 3), expect.closeTo(47.5, 3)]);
});

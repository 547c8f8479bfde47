import { expect, it } from "vitest";
import { tileNoise } from "../../files/bakes/tileNoise";
import { noiseField } from "./periodicNoise";
import { gravelImage } from "./worldImages";
import { acquireWorldTextures, releaseWorldTextures } from "./worldTextures";

const blankCanvas = () => ({ getContext: () => null }) as unknown as HTMLCanvasElement;

it("paints the same gravel on every machine", () => {
  expect([...gravelImage(256).subarray(0, 3)]).toEqual([161, 153, 141]);
});

it("reads noise by rows as it is point by point, whole or in part", () => {
  const octave = (x: number, y: number, i: number) =>
    tileNoise((x / 32) * 0.25 * 8 * 2 ** i, (y / 32) * 4 * 8 * 2 ** i, 8 * 2 ** i, 8 * 2 ** i, 101 + 17 * i);
  const field = noiseField(32, { frequency: 8, octaves: 2, seed: 101, part: [0.25, 4] });
  for (const [x, y] of [
    [0, 0],
    [31, 5],
    [17, 31],
  ]) {
    expect(field[32 * y + x]).toBeCloseTo((octave(x, y, 0) + 0.5 * octave(x, y, 1)) / 1.5, 5);
  }
});

it("keeps the set until its last user has let go, and frees each texture once", () => {
  const set = acquireWorldTextures(blankCanvas);
  const freed: string[] = [];
  for (const [name, texture] of Object.entries(set)) texture.addEventListener("dispose", () => freed.push(name));
  expect(acquireWorldTextures(blankCanvas)).toBe(set);
  releaseWorldTextures();
  expect(freed).toEqual([]);
  releaseWorldTextures();
  releaseWorldTextures();
  expect(freed.toSorted()).toEqual(Object.keys(set).toSorted());
  expect(acquireWorldTextures(blankCanvas)).not.toBe(set);
  releaseWorldTextures();
});

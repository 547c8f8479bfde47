import { type BufferAttribute, Mesh, PerspectiveCamera, Scene, Vector3 } from "three";
import { expect, it, test } from "vitest";
import { bytesPerCall } from "../../../../tests/tools/bytesPerCall";
import { countingRenderer, held } from "../../../../tests/tools/countingRenderer";
import { hillyLand } from "../../../../tests/tools/hillyWorld";
import type { QualityLevel } from "../../quality/tiers";
import { roadProfileHeight } from "../../routes/roadProfile";
import { CelebrationLayer } from "./celebrationLayer";
import { dotLight, ringLight, ringRadiusM, trailReachM, TrailSpan } from "./cheerLight";
import { resamplePath } from "./resamplePath";
import { TrailBuffer } from "./trailBuffer";

test.each([
  ["a ring of strength 0.6 grows to 8.4 m", ringRadiusM(1, 0.6), 8.4],
  ["a ring begins small", ringRadiusM(0, 1), 0.3],
  ["a ring has faded when it ends", ringLight(1.2, 1), 0],
  ["8 m/s leave 9.1 m of trail", trailReachM(8), 9.1],
  ["who hardly moves leaves none", trailReachM(1.4), 0],
  ["nobody leaves more than 12 m", trailReachM(20), 12],
  ["the last dot waits for the flash", dotLight(1.4, 11, 12), 0],
  ["a single dot doesn't", dotLight(0.05, 0, 1), 0.88],
])("%s", (_, value, expected) => {
  expect(value).toBeCloseTo(expected, 1);
});

it("prolongs a trail from the brightness that it has", () => {
  const span = new TrailSpan();
  span.prolong(2, 10);
  for (const time of [10.1, 11.9]) {
    const before = span.light(time);
    span.prolong(1.9, time);
    expect(span.light(time)).toBeCloseTo(before);
    expect(span.light(time + 0.25)).toBe(1);
  }
  span.prolong(0.5, 12);
  expect(span.isOver(13.7)).toBe(false);
});

it("keeps the newest points a step apart, and starts anew after a jump", () => {
  const way = new TrailBuffer(3, 0.5);
  const kept = Array.from({ length: 10 }, (_, i) => way.feed(0.25 * i, 0, 0, 1, 0));
  expect(kept.filter(Boolean)).toHaveLength(5);
  expect([way.count, way.x(0), way.x(2), way.dist(2)]).toEqual([3, 2, 1, 1.25]);
  expect(way.feed(NaN, 0, 0, 1, 0)).toBe(false);
  expect(way.feed(7.25, 0, 0, 1, 0)).toBe(true);
  expect([way.count, way.x(0), way.odo]).toEqual([1, 7.25, 2.25]);
  way.clear();
  expect([way.count, way.odo]).toEqual([0, 2.25]);
});

it("spaces the points of a way evenly and keeps both ends", () => {
  const bend = Array.from({ length: 15 }, (_, i) => ({ x: i < 8 ? i * i : 49, y: i, z: i < 8 ? 0 : i - 7 }));
  const out = new Float64Array(40);
  expect(resamplePath(bend, 12, out, 0.4)).toBe(12);
  expect([...out.slice(0, 3), ...out.slice(33, 36)]).toEqual([0, 0.4, 0, 49, 14.4, 7]);
  expect(resamplePath([bend[3], bend[3]], 12, out, 0.4)).toBe(1);
  expect(resamplePath([], 12, out, 0.4)).toBe(0);
});

/** Somebody on a road over hills, 2 m right of its middle. */
function rideHills(quality: QualityLevel) {
  const { route, field } = hillyLand("vineyard");
  const cheer = new CelebrationLayer(quality, { field });
  let [atM, time] = [1000, 0];
  const here = new Vector3();
  const ride = (seconds: number, speedMs = 10) => {
    for (const endS = time + seconds; time < endS - 0.001; time += 0.02) {
      atM += 0.02 * speedMs;
      const { x, z, dirX, dirZ, alt } = route.pointAt(atM);
      here.set(x - 2 * dirZ, alt + roadProfileHeight(2), z + 2 * dirX);
      cheer.update(0.02, time, here.x, here.y, here.z, dirX, dirZ, speedMs);
    }
  };
  const shown = (): Mesh[] => {
    const meshes: Mesh[] = [];
    cheer.group.traverseVisible((thing) => {
      if (thing instanceof Mesh) meshes.push(thing);
    });
    return meshes;
  };
  return { cheer, field, here, ride, shown, now: () => time };
}

it("lays its light on a climbing road, and none beside it", () => {
  const { cheer, field, here, ride, shown, now } = rideHills(2);
  ride(0.5);
  cheer.trail(0xffc83a, 4, 1, now());
  ride(1.5);
  cheer.pulse(here.x, here.y, here.z, 0xffc83a, 1, now());
  ride(0.3);
  const meshes = shown();
  expect(meshes).toHaveLength(2);
  for (const {
    geometry: { attributes, index, drawRange },
    position,
  } of meshes) {
    const corners = new Set(index!.array.slice(0, Math.min(index!.count, drawRange.count)));
    const lit = [...corners].filter((i) => (attributes.color as BufferAttribute).getW(i) > 0);
    expect(lit.length).toBeGreaterThan(100);
    for (const i of lit) {
      const corner = new Vector3().fromBufferAttribute(attributes.position, i).add(position);
      const { foot, nearD } = field.base(corner.x, corner.z);
      expect(nearD).toBeLessThan(5.6);
      const aboveM = corner.y - foot - roadProfileHeight(Math.min(nearD, 4.6));
      expect(aboveM).toBeGreaterThan(0.015);
      expect(aboveM).toBeLessThan(0.07);
    }
  }
});

it("shows no trail to who stands or when its time is over, and on plain machines one ring at a time", () => {
  const { cheer, here, ride, shown, now } = rideHills(0);
  cheer.trail(0xffc83a, 3, 1, now());
  ride(1, 1);
  expect(shown()).toHaveLength(0);
  ride(1);
  expect(shown()).toHaveLength(1);
  ride(1.05);
  expect(shown()).toHaveLength(0);
  for (let i = 0; i < 2; i++) {
    cheer.pulse(here.x, here.y, here.z, 0xffc83a, 1, now());
    ride(0.7);
    expect(shown()).toHaveLength(1);
  }
  ride(0.6);
  expect(shown()).toHaveLength(0);
});

it("leaves nothing behind, neither in frames nor in the end", () => {
  const { cheer, here, ride, now } = rideHills(2);
  const renderer = countingRenderer();
  const scene = new Scene().add(cheer.group);
  cheer.trail(0xffc83a, 1e6, 1, now());
  cheer.pulse(here.x, here.y, here.z, 0xffc83a, 1, now());
  cheer.path(
    [
      { x: 0, y: 0, z: 0 },
      { x: 70, y: 0, z: 0 },
    ],
    0x8fe9ff,
    now(),
  );
  ride(0.5);
  renderer.render(scene, new PerspectiveCamera());
  expect(renderer.info.render.calls).toBe(3);
  let [x, time] = [here.x, now()];
  expect(bytesPerCall(() => cheer.update(0.02, (time += 1e-6), (x += 0.1), 0, 0, 1, 0, 10))).toBeLessThan(400);
  cheer.dispose();
  expect(held(renderer)).toEqual({ geometries: 0, textures: 0, programs: 0 });
});

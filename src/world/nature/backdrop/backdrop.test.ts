import { Vector3 } from "three";
import { expect, it } from "vitest";
import { hillyLoop } from "../../../../tests/tools/hillyWorld";
import { RouteIndex } from "../../routes/routeIndex";
import { cityLook, themeIds, themePresets } from "../../routes/themes";
import { coastBackdrop } from "./coastBackdrop";
import { mountainGeometry, mountainSteepness } from "./mountainGeometry";
import { mountainRingAt, mountainRings, ringCrests } from "./mountainRings";

it.each([...themeIds.map((id) => [id, themePresets[id]] as const), ["the city", cityLook] as const])(
  "closes the rings of %s without a seam",
  (_, theme) => {
    const { attributes } = mountainGeometry(theme, 50, 0);
    expect(attributes.position.count).toBe(3 * 201 * 8);
    for (const ring of [0, 1, 2]) {
      for (let row = 0; row < 8; row++) {
        const [first, last] = [0, 200].map((step) => (ring * 201 + step) * 8 + row);
        for (const { array, itemSize } of Object.values(attributes)) {
          for (let k = 0; k < itemSize; k++)
            expect(array[first * itemSize + k]).toBeCloseTo(array[last * itemSize + k], 2);
        }
      }
    }
  },
);

it("is as steep as the theme's mountains", () => {
  expect([mountainSteepness(themePresets.farmland), mountainSteepness(themePresets.alpine)]).toEqual([0.34, 1]);
  expect(mountainGeometry(themePresets.alpine, 0, 1).attributes.position.count).toBe(3 * 421 * 13);
  expect(mountainRingAt([500, 1400], true, 7, 1)).toEqual(mountainRingAt([500, 1400], true, 2, 1));
});

it.each([0, 1] as const)("leaves no sky below mountains that one sees from a pass (detail %i)", (detail) => {
  const { position } = mountainGeometry(themePresets.alpine, 1000, detail).attributes;
  const eyeY = 1600;
  // The built land ends 910 m away, far down in the valley.
  const edge = (eyeY - 1000) / 910;
  const rows = detail === 1 ? 13 : 8;
  const feet = Array.from(
    { length: position.count / 3 / rows },
    (_, k) => (eyeY - position.getY(k * rows)) / Math.hypot(position.getX(k * rows), position.getZ(k * rows)),
  );
  expect(Math.min(...feet)).toBeGreaterThan(edge);
});

it("gives high crests shoulders, and leaves their height", () => {
  const steps = 420;
  for (const [i, ring] of mountainRings.entries()) {
    const crests = ringCrests([500, 1400], true, ring, steps);
    const stepM = (2 * Math.PI * ring.r) / steps;
    for (let k = 0; k < steps; k++) {
      expect(crests[k]).toBeGreaterThanOrEqual(
        mountainRingAt([500, 1400], true, i, (k / steps) * 2 * Math.PI).y - 0.01,
      );
      expect(Math.abs(crests[k + 1] - crests[k]) / stepM).toBeLessThan(2);
    }
    expect(Math.max(...crests)).toBeCloseTo(
      Math.max(
        ...Array.from({ length: steps }, (_, k) => mountainRingAt([500, 1400], true, i, (k / steps) * 2 * Math.PI).y),
      ),
      1,
    );
  }
});

it("finds the sea beside the road, and none inland or far off", () => {
  const route = hillyLoop();
  const extra = new Float32Array(route.count).fill(60);
  const world = { route, index: new RouteIndex(route), coast: { side: 1 as const, level: 0, depth: 6, extra } };
  const sea = coastBackdrop(world)!;
  const i = Math.floor(route.count / 3);
  const [x, z] = [route.xs[i], route.zs[i]];
  const along = new Vector3(route.xs[i + 1] - x, route.zs[i + 1] - z, 0).normalize();
  const found = sea(x, z, new Vector3());
  expect(found.z).toBeGreaterThan(0.7);
  expect(found.x * -along.y + found.y * along.x).toBeGreaterThan(0.7);
  expect(sea(1e6, 0, new Vector3(1, 1, 1))).toEqual(new Vector3());
  extra.fill(1200);
  expect(sea(x, z, new Vector3(1, 1, 1))).toEqual(new Vector3());
  expect(coastBackdrop({ ...world, coast: null })).toBeUndefined();
});

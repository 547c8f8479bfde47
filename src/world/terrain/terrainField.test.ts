import { expect, it } from "vitest";
import { hillyLoop, plainGround } from "../../../tests/tools/hillyWorld";
import type { CoastProfile, FieldOptions, RiverShape } from "../records";
import { besideRoute } from "../routes/besideRoute";
import { RoutePath } from "../routes/routePath";
import { cityLook, themeIds } from "../routes/themes";
import { TerrainField } from "./terrainField";

const loop = hillyLoop();
const places = Array.from({ length: 300 }, (_, n) => besideRoute(loop, n * 33.4, ((n * 37) % 900) - 450));

/** Crosses the road 700 m from its start. */
function crossingRiver(): RiverShape {
  const middle = loop.pointAt(700);
  const at = (along: number) => [middle.x + along * Math.cos(0.4), middle.z + along * Math.sin(0.4)] as const;
  return { points: [at(-900), at(-300), at(0), at(300), at(900)], width: 14, depth: 5, bank: 0.4 };
}

/** Sea beside the first half of the loop, on its outer side. */
function sea(level: number, landM = 60): CoastProfile {
  return {
    side: -1,
    level,
    depth: 12,
    extra: Float32Array.from({ length: loop.count }, (_, k) => (k * 2 < loop.count ? landM : 1200)),
  };
}

it.each(themeIds)("on a road of the theme %s the ground lies 0.3 m below it", (theme) => {
  const field = new TerrainField(loop, plainGround(theme, { coast: theme === "coast" ? sea(90) : undefined }));
  for (let at = 0; at < loop.length; at += 97) {
    for (const lateral of [0, 4.6]) {
      const { x, z, alt } = besideRoute(loop, at, lateral);
      expect(field.heightAt(x, z)).toBeCloseTo(alt - 0.3, 1);
    }
  }
});

it("a second ride has the ground of the first, though something was asked before the side roads were known", () => {
  const link = new RoutePath({
    id: "link",
    loop: false,
    elevation: [
      [0, 100],
      [1, 160],
    ],
    path: { type: "turtle", start: [loop.xs[0], loop.zs[0]], heading: 200, steps: [{ len: 1500 }] },
  });
  const options = plainGround("hills", {
    rivers: [crossingRiver()],
    ponds: [{ x: link.xs[300] + 60, z: link.zs[300], r: 20, depth: 2 }],
  });
  const asked = new TerrainField(loop, options);
  const alone = places.map(({ x, z }) => asked.heightAt(x, z));
  const alonePond = asked.pondLevel(0);
  asked.addRoads([link]);
  const fresh = new TerrainField(loop, options);
  fresh.addRoads([link]);
  const heights = places.map(({ x, z }) => fresh.heightAt(x, z));
  expect(places.map(({ x, z }) => asked.heightAt(x, z))).toEqual(heights);
  expect(asked.riverPath(0)).toEqual(fresh.riverPath(0));
  expect(asked.pondLevel(0)).toBe(fresh.pondLevel(0));
  expect([heights.some((h, n) => Math.abs(h - alone[n]) > 1), Math.abs(asked.pondLevel(0) - alonePond) > 1]).toEqual([
    true,
    true,
  ]);
  expect(fresh.near(link.xs[400], link.zs[400])).toMatchObject({ road: 1, d: 0, footAlt: link.alts[400] });
});

it("has no steps beside hairpins, where roads of different heights meet", () => {
  const bends = new RoutePath({
    id: "bends",
    loop: false,
    elevation: [
      [0, 100],
      [1, 200],
    ],
    path: {
      type: "turtle",
      start: [0, 0],
      heading: 30,
      steps: [0, 1, 2, 3].flatMap((n) => [{ len: 300 }, { len: 150, turn: n % 2 ? 180 : -180 }]),
    },
  });
  const field = new TerrainField(bends, plainGround("lake"));
  let steepest = 0;
  for (let x = -60; x < 400; x += 0.25) {
    for (let z = -400; z < 200; z += 35) {
      const foot = field.near(x, z);
      // Nearer places are left out: halfway between two near legs, the higher one keeps a wall.
      if (foot && foot.d > 30)
        steepest = Math.max(steepest, Math.abs(field.heightAt(x + 0.25, z) - field.heightAt(x, z)));
    }
  }
  expect(steepest).toBeGreaterThan(0.05);
  expect(steepest).toBeLessThan(0.35);
});

it("the shore runs on where a side road still shares the main one", () => {
  const [xs, zs, alts] = [loop.xs, loop.zs, loop.alts].map((samples) => samples.slice(100, 200));
  const field = new TerrainField(loop, plainGround("coast", { coast: sea(80, 10) }));
  const shore = Array.from({ length: 200 }, (_, n) => besideRoute(loop, 200 + n, -60));
  const alone = shore.map(({ x, z }) => field.heightAt(x, z));
  field.addRoads([new RoutePath({ id: "link", loop: false, ds: loop.ds, xs, zs, alts })]);
  shore.forEach(({ x, z }, n) => expect(field.heightAt(x, z)).toBeCloseTo(alone[n], 1));
});

it("tells where water stands, and how high", () => {
  const lake = { x: 600, z: 0, r: 300, depth: 8, level: 97 };
  const pond = { x: 0, z: 900, r: 20, depth: 2 };
  const field = new TerrainField(
    loop,
    plainGround("lake", { lakes: [lake], ponds: [pond], rivers: [crossingRiver()] }),
  );
  const at = (share: number) => field.waterAt(600 - share * 300, 0);
  expect([at(0), at(1.24), at(1.3)]).toEqual([97, 97, undefined]);
  expect([field.heightAt(600, 0) < 97 - 0.6 * 8, field.heightAt(600 - 1.24 * 300, 0) > 97]).toEqual([true, true]);
  expect(field.waterAt(35, 900)).toBe(field.pondLevel(0));
  expect(field.heightAt(0, 900)).toBeCloseTo(field.pondLevel(0) - 2, 1);
  expect(field.waterAt(37, 900)).toBeUndefined();
  const { x, z } = loop.pointAt(700);
  expect(field.waterAt(x, z)).toBeUndefined();
  expect(field.riverClear(x, z)).toBeCloseTo(-7, 1);
  expect([field.riverAt(0, 0), field.riverClear(0, 0)]).toEqual([undefined, Infinity]);
});

it("a river flows down all its way, below its banks and below the road", () => {
  const field = new TerrainField(loop, plainGround("alpine", { rivers: [crossingRiver()] }));
  const { xs, zs, alts } = field.riverPath(0);
  const isDown = alts[0] > alts[alts.length - 1];
  const rises = Array.from(alts)
    .slice(1)
    .map((alt, k) => (isDown ? alt - alts[k] : alts[k] - alt));
  // The river may only rise where it would lie too deep, far from the road.
  expect(rises.filter((rise) => rise > 0.05).length / rises.length).toBeLessThan(0.2);
  xs.forEach((x, k) => expect(field.heightAt(x, zs[k])).toBeLessThan(alts[k] - 1));
  const { x, z, alt } = loop.pointAt(700);
  expect(field.riverAt(x, z)!.alt).toBeLessThan(alt - 4);
});

it.each([
  { shore: "high land breaks off", level: 40, steepest: [1.2, 6] },
  { shore: "low land runs out into a beach", level: 94, steepest: [0.02, 0.6] },
])("at the sea $shore", ({ level, steepest }) => {
  const field = new TerrainField(loop, plainGround("coast", { coast: sea(level) }));
  const heights = Array.from({ length: 200 }, (_, lateral) => besideRoute(loop, 300, -lateral)).map(({ x, z }) =>
    field.heightAt(x, z),
  );
  const slope = Math.max(...heights.slice(1).map((h, k) => heights[k] - h));
  expect(slope).toBeGreaterThan(steepest[0]);
  expect(slope).toBeLessThan(steepest[1]);
  expect(heights[0]).toBeGreaterThan(level + 5);
  expect(heights[199]).toBeLessThan(level - 8);
});

it("the sea reaches 3 km out, and only on its side", () => {
  const field = new TerrainField(loop, plainGround("coast", { coast: sea(94) }));
  const waterAt = (at: number, lateral: number) => {
    const { x, z } = besideRoute(loop, at, lateral);
    return field.waterAt(x, z);
  };
  expect([
    waterAt(2500, -2500),
    waterAt(2500, -200),
    waterAt(2500, 200),
    waterAt(2500, 1400),
    waterAt(7500, -2500),
  ]).toEqual([94, 94, undefined, undefined, undefined]);
});

it("a tunnel leads through a hill, and its road stays free", () => {
  const steps = [
    { len: 1000, turn: 36 },
    { len: 300, turn: 10.8, tunnel: true },
    { len: 8700, turn: 313.2 },
  ];
  const tunnel = hillyLoop({ path: { type: "turtle", start: [10_000 / 2 / Math.PI, 0], heading: 90, steps } });
  const [through, without] = [tunnel, loop].map((route) => new TerrainField(route, plainGround("hills")));
  const hillM = (at: number, lateral: number) => {
    const { x, z } = besideRoute(tunnel, at, lateral);
    return through.heightAt(x, z) - without.heightAt(x, z);
  };
  expect(hillM(1150, 60)).toBeGreaterThan(25);
  expect(hillM(1150, -60)).toBeGreaterThan(25);
  expect([hillM(1150, 0), hillM(1150, 12), hillM(800, 60), hillM(1500, 60)].map(Math.abs).every((m) => m < 0.1)).toBe(
    true,
  );
});

it("a lake around the whole world fills the loop, but for its islands", () => {
  const options: Partial<FieldOptions> = {
    lake: { level: 90, depth: 10, shore: 60 },
    islands: [{ x: 300, z: 0, r: 80, h: 9 }],
  };
  const field = new TerrainField(loop, plainGround("lake", options));
  expect([field.heightAt(0, 0) < 84, field.heightAt(300, 0) > 96, field.heightAt(2500, 0) > 90]).toEqual([
    true,
    true,
    true,
  ]);
  expect([field.waterAt(0, 0), field.waterAt(5000, 0)]).toEqual([90, 90]);
  const left = { len: 2500, turn: -90 };
  const mirrored = hillyLoop({
    path: { type: "turtle", start: [1592, 0], heading: -90, steps: [left, left, left, left] },
  });
  expect([field.insideSide, new TerrainField(mirrored, plainGround("lake", options)).insideSide]).toEqual([1, -1]);
  expect(new TerrainField(mirrored, plainGround("lake", options)).heightAt(0, 0)).toBeLessThan(84);
});

it("an almost flat city stays so", () => {
  const field = new TerrainField(
    hillyLoop({
      elevation: [
        [0, 50],
        [0.5, 51],
      ],
    }),
    plainGround("lake", { shape: cityLook.shape }),
  );
  const heights = places.map(({ x, z }) => field.heightAt(x, z));
  expect(field.landform).toBeUndefined();
  expect(Math.max(...heights) - Math.min(...heights)).toBeLessThan(4);
});

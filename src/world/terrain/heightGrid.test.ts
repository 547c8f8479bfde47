import { expect, it } from "vitest";
import { bytesPerCall } from "../../../tests/tools/bytesPerCall";
import { hillyLoop, plainGround } from "../../../tests/tools/hillyWorld";
import { besideRoute } from "../routes/besideRoute";
import { RoutePath } from "../routes/routePath";
import { cityLook } from "../routes/themes";
import { BridgeSpans } from "./bridgeSpans";
import { HeightGrid, isFlipped } from "./heightGrid";
import { TerrainField } from "./terrainField";

const loop = hillyLoop();
const field = new TerrainField(loop, plainGround("alpine"));
const grid = new HeightGrid(field, 7);

it("follows the ground: exactly at its nodes, straight between them, without a step on a cell's cut", () => {
  for (let n = 0; n < 300; n++) {
    const ci = ((n * 7) % 400) - 200;
    const cj = ((n * 13) % 390) - 195;
    const [x, z] = [ci * 8, cj * 8];
    expect(grid.heightAt(x, z)).toBe(Math.fround(field.sample(x, z, 8).h));
    const ends = isFlipped(ci, cj, 7)
      ? [grid.heightAt(x + 8, z), grid.heightAt(x, z + 8)]
      : [grid.heightAt(x, z), grid.heightAt(x + 8, z + 8)];
    expect(grid.heightAt(x + 4, z + 4)).toBeCloseTo((ends[0] + ends[1]) / 2, 4);
    // Within one triangle the slope is that of the heights.
    const [u, v] = isFlipped(ci, cj, 7) ? [1, 2] : [5, 2];
    const rise = [grid.heightAt(x + u + 1, z + v), grid.heightAt(x + u, z + v + 1)].map(
      (h) => h - grid.heightAt(x + u, z + v),
    );
    expect(grid.slopeAt(x + u, z + v)).toBeCloseTo(Math.hypot(...rise), 4);
  }
  expect(Array.from({ length: 1000 }, (_, n) => isFlipped(n, -n, 7)).filter(Boolean).length / 1000).toBeCloseTo(0.5, 1);
});

it("knows the way to the road to the centimetre where houses and vines stand", () => {
  for (const lateral of [0.5, 4.6, 8.6, -10.6, 31]) {
    for (let at = 0; at < loop.length; at += 371) {
      const { x, z } = besideRoute(loop, at, lateral);
      expect(Math.abs(grid.dRoadAt(x, z) - Math.abs(lateral))).toBeLessThan(lateral === 0.5 ? 0.6 : 0.06);
    }
  }
  const { x, z } = besideRoute(loop, 50, -400);
  expect(Math.abs(grid.dRoadAt(x, z) - 400)).toBeLessThan(5);
});

it("no ground comes through a road, however coarse the grid", () => {
  for (let at = 0; at < loop.length; at += 13) {
    for (const lateral of [-5.6, 0, 5.6]) {
      const { x, z, alt } = besideRoute(loop, at, lateral);
      expect(grid.heightAt(x, z)).toBeLessThan(alt - 0.1);
    }
  }
});

it("answers in known blocks without leaving records behind", () => {
  const near = besideRoute(loop, 0, 9);
  let away = 0;
  const next = () => near.z + (away = (away + 0.37) % 60);
  // Numbers on their way between functions take 16 bytes each; a record would add 100 to them.
  expect(
    bytesPerCall(() => {
      grid.heightAt(near.x, next());
    }),
  ).toBeLessThan(160);
  expect(
    bytesPerCall(() => {
      grid.slopeAt(near.x, next());
    }),
  ).toBeLessThan(160);
  expect(
    bytesPerCall(() => {
      grid.dRoadAt(near.x, next());
    }),
  ).toBeLessThan(160);
  expect(
    bytesPerCall(() => {
      grid.lakeAt(near.x, next());
    }),
  ).toBeLessThan(160);
});

it("joins two bridges that are up to three samples apart", () => {
  const straight = new RoutePath({
    id: "straight",
    loop: false,
    ds: 2,
    xs: Float64Array.from({ length: 400 }, (_, k) => 2 * k),
    zs: new Float64Array(400),
    alts: new Float64Array(400).fill(50),
  });
  const joined = new Map<number, number>();
  for (let apart = 50; apart < 90; apart += 0.5) {
    const ponds = [300, 300 + apart].map((x) => ({ x, z: 0, r: 8, depth: 4 }));
    const spans = new BridgeSpans(
      straight,
      new TerrainField(straight, plainGround("lake", { shape: cityLook.shape, ponds })),
      4.6,
    );
    const raised = Array.from({ length: straight.count }, (_, k) => k).filter((k) => spans.isUnder(k));
    const between = Math.max(...raised.slice(1).map((k, n) => k - raised[n] - 1));
    const found = spans.spansIn(0, straight.length);
    joined.set(between, found.length);
    expect([found[0][0], found[found.length - 1][1]]).toEqual([2 * raised[0] - 6, 2 * raised[raised.length - 1] + 6]);
    // Asked for its end only, the first span still has its true start.
    expect(spans.spansIn(found[0][1] - 1, found[0][1])[0]).toEqual(found[0]);
  }
  expect([0, 3, 4, 6].map((between) => joined.get(between))).toEqual([1, 1, 2, 2]);
  expect(new BridgeSpans(loop, field, 4.6).spansIn(0, loop.length)).toEqual([]);
});

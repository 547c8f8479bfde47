import { expect, it } from "vitest";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { routeEntryById } from "../../routes/catalog";
import { routePlace } from "../../routes/routePlace";
import { routeLandmarks } from "../../scenery/landmarks/siting/routeLandmarks";
import { hillPoints, leaningHills } from "./leaningHills";

const world = buildWorldLayout(routeEntryById("falkenjoch-runde")!);
const hills = leaningHills(world);
const surfaceOf = ([hill]: typeof hills, atM: number) => {
  const row = hill.rows.toSorted((one, other) => Math.abs(one.distanceM - atM) - Math.abs(other.distanceM - atM))[0];
  const points = hillPoints(world, hill.side, row);
  return { points, road: world.route.pointAt(world.route.wrap(row.distanceM)) };
};

it("leans earth on the gallery's back as high as its roof, and none on the road", () => {
  const gallery = routeLandmarks(world.def.id, world).find(({ kind }) => kind === "lawinengalerie")!;
  const hill = hills.filter(({ rows }) => rows.some(({ distanceM }) => distanceM === gallery.at));
  const { points, road } = surfaceOf(hill, gallery.at);
  const atWall = points[hill[0].side > 0 ? 0 : points.length - 1];
  expect(atWall.y - road.alt).toBeCloseTo(8, 1);
  for (const { rows, side } of hills) {
    for (const row of rows) {
      for (const { x, z } of hillPoints(world, side, row)) expect(world.field.near(x, z)?.d ?? 80).toBeGreaterThan(7);
    }
  }
});

it("lets a hill run out into the land along the road and away from it", () => {
  expect(hills).toHaveLength(5);
  for (const { side, rows } of hills) {
    const isLastAtPortal = rows[0].heightAt(0) > 0;
    const far = isLastAtPortal ? rows.at(-1)! : rows[0];
    const above = hillPoints(world, side, far).map(({ x, y, z, buriedM }) => y - buriedM - world.field.heightAt(x, z));
    expect(above.filter((height) => height < 0.3).length).toBeGreaterThan(above.length / 2);
    for (const row of rows) {
      const edge = hillPoints(world, side, row).at(side > 0 ? -1 : 0)!;
      expect(edge.y - edge.buriedM).toBeLessThan(world.field.heightAt(edge.x, edge.z));
    }
  }
});

it("keeps the hill behind the walls at a gallery's ends", () => {
  const { at, path = [], p = {} } = routeLandmarks(world.def.id, world).find(({ kind }) => kind === "lawinengalerie")!;
  const { side, rows } = hills.find((hill) => hill.rows.some(({ distanceM }) => distanceM === at))!;
  const endM = 2 * (path.length - 1);
  const wallM = 0.8;
  const before = rows
    .flatMap((row) => hillPoints(world, side, row))
    .filter(({ x, y, z }) => {
      const place = routePlace(world, x, z)!;
      return (
        Math.abs(place.d - at) > endM + wallM && Math.abs(place.lat) < p.w! + 4.8 && y > world.route.altAt(place.d) + 1
      );
    });
  expect(before).toEqual([]);
});

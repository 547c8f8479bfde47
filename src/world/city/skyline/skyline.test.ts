import { expect, it } from "vitest";
import { whole } from "../../../core/steps";
import { isClearOf } from "../../landscape/groundUse";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { routeEntryById } from "../../routes/catalog";
import { standingBlocks } from "../houses/backgroundBlocks";
import { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { cableKeepouts } from "../sites/cableLine";
import { cityReserves } from "../sites/cityReserves";
import { buildSkylineBlocks, groundPlan, planSkyline, skylineSpecs } from "./skylineBlocks";

const city = buildWorldLayout(routeEntryById("domrunde")!);
const never = () => false;

it("the far bank has as many houses as ever", () => {
  const count = (i: number) =>
    whole(
      buildSkylineBlocks(
        city,
        city.field.heightAt.bind(city.field),
        never,
        skylineSpecs[i],
        new ColorMeshBuilder(),
        false,
      ),
    );
  expect([count(0), count(1)]).toEqual([859, 500]);
});

it.each(skylineSpecs)(
  "$name: plain machines leave out a third of the houses, and each that stands is the same",
  (spec) => {
    const [all, some] = [false, true].map((low) =>
      whole(planSkyline(city, spec, never, low)).map((house) => JSON.stringify(house)),
    );
    expect(some.filter((house) => !all.includes(house))).toEqual([]);
    expect(some.length / all.length).toBeCloseTo(0.64, 2);
  },
);

it("no house of the far bank hangs over its slope", () => {
  const heightAt = city.grid.heightAt.bind(city.grid);
  for (const spec of skylineSpecs) {
    const builder = new ColorMeshBuilder();
    whole(buildSkylineBlocks(city, heightAt, never, spec, builder, false));
    const { position } = builder.toGeometry(false).attributes;
    const depths = new Map<string, number>();
    for (let i = 0; i < position.count; i++) {
      const [x, y, z] = [position.getX(i), position.getY(i), position.getZ(i)];
      const corner = `${x.toFixed(1)} ${z.toFixed(1)}`;
      depths.set(corner, Math.max(depths.get(corner) ?? -Infinity, heightAt(x, z) - y));
    }
    const corners = whole(planSkyline(city, spec, never, false))
      .filter(({ kind }) => kind !== "church")
      .flatMap(groundPlan);
    expect(corners.length).toBeGreaterThan(1900);
    expect(corners.filter(([x, z]) => !((depths.get(`${x.toFixed(1)} ${z.toFixed(1)}`) ?? 1) > 0.2))).toEqual([]);
  }
});

it("no house of the far bank stands in the cable car's station", () => {
  const houses = [true, false]
    .flatMap((low) => whole(planSkyline(city, skylineSpecs[1], never, low)))
    .filter((house) => house.kind !== "church");
  const roofM = 12;
  const inside = houses.filter(({ x, z, w, d }) =>
    cableKeepouts(city).some(
      (station) => Math.abs(x - station.x) < w / 2 + roofM && Math.abs(z - station.z) < d / 2 + roofM,
    ),
  );
  expect(inside).toEqual([]);
  expect(Math.min(...houses.map(({ w }) => w))).toBeGreaterThan(9);
});

it("no house of the far bank stands in a church", () => {
  const kept = cityReserves(city).filter(({ ohneHaeuser }) => ohneHaeuser);
  const houses = skylineSpecs.flatMap((spec) => whole(planSkyline(city, spec, never, false)));
  expect(houses.filter((house) => !isClearOf(kept, house, 0)).map(({ x, z }) => [x, z])).toEqual([]);
});

it("neighbouring sections agree about the houses between them, and none overlap", () => {
  const blocks = city.sections.slice(0, 3).flatMap((section) => whole(standingBlocks(city, section, never)));
  expect(blocks.length).toBeGreaterThan(100);
  expect(new Set(blocks.map(({ key }) => key)).size).toBe(blocks.length);
  const overlaps = blocks.filter((p, i) => blocks.slice(i + 1).some((q) => Math.hypot(p.x - q.x, p.z - q.z) < 14));
  expect(overlaps).toEqual([]);
});

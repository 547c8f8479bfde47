import { expect, it } from "vitest";
import { whole } from "../../../core/steps";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { routeEntryById } from "../../routes/catalog";
import { standingBlocks } from "../houses/backgroundBlocks";
import { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { cableKeepouts } from "../sites/cableLine";
import { buildSkylineBlocks, planSkyline, skylineSpecs } from "./skylineBlocks";

const city = buildWorldLayout(routeEntryById("domrunde")!);
const never = () => false;

it("the far bank has as many houses as ever", () => {
  const count = (i: number) => whole(buildSkylineBlocks(city, city.field.heightAt.bind(city.field), never, skylineSpecs[i], new ColorMeshBuilder(), false));
  expect([count(0), count(1)]).toEqual([859, 505]);
});

it("no house of the far bank stands in the cable car's station", () => {
  const houses = [true, false].flatMap((low) => whole(planSkyline(city, skylineSpecs[1], never, low))).filter((house) => house.kind !== "church");
  const roofM = 12;
  const inside = houses.filter(({ x, z, w, d }) => cableKeepouts(city).some((station) => Math.abs(x - station.x) < w / 2 + roofM && Math.abs(z - station.z) < d / 2 + roofM));
  expect(inside).toEqual([]);
  expect(Math.min(...houses.map(({ w }) => w))).toBeGreaterThan(9);
});

it("neighbouring sections agree about the houses between them, and none overlap", () => {
  const blocks = city.sections.slice(0, 3).flatMap((section) => whole(standingBlocks(city, section, never)));
  expect(blocks.length).toBeGreaterThan(100);
  expect(new Set(blocks.map(({ key }) => key)).size).toBe(blocks.length);
  const overlaps = blocks.filter((p, i) => blocks.slice(i + 1).some((q) => Math.hypot(p.x - q.x, p.z - q.z) < 14));
  expect(overlaps).toEqual([]);
});

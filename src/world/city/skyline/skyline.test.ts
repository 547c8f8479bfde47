import { expect, it } from "vitest";
import { whole } from "../../../core/steps";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { routeEntryById } from "../../routes/catalog";
import { standingBlocks } from "../houses/backgroundBlocks";
import { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { buildSkylineBlocks, skylineSpecs } from "./skylineBlocks";

const city = buildWorldLayout(routeEntryById("domrunde")!);
const never = () => false;

it("the far bank has as many houses as ever", () => {
  const count = (i: number) => whole(buildSkylineBlocks(city, city.field.heightAt.bind(city.field), never, skylineSpecs[i], new ColorMeshBuilder(), false));
  expect([count(0), count(1)]).toEqual([859, 505]);
});

it("neighbouring sections agree about the houses between them, and none overlap", () => {
  const blocks = city.sections.slice(0, 3).flatMap((section) => whole(standingBlocks(city, section, never)));
  expect(blocks.length).toBeGreaterThan(100);
  expect(new Set(blocks.map(({ key }) => key)).size).toBe(blocks.length);
  const overlaps = blocks.filter((p, i) => blocks.slice(i + 1).some((q) => Math.hypot(p.x - q.x, p.z - q.z) < 14));
  expect(overlaps).toEqual([]);
});

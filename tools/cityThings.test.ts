import { expect, it } from "vitest";
import { whole } from "../src/core/steps";
import { ColorMeshBuilder } from "../src/world/city/mesh/colorMeshBuilder";
import { streetMouths } from "../src/world/city/sites/houseGaps";
import { streetBlocks } from "../src/world/city/sites/streetBlocks";
import { ensureTramLines } from "../src/world/city/sites/tramLines";
import { buildStreetLife } from "../src/world/city/street/buildStreetLife";
import { CityDetailChunks } from "../src/world/city/street/cityDetailChunks";
import { buildWorldLayout } from "../src/world/landscape/worldLayout";
import { besideRoute } from "../src/world/routes/besideRoute";
import { routeEntryById } from "../src/world/routes/catalog";
import { Surfaces } from "./streetFloor";

it("no kerb lies across the mouth of a side street", () => {
  const world = buildWorldLayout(routeEntryById("domrunde")!);
  const { route, sections } = world;
  for (const { i } of sections) whole(ensureTramLines(world, i));
  const heightAt = (x: number, z: number) => world.grid.heightAt(x, z);
  const upM = sections.flatMap((section) => {
    const walk = new ColorMeshBuilder();
    const out = { walk, chunks: new CityDetailChunks(world, section), trees: [], lamps: [], oldLamps: [] };
    whole(
      buildStreetLife(
        world,
        section,
        heightAt,
        out,
        streetBlocks(world, section.a - 120, section.b + 120),
        () => false,
      ),
    );
    const paving = new Surfaces(walk, route.pointAt(section.a));
    return streetMouths(world, section.i).flatMap(({ side, from, to }) =>
      [0.1, 0.5, 0.9].map((share) => {
        const { x, z, alt } = besideRoute(route, from + share * (to - from), 5.3 * side);
        return Math.max(...paving.at(x, z)) - alt;
      }),
    );
  });
  expect(upM.length).toBeGreaterThan(100);
  // The stone below is 2 cm lower than the road.
  expect(Math.min(...upM)).toBeGreaterThan(-0.005);
  expect(Math.max(...upM)).toBeLessThan(0.05);
});

import type { BufferGeometry } from "three";
import { expect, it } from "vitest";
import { whole } from "../../../core/steps";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { routeEntryById } from "../../routes/catalog";
import { apartAlong } from "../../routes/loopDistance";
import { routePlace } from "../../routes/routePlace";
import { villageHomes } from "../../scenery/villages/homes";
import { streetBenches } from "../../scenery/villages/streetBenches";
import { groundMix } from "../../terrain/tiles/groundMix";
import type { RoadKit } from "../roadKit";
import { roadStyle } from "../roadStyles";
import { roadsideHeight } from "./profiles";
import { roadSection } from "./roadSection";
import type { SectionMeshes } from "./sectionMeshes";
import { addSnowBank } from "./snowBank";

it("leaves a village's footpaths, drives and benches free of ploughed snow, on both sides", () => {
  const world = buildWorldLayout(routeEntryById("raureif")!);
  const { route } = world;
  const section = roadSection({ world, from: 0, to: 120, isCity: false, style: roadStyle("land") });
  const land = groundMix(60);
  for (let k = 0; k < 60; k++) land.aMix[4 * k + 3] = 1;
  const strips: BufferGeometry[] = [];
  const meshes = {
    add: (strip: BufferGeometry) => {
      strips.push(strip);
    },
  } as unknown as SectionMeshes;
  for (const side of [-1, 1] as const) whole(addSnowBank(section, {} as RoadKit, meshes, [20, 120], side, land));
  const cleared = [...villageHomes(world, 0).lanes, ...streetBenches(world, 0)];
  const snow = strips.flatMap(({ attributes: { position } }) =>
    Array.from({ length: position.count }, (_, i) => {
      const [x, z] = [position.getX(i) + section.start.x, position.getZ(i) + section.start.z];
      const { d, lat } = routePlace(world, x, z)!;
      const isCleared = cleared.some(({ side, atM }) => side * lat > 0 && apartAlong(route, atM, d) < 1.3);
      return { lat, isCleared, highM: position.getY(i) - route.altAt(d) - roadsideHeight(lat) };
    }),
  );
  const highest = (of: typeof snow) => Math.max(...of.map(({ highM }) => highM));
  for (const side of [-1, 1]) {
    const bank = snow.filter(({ lat }) => lat * side > 0);
    expect(highest(bank)).toBeGreaterThan(0.3);
    expect(highest(bank.filter(({ lat }) => Math.abs(lat) > 6))).toBeLessThan(0.02);
    expect(highest(bank.filter(({ isCleared }) => isCleared))).toBeLessThan(0.02);
  }
});

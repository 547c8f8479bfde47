import { whole } from "../src/core/steps";
import type { WorldLayout } from "../src/world/records";
import { standingBlocks } from "../src/world/city/houses/backgroundBlocks";
import { ColorMeshBuilder } from "../src/world/city/mesh/colorMeshBuilder";
import type { InstancePlacement } from "../src/world/city/placements";
import { streetBlocks } from "../src/world/city/section/fronts";
import { ensureTramLines } from "../src/world/city/sites/tramLines";
import { planSkyline, skylineSpecs } from "../src/world/city/skyline/skylineBlocks";
import { buildStreetLife } from "../src/world/city/street/buildStreetLife";
import { CityDetailChunks } from "../src/world/city/street/cityDetailChunks";
import type { StreetLifeOut } from "../src/world/city/street/streetLifeContext";
import type { DecorThing } from "./routeDecor";

const never = () => false;
/** Nothing stands nearer to a road's middle. */
const roadM = 5.7;

/** All that stands beside the city's road, with what is wrong about its place. */
export function cityThings(world: WorldLayout, heightAt: (x: number, z: number) => number): DecorThing[] {
  const { grid, field, route } = world;
  if (!world.def.city) return [];
  const thing = (name: string, kind: string, { x, z }: { x: number; z: number }, r = 0, y = heightAt(x, z)): DecorThing => ({
    name, kind, x, y, z, yaw: 0, scale: 1, atM: Math.max(0, field.nearestIdx(x, z)) * route.ds,
    faults: [
      grid.dRoadAt(x, z) < roadM + r && "on a road", (field.waterAt(x, z) !== undefined || field.riverClear(x, z) < r) && "in water",
      Math.abs(y - heightAt(x, z)) > 2 && "in the air or in the ground",
    ].filter((fault) => fault !== false),
  });
  for (const { i } of world.sections) whole(ensureTramLines(world, i));
  const streets = world.sections.flatMap((section) => {
    const out: StreetLifeOut = { walk: new ColorMeshBuilder(), chunks: new CityDetailChunks(world, section), trees: [], lamps: [], oldLamps: [] };
    whole(buildStreetLife(world, section, heightAt, out, streetBlocks(world, section.a - 120, section.b + 120), never));
    const all = (name: string, kind: string, list: readonly InstancePlacement[], r?: number) => list.map((one) => thing(name, kind, one, r, one.y));
    return [
      ...all("tree", "tree", out.trees, 0.3), ...all("lamp", "lamp", [...out.lamps, ...out.oldLamps], 0.1),
      ...out.chunks.list.flatMap(({ stand, coat, sit, chat }) => all("person", "person", [...stand, ...coat, ...sit, ...chat], 0.2)),
      ...whole(standingBlocks(world, section, never)).map((block) => thing("house behind the street", "house", block, Math.min(block.w, block.d) / 2)),
    ];
  });
  const skyline = skylineSpecs.flatMap((spec) => whole(planSkyline(world, spec, never, false))).map((building) => thing("house across the river", "house", building, 8));
  return [...streets, ...skyline];
}

import { Group } from "three";
import { boxModels } from "../tests/tools/boxModels";
import { StepRunner } from "../src/core/steps";
import type { WorldLayout } from "../src/world/records";
import { lookupCatalogEntry } from "../src/world/scenery/catalog/sceneryCatalog";
import { DecorKit } from "../src/world/scenery/decor/decorKit";
import { eggSink } from "../src/world/scenery/decor/eggSink";
import { placeDecor } from "../src/world/scenery/decor/placeDecor";
import type { Placed } from "../src/world/scenery/placement/placed";
import { SectionPlacer } from "../src/world/scenery/placement/sectionPlacer";
import { groundBeside } from "../src/world/view/scenery/groundBeside";

/** Something beside the road, as if every model had its file. */
export interface DecorThing extends Placed {
  kind: string;
  /** Route distance. */
  atM: number;
  /** What is wrong with its place. */
  faults: readonly string[];
}

const asphaltM = 4.6;
/** What stands nearer to a road than this may still reach over it from above. */
const overheadM = 3;
const floats = /boat|buoy|jetty|pier|badeinsel|duck|swan|seal|kanu|kajak|wrack/;
const flies = /eagle|buzzard|gull|ballon/;

export function routeDecor(world: WorldLayout): DecorThing[] {
  const { route, grid, field } = world;
  if (world.def.city) return [];
  const kit = new DecorKit({ models: boxModels() });
  const groundAt = groundBeside(world, (x, z) => grid.heightAt(x, z));
  const all = world.sections.flatMap((section) => {
    const placer = new SectionPlacer({ world, groundAt, shelf: kit, isLow: false }, section);
    new StepRunner(placeDecor(placer, eggSink(new Group()), kit)).runUntil(Infinity);
    return [...placer.placed, ...placer.afloat, ...placer.animals, ...placer.people];
  });
  const reachOf = ({ name, scale }: Placed) => {
    const size = kit.size(name)!;
    return Math.min(size.x, size.z) / 2 * (typeof scale === "number" ? scale : Math.max(scale[0], scale[2]));
  };
  const things = all.map((thing): DecorThing => {
    const { name, x, y, z } = thing;
    const ground = groundAt(x, z);
    const faults = [
      grid.dRoadAt(x, z) - reachOf(thing) < asphaltM && kit.size(name)!.y < overheadM && "on a road",
      !floats.test(name) && !flies.test(name) && ground < (field.waterAt(x, z) ?? -Infinity) && "in water",
      !floats.test(name) && !flies.test(name) && y > ground + 0.6 + reachOf(thing) && "in the air",
    ].filter((fault) => fault !== false);
    return { ...thing, kind: lookupCatalogEntry(name)?.category ?? "prop", atM: Math.max(0, field.nearestIdx(x, z)) * route.ds, faults };
  });
  const isAbove = (thing: Placed, that: Placed) => thing.y > that.y + Math.min(2, 0.75 * kit.size(that.name)!.y);
  return things.map((thing, i) => {
    const other = things.find((that, k) => k < i && Math.hypot(that.x - thing.x, that.z - thing.z) < 0.8 * (reachOf(that) + reachOf(thing)) && !isAbove(thing, that) && !isAbove(that, thing));
    return other ? { ...thing, faults: [...thing.faults, `inside ${other.name}`] } : thing;
  });
}

/** How many there are of each, and what stands where it can't. */
export function decorReport(things: readonly DecorThing[]): string[] {
  const counts = new Map<string, number>();
  for (const { name } of things) counts.set(name, (counts.get(name) ?? 0) + 1);
  const most = [...counts].toSorted((a, b) => b[1] - a[1]).map(([name, count]) => `${count} ${name}`);
  return [
    `  beside the road: ${most.join(", ") || "-"}`,
    ...things.flatMap(({ name, atM, faults }) => faults.map((fault) => `  ${name} at km ${(atM / 1000).toFixed(2)} stands ${fault}`)),
  ];
}

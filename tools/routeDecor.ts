import { Group } from "three";
import { boxSite } from "../tests/tools/boxModels";
import { StepRunner, whole } from "../src/core/steps";
import { fullWorld } from "../src/world/fullWorld";
import type { WorldLayout, WorldSection } from "../src/world/records";
import { lookupCatalogEntry } from "../src/world/scenery/catalog/sceneryCatalog";
import { DecorKit } from "../src/world/scenery/decor/decorKit";
import { eggSink } from "../src/world/scenery/decor/eggSink";
import { placeDecor } from "../src/world/scenery/decor/placeDecor";
import { eyeCatcherModels } from "../src/world/scenery/nature/natureGroups";
import type { Placed } from "../src/world/scenery/placement/placed";
import { routePlace } from "../src/world/routes/routePlace";
import { SectionPlacer } from "../src/world/scenery/placement/sectionPlacer";
import { groundBeside } from "../src/world/view/scenery/groundBeside";
import { cityThings } from "./cityThings";
import { builtHouses, type DecorThing, entangled, groundFaults, type Standing, standingOf } from "./decorFaults";

const eyeCatchers = Object.values(eyeCatcherModels).map(({ name }) => name);

export function routeDecor(world: WorldLayout, sections: readonly WorldSection[] = world.sections): DecorThing[] {
  const { route, grid, field } = world;
  if (world.def.city)
    return cityThings(
      world,
      groundBeside(world, (x, z) => grid.heightAt(x, z)),
    );
  world.scenery.setFootprints(whole(fullWorld.landmarkKeepouts(world)));
  const kit = new DecorKit(boxSite());
  const groundAt = groundBeside(world, (x, z) => grid.heightAt(x, z));
  const houses: Standing[] = [];
  const all = sections.flatMap((section) => {
    const placer = new SectionPlacer({ world, groundAt, shelf: kit, isLow: false }, section);
    new StepRunner(placeDecor(placer, eggSink(new Group()), kit)).runUntil(Infinity);
    houses.push(...builtHouses(placer));
    const { placed, animals, people, afloat } = placer;
    return [
      ...placed.map((thing) => standingOf(thing, "thing", placer)),
      ...animals.map((animal) => standingOf(animal, "animal", placer)),
      ...people.map((person) => standingOf(person, "person", placer)),
      ...afloat.map((boat) => standingOf(boat, "afloat", placer)),
    ];
  });
  const faults = new Map(all.map((standing) => [standing, groundFaults(standing)]));
  for (const [standing, other] of entangled([...houses, ...all]))
    faults.get(standing)?.push(`inside ${other.thing.name}`);
  return all.map((standing) => {
    const {
      thing,
      thing: { name, x, z },
    } = standing;
    return {
      ...thing,
      kind: lookupCatalogEntry(name)?.category ?? "prop",
      atM: Math.max(0, field.nearestIdx(x, z)) * route.ds,
      faults: faults.get(standing)!,
    };
  });
}

/** What a route is remembered by: eye-catchers and the one great thing of its region. */
export const isSight = ({ name }: Placed): boolean =>
  eyeCatchers.includes(name) || /^nb_(lok|wrack|chalet|ballon)/.test(name);

/** Tells how many there are of each thing, where the sights are, and what stands where it can't. */
export function decorReport(world: WorldLayout, things: readonly DecorThing[]): string[] {
  const counts = new Map<string, number>();
  for (const { name } of things) counts.set(name, (counts.get(name) ?? 0) + 1);
  const most = [...counts].toSorted((a, b) => b[1] - a[1]).map(([name, count]) => `${count} ${name}`);
  return [
    `  beside the road: ${most.join(", ") || "-"}`,
    ...things.filter(isSight).map(({ name, x, z, atM }) => {
      const lateralM = Math.round(routePlace(world, x, z)?.lat ?? 0);
      return `  ${name} at km ${(atM / 1000).toFixed(2)}, ${Math.abs(lateralM)} m to the ${lateralM < 0 ? "left" : "right"}`;
    }),
    ...things.flatMap(({ name, atM, faults }) =>
      faults.map((fault) => `  ${name} at km ${(atM / 1000).toFixed(2)} stands ${fault}`),
    ),
  ];
}

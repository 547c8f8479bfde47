import { Group } from "three";
import { expect, it, vi } from "vitest";
import { boxModels } from "../../../../tests/tools/boxModels";
import { whole } from "../../../core/steps";
import { buildWorldLayout } from "../../landscape/worldLayout";
import type { WorldLayout, WorldSection } from "../../records";
import { routeEntryById } from "../../routes/catalog";
import { groundBeside } from "../../view/scenery/groundBeside";
import { treadM, troddenAt } from "../../terrain/troddenGround";
import { eggSink } from "../decor/eggSink";
import { overlapM } from "../placement/footprint";
import { housePlot } from "../placement/housePlot";
import { ModelShelf } from "../placement/modelShelf";
import { SectionPlacer } from "../placement/sectionPlacer";
import { villageHomes } from "../villages/homes";
import { eyeCatcherSpot } from "./eyeCatcher";
import { forestEdgeValue } from "./forestEdge";
import { natureGroupOf } from "./natureGroups";
import { NatureSite } from "./natureSite";
import { placeNatureGroups } from "./placeNatureGroups";

const shelf = new ModelShelf(boxModels());
const worldOf = (id: string) => buildWorldLayout(routeEntryById(id)!);
const placerOf = (world: WorldLayout, section: WorldSection, isLow = false) =>
  new SectionPlacer(
    { world, groundAt: groundBeside(world, (x, z) => world.grid.heightAt(x, z)), shelf, isLow },
    section,
  );
function place(world: WorldLayout, section: WorldSection, isLow = false): SectionPlacer {
  const placer = placerOf(world, section, isLow);
  whole(placer.takeGround());
  whole(placeNatureGroups(placer, eggSink(new Group())));
  return placer;
}

const hills = worldOf("buchenhoehen");
const inHills = hills.sections.slice(2, 12).map((section) => place(hills, section));
const ofGroup = (placers: readonly SectionPlacer[], group: string) =>
  placers.flatMap(({ placed }) => placed.filter(({ name }) => natureGroupOf.get(name) === group));

it.each([
  { id: "spiegelsee", name: "na_seepavillon" },
  { id: "raureif", name: "na_christbaum" },
  { id: "rebenhang", name: "na_riesenfass" },
  { id: "buchenhoehen", name: "na_schaeferwagen" },
  { id: "weitblick", name: undefined },
])("shows $name on $id, also on plain machines", ({ id, name }) => {
  const world = worldOf(id);
  const spot = whole(eyeCatcherSpot(world));
  expect(spot?.name).toBe(name);
  const section = spot && world.sections.find(({ a, b }) => spot.d >= a && spot.d < b)!;
  for (const isLow of [false, true]) {
    const found = section ? ofGroup([place(world, section, isLow)], "blickfang") : [];
    expect(found.map((thing) => [thing.name, Math.hypot(thing.x - spot!.x, thing.z - spot!.z) < 15])).toEqual(
      name ? [[name, true]] : [],
    );
  }
});

it("sets crosses beside the road, and logs and stands at the edge of the woods", () => {
  for (const { x, z } of ofGroup(inHills, "kreuz"))
    expect(hills.grid.dRoadAt(x, z)).toSatisfy((roadM: number) => roadM > 7.5 && roadM < 10.3);
  const atEdge = [...ofGroup(inHills, "waldrand"), ...ofGroup(inHills, "hochsitz")];
  expect(atEdge.length).toBeGreaterThan(10);
  for (const { x, z } of atEdge) expect(Math.abs(forestEdgeValue(hills, x, z))).toBeLessThan(0.13);
  for (const stand of ofGroup(inHills, "hochsitz")) {
    const woods = (m: number) =>
      forestEdgeValue(hills, stand.x + m * Math.sin(stand.yaw), stand.z + m * Math.cos(stand.yaw));
    expect(woods(15)).toBeLessThan(woods(-15));
  }
  for (const { placed } of inHills) {
    for (const [i, { name, x, z }] of placed.entries())
      expect(placed.slice(0, i).some((other) => other.name === name && Math.hypot(other.x - x, other.z - z) < 20)).toBe(
        false,
      );
  }
});

it("looks longer for what a section has none of, and moves nothing else by that", () => {
  const placer = placerOf(hills, hills.sections[5]);
  const random = vi.spyOn(placer, "random").mockImplementation(placer.streamB);
  const site = new NatureSite(placer, eggSink(new Group()));
  let looks = 0;
  let found = 0;
  whole(site.search("polter", [2.5, 5.5], () => ++looks > 20 && ++found > 0));
  expect([looks > 10, found]).toEqual([true, 0]);
  const draws = random.mock.calls.length;
  whole(site.searchOn());
  expect([found, random.mock.calls.length]).toEqual([1, draws]);
});

it("keeps the grass short between the road and a bench", () => {
  const isShort = (x: number, z: number) => troddenAt(hills, Math.round(x / treadM), Math.round(z / treadM)) > 0;
  const benches = ofGroup(inHills, "rast").filter(({ name }) => name.includes("bank"));
  expect(benches.length).toBeGreaterThan(0);
  for (const { x, z, yaw } of benches)
    expect([0, -4].map((m) => isShort(x + m * Math.sin(yaw), z + m * Math.cos(yaw)))).toEqual([true, true]);
  const { x, z } = hills.route.pointAt(5000);
  expect(isShort(x + 300, z)).toBe(false);
});

it("stacks firewood against the walls of houses, and never into them", () => {
  const section = hills.sections.find(({ villages }) =>
    villages.some((village) => hills.def.villages[village].houses > 5),
  )!;
  const placer = place(hills, section);
  const plots = section.villages
    .flatMap((village) => villageHomes(hills, village).houses)
    .map((house) => housePlot(placer, house));
  const piles = ofGroup([placer], "haus");
  expect(piles.length).toBeGreaterThan(0);
  for (const { name, x, z, yaw } of piles) {
    const { x: w, z: d } = shelf.size(name)!;
    expect(Math.max(...plots.map((plot) => overlapM({ x, z, yaw, w, d }, plot)))).toBeCloseTo(-0.3, 1);
  }
});

it("leads winter roads between poles", () => {
  const winter = worldOf("raureif");
  const section = winter.sections.find(({ villages }) => villages.length === 0)!;
  const count = (isLow: boolean) => ofGroup([place(winter, section, isLow)], "stange").length;
  expect([count(false) > 50, count(true) > 25, count(true) < 36]).toEqual([true, true, true]);
});

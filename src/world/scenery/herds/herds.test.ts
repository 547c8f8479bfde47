import { Group } from "three";
import { expect, it } from "vitest";
import { boxModels } from "../../../../tests/tools/boxModels";
import { StepRunner, type Steps } from "../../../core/steps";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { routeEntryById } from "../../routes/catalog";
import { groundBeside } from "../../view/scenery/groundBeside";
import { eggSink } from "../decor/eggSink";
import { placeFarms } from "../decor/steps/farms";
import { isOnPlot } from "../placement/housePlot";
import { ModelShelf } from "../placement/modelShelf";
import type { Placed } from "../placement/placed";
import { routePlace } from "../../routes/routePlace";
import { SectionPlacer } from "../placement/sectionPlacer";
import { placeHerds } from "./placeHerds";

const world = buildWorldLayout(routeEntryById("buchenhoehen")!);
const groundAt = groundBeside(world, (x, z) => world.grid.heightAt(x, z));
const shelf = new ModelShelf(boxModels());
const run = (steps: Steps) => new StepRunner(steps).runUntil(Infinity);
const isFence = ({ name }: Placed) => /fence/.test(name);

function place(section: number, isLow = false, country = { world, groundAt }) {
  const placer = new SectionPlacer({ ...country, shelf, isLow }, country.world.sections[section]);
  run(placer.takeGround());
  run(placeFarms(placer, eggSink(new Group())));
  const buildings = placer.placed.splice(0);
  run(placeHerds(placer));
  const fences = placer.placed.filter(isFence);
  return { placer, buildings, fences, herd: [...placer.animals, ...placer.placed.filter((thing) => !isFence(thing))] };
}

/** Where a piece of a fence begins and ends. */
function ends({ name, x, y, z, yaw, rise = 0 }: Placed) {
  const halfM = shelf.span(name)!.len / 2;
  return [-halfM, halfM].map((m) => ({ x: x + Math.cos(yaw) * m, y: y + rise * m, z: z - Math.sin(yaw) * m }));
}

it("puts herds on dry, firm ground off the road, and closes the fences around them", () => {
  const sections = world.sections.slice(0, 12).map(({ i }) => place(i));
  const herds = sections.flatMap(({ herd }) => herd);
  const fences = sections.flatMap((section) => section.fences);
  expect([herds.length > 40, fences.length > 80]).toEqual([true, true]);
  for (const { x, z, name } of herds) {
    expect([name, world.grid.dRoadAt(x, z) >= 8, groundAt(x, z) > (world.field.waterAt(x, z) ?? -Infinity)]).toEqual([
      name,
      true,
      true,
    ]);
    expect(herds.filter((other) => Math.hypot(other.x - x, other.z - z) < shelf.size(name)!.x)).toHaveLength(1);
  }
  const posts = fences.flatMap(ends);
  for (const { x, y, z } of posts) {
    expect(Math.abs(y - groundAt(x, z))).toBeLessThan(0.2);
    expect(posts.filter((post) => Math.hypot(post.x - x, post.z - z) < 0.05)).toHaveLength(2);
  }
  // Models of wire fences have a post where they begin, and none where they end.
  const begins = fences.map((fence) => ends(fence)[0]);
  expect(
    begins.filter(({ x, z }) => begins.filter((post) => Math.hypot(post.x - x, post.z - z) < 0.05).length !== 1),
  ).toEqual([]);
});

it("makes each section the same every time, and herds smaller on plain machines", () => {
  const [first, again, low] = [place(10), place(10), place(10, true)];
  expect(again.herd).toEqual(first.herd);
  expect(low.herd.length).toBeGreaterThan(0);
  expect(low.herd.length).toBeLessThan(first.herd.length);
});

it("gives villages a farm within their own section, with its silo beside the barn", () => {
  const farms = world.sections
    .filter(({ villages }) => villages.length > 0)
    .map(({ i }) => place(i))
    .filter(({ placer }) => placer.farms.length > 0);
  expect(farms.length).toBeGreaterThan(3);
  for (const {
    placer: {
      farms: [farm],
      section: { a, b },
    },
    buildings: [barn, ...others],
  } of farms) {
    const { d } = routePlace(world, farm.x, farm.z)!;
    expect([d > a, d < b, world.grid.dRoadAt(farm.x, farm.z) >= 24]).toEqual([true, true, true]);
    const { x: w, z: deep } = shelf.size(barn.name)!;
    for (const { x, z } of others) expect(isOnPlot({ ...farm, w, d: deep }, [x, z], 0.5)).toBe(false);
  }
});

it("leaves the snow below a pass to wild animals", () => {
  const pass = buildWorldLayout(routeEntryById("falkenjoch-runde")!);
  const {
    route,
    theme: { ground },
  } = pass;
  const onPass = { world: pass, groundAt: groundBeside(pass, (x, z) => pass.grid.heightAt(x, z)) };
  const sections = pass.sections.filter(
    ({ a, b, link }) => !link && route.pointAt((a + b) / 2).alt - route.minAlt > ground.snowLine - 200,
  );
  expect(sections.length).toBeGreaterThan(3);
  const grazing = sections
    .flatMap(({ i }) => place(i, false, onPass).herd)
    .filter(({ name }) => /cow|sheep|horse/.test(name));
  expect(grazing.length).toBeGreaterThan(0);
  for (const { y } of grazing) expect(y - route.minAlt).toBeLessThan(ground.snowLine);
});

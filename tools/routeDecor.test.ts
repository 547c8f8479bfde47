import { Group } from "three";
import { beforeAll, describe, expect, it } from "vitest";
import { boxSite } from "../tests/tools/boxModels";
import { StepRunner } from "../src/core/steps";
import { buildWorldLayout } from "../src/world/landscape/worldLayout";
import type { Place, WorldLayout } from "../src/world/records";
import { besideRoute } from "../src/world/routes/besideRoute";
import { routeCatalog, routeEntryById } from "../src/world/routes/catalog";
import { archHalfWidthM, markArchesAt } from "../src/world/routes/markPosts";
import { roadHalfWidthM } from "../src/world/routes/roadProfile";
import { routePlace } from "../src/world/routes/routePlace";
import { type ModelBox, modelBoxes } from "../src/world/scenery/catalog/modelBoxes";
import { DecorKit } from "../src/world/scenery/decor/decorKit";
import { eggSink } from "../src/world/scenery/decor/eggSink";
import { placeDecor } from "../src/world/scenery/decor/placeDecor";
import { footprintOf, overlapM } from "../src/world/scenery/placement/footprint";
import { SectionPlacer } from "../src/world/scenery/placement/sectionPlacer";
import { villageHomes } from "../src/world/scenery/villages/homes";
import { groundBeside } from "../src/world/view/scenery/groundBeside";
import { type DecorThing, entangled, groundFaults, standingOf } from "./decorFaults";
import { routeDecor } from "./routeDecor";

/**
 * Greatest number of sections that are looked at, not counting those with arches: laying out the plants between which
 * things stand takes its time. `npm run routes` looks at every section.
 */
const most = 20;
const everyNth = 4;

const footM = 0.45;
/** Width and depth of what cities have in place of models. Leaves count, too. */
const cityBoxes: Readonly<Record<string, ModelBox>> = { tree: [4, 4], lamp: [0.2, 0.2], person: [0.5, 0.5] };

describe.each(routeCatalog)("beside $id", (entry) => {
  let world: WorldLayout;
  let arches: readonly number[];
  let things: DecorThing[];
  beforeAll(() => {
    world = buildWorldLayout(entry);
    arches = markArchesAt(world.route);
    // The start, villages and sights, and some of the country between them.
    const chosen = world.sections.filter(
      ({ i, villages, landmarks }) => villages.length > 0 || landmarks.length > 0 || i % everyNth === 0,
    );
    const some = chosen.filter((_, k) => k % Math.ceil(chosen.length / most) === 0);
    things = routeDecor(
      world,
      world.sections.filter(
        (section) => some.includes(section) || arches.some((at) => section.a <= at && at < section.b),
      ),
    );
  });

  it("has nothing on a road, in water, in a wall, in the air or in something else", () => {
    expect(things.length).toBeGreaterThan(entry.city ? 5000 : 500);
    expect(
      things.flatMap(({ name, atM, faults }) =>
        faults.map((fault) => `${name} at km ${(atM / 1000).toFixed(2)} stands ${fault}`),
      ),
    ).toEqual([]);
  });

  it.skipIf(entry.city)("has a street where rides begin, with houses on both sides", () => {
    const places = villageHomes(world, 0)
      .houses.map(({ x, z }) => routePlace(world, x, z)!)
      .filter(({ d }) => d < 150);
    for (const side of [-1, 1]) {
      const awayM = places.map(({ lat }) => side * lat).filter((m) => m > 0);
      expect(awayM.filter((m) => m < 24).length, "at the street").toBeGreaterThan(2);
      expect(awayM.filter((m) => m < 40).length, "with those behind").toBeGreaterThan(3);
    }
  });

  it("has nothing in the arches over the timed stretches, which stand in nobody's way", () => {
    const { route, bridges, links, scenery } = world;
    const faults = arches.flatMap((at) => {
      const { x, z, dirX, dirZ } = route.pointAt(at);
      const ground = { x, z, yaw: Math.atan2(dirX, dirZ), w: 2 * (archHalfWidthM + footM), d: 2 * footM };
      const isWayThrough = (post: { x: number; z: number }) =>
        links.some(({ route: { xs, zs } }) =>
          xs.some((linkX, i) => Math.hypot(linkX - post.x, zs[i] - post.z) < roadHalfWidthM + footM),
        );
      const houses = scenery
        .villagesIn({ minX: x - 50, maxX: x + 50, minZ: z - 50, maxZ: z + 50 })
        .flatMap((village) => scenery.houses(village));
      return [
        ...(route.inTunnel(at - 2) || route.inTunnel(at + 2) ? ["tunnel"] : []),
        ...(bridges.spansIn(at - 2, at + 2).length > 0 ? ["bridge"] : []),
        ...([-1, 1].some((side) => isWayThrough(besideRoute(route, at, side * archHalfWidthM))) ? ["side road"] : []),
        ...things
          .filter((thing) => Math.hypot(thing.x - x, thing.z - z) < 30)
          .filter((thing) => {
            const [w, d] = modelBoxes[thing.name] ?? cityBoxes[thing.name] ?? [8, 8];
            return overlapM(footprintOf(thing, { x: w, y: 1, z: d }), ground) > 0;
          })
          .map(({ name }) => name),
        ...houses.filter((house) => overlapM({ ...house, yaw: house.rot }, ground) > -1).map(({ kind }) => kind),
      ].map((fault) => `${fault} at ${at}`);
    });
    expect(arches.length).toBeGreaterThan(0);
    expect(faults).toEqual([]);
  });
});

it("finds what stands wrong", () => {
  const world = buildWorldLayout(routeEntryById("buchenhoehen")!);
  const groundAt = groundBeside(world, (x, z) => world.grid.heightAt(x, z));
  const section =
    world.sections.find(({ villages, ponds }) => villages.length > 0 && ponds.length > 0) ??
    world.sections.find(({ villages }) => villages.length > 0)!;
  const placer = new SectionPlacer({ world, groundAt, shelf: new DecorKit(boxSite()), isLow: false }, section);
  new StepRunner(placeDecor(placer, eggSink(new Group()), placer.shelf as DecorKit)).runUntil(Infinity);
  const faultsAt = ([x, z]: Place, upM = 0) =>
    groundFaults(standingOf({ name: "bench", x, y: groundAt(x, z) + upM, z, yaw: 0, scale: 1 }, "thing", placer));
  const {
    ground: { road },
    placed,
  } = placer;
  const wall = road.things.find(({ a, b }) => b - a > 5)!;
  const tile = world.scenery.tile(Math.floor(placed[0].x / 128), Math.floor(placed[0].z / 128)).layers;
  const [treeX, , treeZ] = [...tile.pine, ...tile.broadleaf];
  const free = placer.ground.side(section.a + 500, 60);
  expect(
    [
      faultsAt(placer.ground.side(section.a + 300, 3)),
      faultsAt(placer.ground.side((wall.a + wall.b) / 2, (wall.left + wall.right) / 2)),
      faultsAt([treeX, treeZ]),
      faultsAt(free, 1),
      faultsAt(free, -1),
    ].map((faults) => faults.join()),
  ).toEqual(["on a road", "in what belongs to the road", "in a plant", "in the air", "in the ground"]);
  const [one] = placed.map((thing) => standingOf(thing, "thing", placer));
  expect([...entangled([one, { ...one, kind: "animal" }])]).toHaveLength(1);
});

import { expect, it } from "vitest";
import { buildWorldLayout } from "../src/world/landscape/worldLayout";
import { besideRoute } from "../src/world/routes/besideRoute";
import { routeCatalog } from "../src/world/routes/catalog";
import { archHalfWidthM, markArchesAt } from "../src/world/routes/markPosts";
import { roadHalfWidthM } from "../src/world/routes/roadProfile";
import { type ModelBox, modelBoxes } from "../src/world/scenery/catalog/modelBoxes";
import { footprintOf, overlapM } from "../src/world/scenery/placement/footprint";
import { routeDecor } from "./routeDecor";

const footM = 0.45;
/** What cities have in place of models. Leaves count, too. */
const cityBoxes: Readonly<Record<string, ModelBox>> = { tree: [4, 4], lamp: [0.2, 0.2], person: [0.5, 0.5] };

it.each(routeCatalog.map(({ id }) => id))("nothing stands in the arches over the timed stretches of %s, and they stand in nobody's way", (id) => {
  const world = buildWorldLayout(routeCatalog.find((entry) => entry.id === id)!);
  const { route, bridges, links, sections, scenery } = world;
  const arches = markArchesAt(route);
  const faults = arches.flatMap((at) => {
    const { x, z, dirX, dirZ } = route.pointAt(at);
    const ground = { x, z, yaw: Math.atan2(dirX, dirZ), w: 2 * (archHalfWidthM + footM), d: 2 * footM };
    const isWayThrough = (post: { x: number; z: number }) =>
      links.some(({ route: { xs, zs } }) => xs.some((linkX, i) => Math.hypot(linkX - post.x, zs[i] - post.z) < roadHalfWidthM + footM));
    const things = routeDecor(world, sections.filter(({ a, b }) => a <= at && at < b)).filter((thing) => Math.hypot(thing.x - x, thing.z - z) < 30);
    const houses = scenery.villagesIn({ minX: x - 50, maxX: x + 50, minZ: z - 50, maxZ: z + 50 }).flatMap((village) => scenery.houses(village));
    return [
      ...route.inTunnel(at - 2) || route.inTunnel(at + 2) ? ["tunnel"] : [],
      ...bridges.spansIn(at - 2, at + 2).length > 0 ? ["bridge"] : [],
      ...[-1, 1].some((side) => isWayThrough(besideRoute(route, at, side * archHalfWidthM))) ? ["side road"] : [],
      ...things.filter((thing) => {
        const [w, d] = modelBoxes[thing.name] ?? cityBoxes[thing.name] ?? [8, 8];
        return overlapM(footprintOf(thing, { x: w, y: 1, z: d }), ground) > 0;
      }).map(({ name }) => name),
      ...houses.filter((house) => overlapM({ ...house, yaw: house.rot }, ground) > -1).map(({ kind }) => kind),
    ].map((fault) => `${fault} at ${at}`);
  });
  expect(arches.length).toBeGreaterThan(0);
  expect(faults).toEqual([]);
});

import { expect, it } from "vitest";
import { lerp } from "../../../../core/easing";
import { buildWorldLayout } from "../../../landscape/worldLayout";
import type { ScatterKind } from "../../../records";
import { routeCatalog, routeEntryById } from "../../../routes/catalog";
import { routeLandmarks } from "../../../scenery/landmarks/siting/routeLandmarks";
import { tileBox, tileM } from "../../../space/cells";
import { itemSize } from "../layer/vegetationLayer";
import { vegetationModels } from "../vegetationModels";
import { gatherGroves } from "./groves";
import { inTriangle, landmarkSightTriangles } from "./landmarkViews";
import { ShoreViews } from "./shoreViews";
import { TileGrowth } from "./tileGrowth";
import { closeWoodEdges } from "./woodEdges";

/** Least distance from the middle of any road: beyond its verge, where crowns leave room for riders. */
const leastM: Partial<Record<ScatterKind, number>> = { broadleaf: 9, pine: 9, poplar: 9, vine: 9.6, rock: 9.6 };

it.each(routeCatalog.map((entry) => [entry.id, entry] as const))(
  "along %s, trunks, vines and rocks stand on dry ground and off the road",
  (_, entry) => {
    const { field, grid, route, scenery } = buildWorldLayout(entry);
    const wrong: unknown[] = [];
    const seen = new Set<string>();
    for (let d = 0; d < route.length; d += 2 * tileM) {
      const { x, z } = route.pointAt(d);
      const [ix, iz] = [Math.floor(x / tileM), Math.floor(z / tileM)];
      if (seen.has(`${ix} ${iz}`)) continue;
      seen.add(`${ix} ${iz}`);
      const { layers } = scenery.tile(ix, iz);
      for (const [kind, least] of Object.entries(leastM) as [ScatterKind, number][]) {
        const items = layers[kind];
        for (let i = 0; i < items.length; i += itemSize) {
          const [atX, y, atZ] = items.subarray(i);
          const roadM = field.base(atX, atZ).nearD;
          const groundM = grid.heightAt(atX, atZ);
          const overM = y - groundM;
          const river = field.riverAt(atX, atZ);
          const depthM =
            Math.max(
              field.waterAt(atX, atZ) ?? -Infinity,
              river && river.d < field.riverWidth(river.river) ? river.alt : -Infinity,
            ) - groundM;
          if (roadM < least || depthM > 0 || overM > 0.3) wrong.push({ kind, d, atX, atZ, roadM, overM, depthM });
        }
      }
    }
    expect(seen.size).toBeGreaterThan(50);
    expect(wrong.slice(0, 5)).toEqual([]);
  },
);

it("bushes at the feet of garden trees stay out of the houses", () => {
  const world = buildWorldLayout(routeCatalog.find(({ id }) => id === "spiegelsee")!);
  const { scenery } = world;
  const homes = [0, 1, 2].flatMap((village) => scenery.houses(village));
  scenery.setFootprints(
    homes.flatMap(({ x, z, w }) =>
      [-1, 1].map((side) => ({ x: x + side * (w / 2 + 1), z, r: 1, plant: { kind: "broadleaf", scale: 0.6 } })),
    ),
  );
  const inside = homes.filter((home) => {
    const [ix, iz] = [Math.floor(home.x / tileM), Math.floor(home.z / tileM)];
    const { bush, ...trees } = scenery.tile(ix, iz).layers;
    const { bush: bushes } = closeWoodEdges(
      trees,
      bush,
      scenery.rulesAt(home.x, home.z, ix, iz),
      world,
      tileBox(ix, iz),
    );
    return bushes.some(
      (x, i) => i % itemSize === 0 && Math.hypot(x - home.x, bushes[i + 2] - home.z) < Math.min(home.w, home.d) / 2,
    );
  });
  expect(inside).toEqual([]);
});

it("lets riders see a landmark that stands far from the road before it has left their view", () => {
  const world = buildWorldLayout(routeEntryById("weitblick")!);
  const { x, z, at } = routeLandmarks("weitblick", world).find(({ kind }) => kind === "windmuehle")!;
  const views = landmarkSightTriangles(world);
  const isOpen = [400, 300, 200].map((before) => {
    const road = world.route.pointAt(at - before);
    return [0.4, 0.7].every((share) =>
      views.some(({ xs, zs }) => inTriangle(lerp(road.x, x, share), lerp(road.z, z, share), xs, zs)),
    );
  });
  expect(isOpen).toEqual([true, true, true]);
});

it("leaves windows between the road and a lake: no undergrowth and no spruces, but every tree in its place", () => {
  const world = buildWorldLayout(routeEntryById("spiegelsee")!);
  // A lake lies to the right of the road, behind a wood.
  const { x, z, dirX, dirZ } = world.route.pointAt(1500);
  const [ix, iz] = [x - 40 * dirZ, z + 40 * dirX].map((at) => Math.floor(at / tileM));
  const isView = new ShoreViews(world).within(tileBox(ix, iz));
  const { bush, pine, broadleaf, poplar } = world.scenery.tile(ix, iz).layers;
  const grownWith = (isOpen: typeof isView) => {
    const trees = gatherGroves({ pine, broadleaf, poplar }, world.def.seed, undefined, isOpen);
    return closeWoodEdges(trees, bush, world.scenery.rulesAt(x, z, ix, iz), world, tileBox(ix, iz), isOpen);
  };
  const inView = (items: Float32Array) =>
    items.filter((atX, i) => i % itemSize === 0 && isView(atX, items[i + 2])).length;
  const [closed, open] = [grownWith(() => false), grownWith(isView)];
  expect(inView(closed.bush)).toBeGreaterThan(inView(bush));
  expect([inView(open.bush), inView(open.pine), inView(open.broadleaf)]).toEqual([
    inView(bush),
    0,
    inView(broadleaf) + inView(pine),
  ]);
  expect(open.bush.length).toBeGreaterThan(bush.length);
});

it.each(routeCatalog.map(({ id }) => id))("%s has models for all trees along its road", (id) => {
  const world = buildWorldLayout(routeEntryById(id)!);
  const heightAt = (x: number, z: number) => world.grid.heightAt(x, z);
  const growth = new TileGrowth(world, heightAt, heightAt, false);
  const models = vegetationModels(world.theme.id);
  const bare = new Set<string>();
  for (let d = 0; d < world.route.length; d += 900) {
    const { x, z } = world.route.pointAt(d);
    const tile = growth.tile(Math.floor(x / tileM), Math.floor(z / tileM));
    for (const kind of ["broadleaf", "pine", "poplar"] as const)
      if (!models.get(kind)?.length && tile.of(kind).length > 0) bare.add(kind);
  }
  expect([...bare]).toEqual([]);
});

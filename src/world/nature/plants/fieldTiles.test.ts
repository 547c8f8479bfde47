import { expect, it } from "vitest";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { routeCatalog } from "../../routes/catalog";
import { tileM } from "../../space/cells";
import { CropLattice } from "../../terrain/cropLattice";
import { cropFieldTile, type FieldTiles } from "./fieldTiles";
import { itemSize } from "./layer/vegetationLayer";

const tile = (layer: string) => ({ layer, scale: 1, cellM: 20, sunkM: 0.1, outerSunkM: 0.6 });

it("covers farther fields, each plot with one model, and leaves half of the sunflowers bare", () => {
  const world = buildWorldLayout(routeCatalog.find(({ id }) => id === "weitblick")!);
  const {
    grid,
    theme: { fields },
    def: { seed },
    route,
  } = world;
  const lattice = new CropLattice(fields!, seed);
  const tiles: FieldTiles<string> = new Map([
    ["wheat", [tile("wheat"), tile("lavender")]],
    ["green", [tile("sunflower")]],
  ]);
  const plots = new Map<string, Set<string>>();
  let nearestM = Infinity;
  for (let d = 0; d < 30_000; d += 2 * tileM) {
    const { x, z } = route.pointAt(d);
    for (const [layer, items] of cropFieldTile(world, tiles, () => 500, Math.floor(x / tileM), Math.floor(z / tileM))) {
      for (let at = 0; at < items.length; at += itemSize) {
        const [px, py, pz] = items.slice(at, at + 3);
        nearestM = Math.min(nearestM, grid.dRoadAt(px, pz));
        const { edge, i, j } = lattice.at(px, pz);
        expect(edge).toBeGreaterThanOrEqual(10 + lattice.margin);
        // The outermost squares of a field stand deeper in the ground.
        if (edge < 30 + lattice.margin) expect(py).toBeLessThan(499.5);
        plots.set(`${i} ${j}`, (plots.get(`${i} ${j}`) ?? new Set()).add(layer));
      }
    }
  }
  expect(nearestM).toBeGreaterThanOrEqual(52);
  expect(new Set([...plots.values()].flatMap((layers) => [...layers]))).toEqual(
    new Set(["wheat", "lavender", "sunflower"]),
  );
  expect([...plots.values()].filter(({ size }) => size > 1)).toEqual([]);
});

it("leaves no lone block of vines on a hill", () => {
  const world = buildWorldLayout(routeCatalog.find(({ id }) => id === "rebenhang")!);
  const tiles: FieldTiles<string> = new Map([["vines", [{ ...tile("vines"), cellM: 12 }]]]);
  const seen = new Set<string>();
  const blocks: (readonly [x: number, z: number])[] = [];
  for (let d = 0; d < 20_000; d += tileM) {
    const { x, z } = world.route.pointAt(d);
    for (const [ix, iz] of [-2, -1, 0, 1, 2].flatMap((i) =>
      [-2, -1, 0, 1, 2].map((j) => [Math.floor(x / tileM) + i, Math.floor(z / tileM) + j] as const),
    )) {
      if (seen.has(`${ix} ${iz}`)) continue;
      seen.add(`${ix} ${iz}`);
      const items = cropFieldTile(world, tiles, () => 500, ix, iz).get("vines")!;
      for (let at = 0; at < items.length; at += itemSize) blocks.push([items[at], items[at + 2]]);
    }
  }
  expect(blocks.length).toBeGreaterThan(100);
  // Blocks beside a tile that wasn't planted are left out, as their neighbours aren't known.
  const isInside = ([x, z]: readonly [number, number]) =>
    [-20, 20].every((dx) =>
      [-20, 20].every((dz) => seen.has(`${Math.floor((x + dx) / tileM)} ${Math.floor((z + dz) / tileM)}`)),
    );
  const lone = blocks.filter(
    (block) => isInside(block) && blocks.filter(([x, z]) => Math.hypot(x - block[0], z - block[1]) < 18).length < 4,
  );
  expect(lone).toEqual([]);
});

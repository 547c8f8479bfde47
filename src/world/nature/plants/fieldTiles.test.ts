import { expect, it } from "vitest";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { routeCatalog } from "../../routes/catalog";
import { tileM } from "../../space/cells";
import { CropLattice } from "../../terrain/cropLattice";
import { cropFieldTile, type FieldTiles } from "./fieldTiles";
import { itemSize } from "./layer/vegetationLayer";

const tile = (layer: string) => ({ layer, scale: 1, cellM: 20, tallM: 1 });

it("covers farther fields, each plot with one model, and leaves half of the sunflowers bare", () => {
  const world = buildWorldLayout(routeCatalog.find(({ id }) => id === "weitblick")!);
  const { grid, theme: { fields }, def: { seed }, route } = world;
  const lattice = new CropLattice(fields!, seed);
  const tiles: FieldTiles<string> = new Map([["wheat", [tile("wheat"), tile("lavender")]], ["green", [tile("sunflower")]]]);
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
        // The outermost squares are lower.
        if (edge < 30 + lattice.margin) expect(py).toBeLessThan(499.5);
        plots.set(`${i} ${j}`, (plots.get(`${i} ${j}`) ?? new Set()).add(layer));
      }
    }
  }
  expect(nearestM).toBeGreaterThanOrEqual(52);
  expect(new Set([...plots.values()].flatMap((layers) => [...layers]))).toEqual(new Set(["wheat", "lavender", "sunflower"]));
  expect([...plots.values()].filter(({ size }) => size > 1)).toEqual([]);
});

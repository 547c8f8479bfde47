import { Group, type Mesh, MeshBasicMaterial } from "three";
import { expect, it } from "vitest";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { routeEntryById } from "../../routes/catalog";
import { tileM } from "../../space/cells";
import { chunkM } from "./terrainChunk";
import { TerrainTile } from "./terrainTile";
import { type TerrainLevel, terrainLevelSteps } from "./tileLevel";

const world = buildWorldLayout(routeEntryById("rotfels")!);
/** A tower whose top is narrower than two steps of the coarsest grid. */
const [towerX, towerZ] = [14_096, -496];

/** The tile around the tower at one level, and the height of its mesh, seen from above. */
function towerAt(level: TerrainLevel) {
  const group = new Group();
  const tile = new TerrainTile(
    { world, group, material: new MeshBasicMaterial() },
    Math.floor(towerX / tileM),
    Math.floor(towerZ / tileM),
    [0, 0],
  );
  tile.build(level, Infinity);
  const {
    attributes: { position },
    index,
  } = (group.children[0] as Mesh).geometry;
  const drawnAt = (x: number, z: number): number[] => {
    const found: number[] = [];
    for (let o = 0; o < index!.count; o += 3) {
      const [a, b, c] = [0, 1, 2]
        .map((k) => index!.getX(o + k))
        .map((k) => [position.getX(k), position.getY(k), position.getZ(k)]);
      const area = (b[0] - a[0]) * (c[2] - a[2]) - (b[2] - a[2]) * (c[0] - a[0]);
      const nearB = ((x - a[0]) * (c[2] - a[2]) - (z - a[2]) * (c[0] - a[0])) / area;
      const nearC = ((b[0] - a[0]) * (z - a[2]) - (b[2] - a[2]) * (x - a[0])) / area;
      if (area < 0 && nearB >= 0 && nearC >= 0 && nearB + nearC <= 1)
        found.push(a[1] + (b[1] - a[1]) * nearB + (c[1] - a[1]) * nearC);
    }
    return found;
  };
  return { tile, drawnAt };
}

it.each([0, 1, 2] as const)(
  "at level %i, things stand on a tower's ground as it is drawn, and it has no holes",
  (level) => {
    const { tile, drawnAt } = towerAt(level);
    for (let x = tile.x0 + 0.31; x < towerX + 40; x += 2.17) {
      for (let z = tile.z0 + 0.47; z < towerZ + 40; z += 2.39)
        expect(drawnAt(x, z), `${x}, ${z}`).toEqual([expect.closeTo(tile.heightAt(x, z)!, 1)]);
    }
  },
);

it("draws the top of a tower level, though only one node reaches it", () => {
  const { tile } = towerAt(2);
  const topM = tile.heightAt(towerX, towerZ)!;
  expect(topM).toBeCloseTo(world.grid.heightAt(towerX, towerZ), 3);
  const halfM = terrainLevelSteps[2] / 2;
  for (const [x, z] of [
    [halfM, 0],
    [-halfM, 0],
    [0, halfM],
    [0, -halfM],
  ])
    expect(topM - tile.heightAt(towerX + x, towerZ + z)!).toBeLessThan(6);
});

it("begins finer ground with the form of the coarser one, towers included", () => {
  const group = new Group();
  const scene = { world, group, material: new MeshBasicMaterial() };
  const origin = [towerX, towerZ].map((at) => Math.floor(at / chunkM) * chunkM) as [number, number];
  const before = new TerrainTile(scene, origin[0] / chunkM, origin[1] / chunkM, origin, chunkM);
  before.build(2, Infinity);
  new TerrainTile(scene, Math.floor(towerX / tileM), Math.floor(towerZ / tileM), origin, tileM, before).build(
    1,
    Infinity,
  );
  const {
    attributes: { position, aCoarser },
  } = (group.children[1] as Mesh).geometry;
  const moved: number[] = [];
  for (let vertex = 0; vertex < (tileM / terrainLevelSteps[1] + 1) ** 2; vertex++) {
    const [x, y, z] = [0, 1, 2].map((k) => aCoarser.getComponent(vertex, k));
    expect(y, `${x}, ${z}`).toBeCloseTo(before.heightAt(origin[0] + x, origin[1] + z)!, 1);
    moved.push(Math.hypot(x - position.getX(vertex), y - position.getY(vertex), z - position.getZ(vertex)));
  }
  expect(Math.max(...moved)).toBeGreaterThan(5);
});

import { BufferAttribute, BufferGeometry, Color, type InstancedMesh, Vector3 } from "three";
import { expect, it } from "vitest";
import type { WorldModel } from "../../../files/models/worldModel";
import { buildWorldLayout } from "../../../landscape/worldLayout";
import type { WorldLayout } from "../../../records";
import { routeCatalog } from "../../../routes/catalog";
import { pavedSquare } from "../../../scenery/decor/paving";
import { villageHomes } from "../../../scenery/villages/homes";
import { cropPlotAt } from "../../../terrain/cropLattice";
import { detailImage, softDetailImage } from "../../../terrain/surface/worldImages";
import { groundBeside } from "../../../view/scenery/groundBeside";
import { GroundCover } from "./groundCover";

const worlds = new Map<string, WorldLayout>();
function worldOf(id: string): WorldLayout {
  const world = worlds.get(id) ?? buildWorldLayout(routeCatalog.find((entry) => entry.id === id)!);
  worlds.set(id, world);
  return world;
}

function coverOf(world: WorldLayout, radius: number, models = new Map<string, WorldModel>()) {
  const heightAt = (x: number, z: number) => world.grid.heightAt(x, z);
  const groundAt = groundBeside(world, heightAt);
  return {
    cover: new GroundCover({
      world,
      uniforms: { uTime: { value: 0 } },
      heightAt,
      groundAt,
      radius,
      models,
      low: radius < 20,
    }),
    heightAt,
    groundAt,
  };
}

interface Shown {
  x: number;
  y: number;
  z: number;
  keep: number;
  innerM: number;
  outerM: number;
}

function shown({ count, instanceMatrix: { array: matrix }, instanceColor }: InstancedMesh): Shown[] {
  const data = instanceColor!.array;
  return Array.from({ length: count }, (_, i) => ({
    x: matrix[16 * i + 12],
    y: matrix[16 * i + 13],
    z: matrix[16 * i + 14],
    keep: data[3 * i],
    innerM: data[3 * i + 1],
    outerM: data[3 * i + 2],
  }));
}

it.each([
  ["spiegelsee", 1350],
  ["klippenkueste", 10_070],
  ["rebenhang", 60],
] as const)("sets all that grows on %s on dry ground beside the road", (id, at) => {
  const world = worldOf(id);
  const { cover, heightAt, groundAt } = coverOf(world, 30);
  const { x, z } = world.route.pointAt(at);
  cover.refresh(x, z, true);
  const plants = cover.meshes.flatMap(shown);
  expect(plants.length).toBeGreaterThan(300);
  const wrong = plants.filter((plant) => {
    const roadM = world.grid.dRoadAt(plant.x, plant.z);
    const sunkM = (roadM <= 8 ? groundAt : heightAt)(plant.x, plant.z) - plant.y;
    return (
      roadM < 5.84 || sunkM < 0 || sunkM > 0.08 || plant.y < (world.field.waterAt(plant.x, plant.z) ?? -Infinity) + 0.3
    );
  });
  expect(wrong).toEqual([]);
  cover.dispose();
});

it("lets riders look over the uncut grass of a coast", () => {
  const world = worldOf("klippenkueste");
  const { cover } = coverOf(world, 30);
  const { x, z } = world.route.pointAt(15_000);
  cover.refresh(x, z, true);
  const heights = cover.meshes.flatMap(({ geometry, count, instanceMatrix: { array: matrix } }) => {
    geometry.computeBoundingBox();
    return Array.from({ length: count }, (_, i) => matrix[16 * i + 5] * geometry.boundingBox!.max.y);
  });
  expect(heights.length).toBeGreaterThan(300);
  expect(Math.max(...heights)).toBeLessThan(1.7);
  cover.dispose();
});

it("builds behind what is on show, and at once after a jump", () => {
  const world = worldOf("spiegelsee");
  const { cover } = coverOf(world, 56);
  const { x, z } = world.route.pointAt(1350);
  const middle = () => {
    const plants = cover.meshes.flatMap(shown);
    return plants.reduce((sum, plant) => sum + plant.x, 0) / plants.length;
  };
  cover.refresh(x, z, true);
  const before = middle();
  cover.refresh(x + 2, z, false, 0);
  expect(middle()).toBe(before);
  let calls = 1;
  for (cover.refresh(x + 3, z, false, 0); middle() === before; calls++) cover.refresh(x + 3, z, false, 0);
  expect(calls).toBeGreaterThan(50);
  const after = middle();
  cover.refresh(x + 9, z, false, 0);
  expect(middle()).not.toBe(after);
  cover.dispose();
});

it("shows the same plants wherever one comes from", () => {
  const world = worldOf("spiegelsee");
  const { x, z } = world.route.pointAt(1350);
  const [{ cover: straight }, { cover: around }] = [coverOf(world, 16), coverOf(world, 16)];
  straight.refresh(x, z, true);
  for (let i = 0; i <= 40; i++) around.refresh(x + 3 * (40 - i), z - 2 * (40 - i), true);
  expect(around.meshes.map(shown)).toEqual(straight.meshes.map(shown));
  expect(around.meshes.some(({ visible }) => visible)).toBe(true);
});

it("puts simpler tufts from 12 m on at a radius of 30 m, and models only up to 24 m and not on plain machines", () => {
  const geometry = new BufferGeometry().setFromPoints([new Vector3(), new Vector3(1, 0, 0), new Vector3(0, 1, 0)]);
  geometry.setAttribute("color", new BufferAttribute(new Float32Array(9).fill(0.5), 3)).computeVertexNormals();
  const model = {
    parts: [{ name: "blades", geometry, color: new Color(0x808080) }],
    size: new Vector3(1, 1, 0),
  } as unknown as WorldModel;
  const world = worldOf("spiegelsee");
  const [{ cover }, { cover: plainest }] = [30, 16].map((radius) =>
    coverOf(world, radius, new Map([["grass_tall", model]])),
  );
  const { x, z } = world.route.pointAt(1350);
  cover.refresh(x, z, true);
  const [plain, simpler] = cover.meshes.map(shown);
  expect(new Set(plain.map(({ outerM }) => outerM))).toEqual(new Set([12]));
  expect(new Set(simpler.map(({ innerM }) => innerM))).toEqual(new Set([12, 24]));
  const models = shown(cover.meshes.at(-1)!);
  expect(models.length).toBeGreaterThan(0);
  const tufts = new Map(
    cover.meshes
      .slice(0, -1)
      .flatMap(shown)
      .map((plant) => [`${plant.x} ${plant.z}`, plant]),
  );
  for (const plant of models) {
    expect(plant.outerM).toBe(24);
    expect(tufts.get(`${plant.x} ${plant.z}`)?.innerM ?? 24).toBe(24);
  }
  plainest.refresh(x, z, true);
  expect([plainest.meshes[0], plainest.meshes.at(-1)!].map(({ count }) => count > 0)).toEqual([true, false]);
});

it("leaves snow without stones, and lets little grass through it", () => {
  const [winter, lake] = (["raureif", "spiegelsee"] as const).map((id) => {
    const world = worldOf(id);
    const { cover } = coverOf(world, 30);
    const { x, z } = world.route.pointAt(2900);
    cover.refresh(x, z, true);
    return cover.meshes.flatMap(shown);
  });
  expect(winter.length).toBeGreaterThan(0);
  expect(winter.length).toBeLessThan(0.5 * lake.length);
  expect(winter.filter(({ keep }) => keep < 0)).toEqual([]);
  expect(lake.filter(({ keep }) => keep < 0)).not.toEqual([]);
});

it("lets tufts and stones grow on a pass up to the snow, where hardly a stone looks out", () => {
  const world = worldOf("falkenjoch-runde");
  const [pass, snow] = [28_000, 24_000].map((at) => {
    const { cover } = coverOf(world, 30);
    const { x, z } = world.route.pointAt(at);
    cover.refresh(x, z, true);
    const plants = cover.meshes.flatMap(shown);
    return {
      tufts: plants.filter(({ keep }) => keep >= 0).length,
      stones: plants.filter(({ keep }) => keep < 0).length,
    };
  });
  expect(pass.tufts).toBeGreaterThan(100);
  expect(pass.stones).toBeGreaterThan(100);
  expect(snow.tufts).toBe(0);
  expect(snow.stones).toBeLessThan(0.1 * pass.stones);
});

it("keeps tunnels clear of stones and grass", () => {
  const world = worldOf("falkenjoch-runde");
  const { cover } = coverOf(world, 30);
  const {
    route,
    route: {
      tunnels: [[entranceM, exitM]],
    },
    grid,
  } = world;
  for (let at = entranceM + 30; at < exitM - 30; at += 60) {
    const { x, z } = route.pointAt(at);
    cover.refresh(x, z, true);
    expect(cover.meshes.flatMap(shown).filter((plant) => grid.dRoadAt(plant.x, plant.z) < 8.5)).toEqual([]);
  }
  cover.dispose();
});

it("knows the ground's noise as a small copy of the picture would show it", () => {
  const [large, small] = [detailImage(512), softDetailImage(64)];
  const off = [0, 0, 0, 0];
  for (let k = 0; k < small.length; k++) {
    const [i, j, channel] = [(k >> 2) % 64, Math.floor(k / 256), k % 4];
    let sum = 0;
    for (let y = 0; y < 8; y++)
      for (let x = 0; x < 8; x++) sum += large[4 * (512 * ((8 * j + y - 4) & 511) + ((8 * i + x - 4) & 511)) + channel];
    off[channel] += Math.abs(sum / 64 - small[k]) / (64 * 64);
  }
  for (const mean of off) expect(mean).toBeLessThan(16);
});

it("lets nothing grow between the stones of a village's square", () => {
  const world = worldOf("spiegelsee");
  const { x, z } = villageHomes(world, 1).square!;
  const [sideM, rimM] = [12, 0.4];
  const growing = () => {
    const { cover, groundAt } = coverOf(world, 30);
    cover.refresh(x, z, true);
    const plants = cover.meshes.flatMap(shown);
    cover.dispose();
    return {
      groundAt,
      around: plants.length,
      inside: plants.filter((plant) => Math.max(Math.abs(plant.x - x), Math.abs(plant.z - z)) < sideM / 2 - rimM)
        .length,
    };
  };
  const { groundAt, inside } = growing();
  pavedSquare({ world, groundAt }, { x, z, yaw: 0, w: sideM, d: sideM }, new Vector3());
  const paved = growing();
  expect([inside > 50, paved.inside, paved.around > 300]).toEqual([true, 0, true]);
});

it("lets stalks stand in line along the edges of fields, with grass beside them, and none on plain machines", () => {
  const world = worldOf("weitblick");
  const { x, z } = world.route.pointAt(39_740);
  const { fields } = world.theme;
  const [{ cover }, { cover: plainest }] = [56, 16].map((radius) => coverOf(world, radius));
  const placed = [cover, plainest].map((one) => {
    one.refresh(x, z, true);
    const [stalks, others] = [true, false].map((isStand) =>
      one.meshes.filter(({ geometry }) => geometry.hasAttribute("uv") === isStand).flatMap(shown),
    );
    return { stalks, others };
  });
  const [{ stalks, others }, { stalks: onPlain }] = placed;
  const edgeOf = (plant: Shown) => cropPlotAt(fields!, world.def.seed, plant.x, plant.z).edge;
  expect(stalks.length).toBeGreaterThan(2000);
  expect(stalks.length).toBeLessThan(6000);
  expect(Math.min(...stalks.map(edgeOf))).toBeGreaterThan(0.775 * fields!.margin + 0.4);
  expect(Math.min(...stalks.map((plant) => world.grid.dRoadAt(plant.x, plant.z)))).toBeGreaterThan(10.4);
  expect(others.some((plant) => edgeOf(plant) > fields!.margin && world.grid.dRoadAt(plant.x, plant.z) > 8.6)).toBe(
    true,
  );
  expect(onPlain).toEqual([]);
  cover.dispose();
  plainest.dispose();
});

it("has room for all that grows around a rider between fields at the finest quality", () => {
  const world = worldOf("weitblick");
  const { cover } = coverOf(world, 80);
  const { x, z } = world.route.pointAt(74_476);
  cover.refresh(x, z, true);
  expect(
    cover.meshes.filter(({ count, instanceMatrix: { array } }) => count > 0 && count === array.length / 16),
  ).toEqual([]);
  expect(Math.max(...cover.meshes.map(({ count }) => count))).toBeGreaterThan(6000);
  cover.dispose();
});

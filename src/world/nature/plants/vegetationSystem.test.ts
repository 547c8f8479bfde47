import { Color, ConeGeometry, Vector3 } from "three";
import { expect, it } from "vitest";
import { whole } from "../../../core/steps";
import type { WorldModel } from "../../files/models/worldModel";
import { qualityPreset } from "../../quality/preset";
import { routeCatalog } from "../../routes/catalog";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { shortModelRange } from "../../scenery/catalog/shortModelRange";
import { VegetationSystem } from "./vegetationSystem";

const worldOf = (id: string) => buildWorldLayout(routeCatalog.find((entry) => entry.id === id)!);
const veg = (tier: "low" | "high" | "ultra") => qualityPreset(tier, false).veg;

it("plants what is in reach, keeps it a little longer, and frees it all", () => {
  const world = worldOf("rebenhang");
  const plants = whole(VegetationSystem.steps(world, (x, z) => world.grid.heightAt(x, z), veg("low"), new Map()));
  const { x, z } = world.route.pointAt(29_870);
  expect(plants.stream(x, z, 0)).toBe(false);
  expect(plants.tileCount).toBe(1);
  expect(plants.stream(x, z, Infinity)).toBe(true);
  plants.setQuality(veg("low"));
  plants.refreshAll(new Vector3(x, 0, z), 1, 0);
  const counts = Object.fromEntries(
    plants.kinds.map(({ kind, layers }) => [kind, layers.reduce((sum, layer) => sum + layer.triangles, 0)]),
  );
  expect(counts.vine).toBeGreaterThan(0);
  expect(counts.broadleaf + counts.poplar).toBeGreaterThan(0);
  const near = plants.tileCount;
  plants.stream(x + 100, z, Infinity);
  expect(plants.tileCount).toBeGreaterThan(near);
  plants.stream(x + 5000, z, Infinity);
  expect(plants.tileCount).toBeLessThan(1.2 * near);
  expect(shortModelRange()).toBe(true);
  plants.dispose();
  expect([plants.tileCount, plants.group.children, shortModelRange()]).toEqual([0, [], false]);
});

it("refreshes one layer per frame once the rider has moved on, and all after a cut", () => {
  const world = worldOf("spiegelsee");
  const plants = whole(VegetationSystem.steps(world, () => 0, veg("high"), new Map()));
  const at = new Vector3(0, 0, 0);
  plants.stream(0, 0, Infinity);
  plants.refreshAll(at, 1, 0);
  const refreshed: number[] = [];
  plants.layers.forEach((layer, i) => {
    layer.refresh = () => {
      refreshed.push(i);
    };
  });
  const ride = (frames: number, dirX = 1) => {
    refreshed.length = 0;
    for (let i = 0; i < frames; i++) plants.update(i, at, dirX, 0);
    return refreshed;
  };
  at.x = 11;
  expect(ride(20)).toEqual([]);
  at.x = 13;
  expect(ride(20)).toEqual(plants.layers.map((_, i) => i));
  // A cut to a camera that looks back.
  expect(ride(1, -1)).toEqual(plants.layers.map((_, i) => i));
  plants.dispose();
});

it.each([
  { ride: "on the flat", speedMs: 9, fps: 60 },
  { ride: "fast, on a slow machine", speedMs: 14, fps: 15 },
  { ride: "and looks aside again and again", speedMs: 9, fps: 60, glanceS: 0.1 },
])("renews the lists of all layers in time for who rides $ride", ({ speedMs, fps, glanceS = 0 }) => {
  const world = worldOf("spiegelsee");
  const plants = whole(VegetationSystem.steps(world, () => 0, veg("high"), new Map()));
  const at = new Vector3(0, 0, 0);
  plants.refreshAll(at, 1, 0);
  const renewedM = plants.layers.map(() => 0);
  let oldestM = 0;
  plants.layers.forEach((layer, i) => {
    layer.refresh = (x) => {
      renewedM[i] = x;
    };
  });
  for (let frame = 1; at.x < 200; frame++) {
    at.x = (speedMs * frame) / fps;
    const turned = (frame / fps) % 1 < glanceS ? 0.4 : 0;
    plants.update(frame / fps, at, Math.cos(turned), Math.sin(turned));
    oldestM = Math.max(oldestM, at.x - Math.min(...renewedM));
  }
  // The lists of a layer reach 16 m ahead.
  expect(oldestM).toBeLessThan(16 + speedMs / fps);
  plants.dispose();
});

it("shows trees as far as the air lets them be seen", () => {
  const world = worldOf("spiegelsee");
  const plants = whole(VegetationSystem.steps(world, () => 0, veg("high"), new Map()));
  plants.setQuality(veg("ultra"));
  const radii = Object.fromEntries(
    plants.kinds.map(({ kind, layers: [{ nearR, farR, shadowFar }] }) => [kind, [nearR, farR, shadowFar]]),
  );
  expect(radii).toMatchObject({ broadleaf: [360, 910, 170], bush: [180, 910, 170], poplar: [360, 910, 170] });
  plants.dispose();
});

it("keeps a rock's outline in the distance, and changes large ones further away", () => {
  const cone = (name: string): WorldModel => {
    const geometry = new ConeGeometry(1, 2, 7).translate(0, 1, 0).toNonIndexed().deleteAttribute("uv");
    geometry.setAttribute("color", geometry.attributes.normal.clone());
    return { name, size: new Vector3(2, 2, 2), parts: [{ name: "fels", color: new Color(0.5, 0.3, 0.2), geometry }] };
  };
  const names = ["rk_red_strata", "nb_wuestenbrocken"];
  const plants = whole(
    VegetationSystem.steps(
      worldOf("rotfels"),
      () => 0,
      veg("high"),
      new Map(names.flatMap((name) => [name, `${name}_low`]).map((name) => [name, cone(name)])),
    ),
  );
  plants.setQuality(veg("high"));
  const [large, small] = names.map((name) => plants.layers.find(({ group }) => group.name === name)!);
  const { position } = large.far!.geometry.attributes;
  const places = Array.from({ length: position.count }, (_, i) => new Vector3().fromBufferAttribute(position, i));
  const topM = Math.max(...places.map(({ y }) => y));
  const wideM = (all: readonly Vector3[]) => Math.max(...all.map(({ x, z }) => Math.hypot(x, z)));
  expect(wideM(places.filter(({ y }) => y > 0.6 * topM))).toBeLessThan(0.5 * wideM(places));
  expect(large.nearR).toBeGreaterThan(2 * small.nearR);
  plants.dispose();
});

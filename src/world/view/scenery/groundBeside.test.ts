import type { BufferGeometry, Mesh } from "three";
import { expect, it } from "vitest";
import { Disposer } from "../../../core/disposer";
import { StepRunner } from "../../../core/steps";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { buildRoadSection } from "../../road/buildRoadSection";
import { createRoadKit } from "../../road/roadKit";
import { routeEntryById } from "../../routes/catalog";
import { TerrainMaterial } from "../../terrain/surface/terrainMaterial";
import { texturePackFor } from "../../terrain/surface/texturePacks";
import { acquireWorldTextures, releaseWorldTextures } from "../../terrain/surface/worldTextures";
import { Terrain } from "../../terrain/terrain";
import { groundBeside } from "./groundBeside";

it("lets things stand on the verge as it is drawn, not in it", () => {
  const owned = new Disposer();
  const world = buildWorldLayout(routeEntryById("spiegelsee")!);
  const textures = acquireWorldTextures(() => ({ getContext: () => null }) as unknown as HTMLCanvasElement);
  owned.defer(releaseWorldTextures);
  const { material } = owned.own(
    new TerrainMaterial({ theme: world.theme, seed: 1, textures, set: texturePackFor(world.theme.id) }),
  );
  const { a, b, villages } = world.sections[3];
  const { x, z } = world.route.pointAt((a + b) / 2);
  const terrain = owned.own(new Terrain(world, material));
  while (!terrain.update(x, z, Infinity));
  const run = new StepRunner(buildRoadSection(world, owned.own(createRoadKit(textures, material)), a, b, villages));
  run.runUntil(Infinity);
  const { group } = owned.own(run.result!);

  const groundAt = groundBeside(world, (atX, atZ) => terrain.heightAt(atX, atZ));
  const offM: number[] = [];
  for (const mesh of group.children as Mesh<BufferGeometry>[]) {
    if (mesh.material !== material) continue;
    const { position } = mesh.geometry.attributes;
    for (let i = 0; i < position.count; i++) {
      const [vergeX, vergeZ] = [position.getX(i) + group.position.x, position.getZ(i) + group.position.z];
      const { nearD } = world.field.base(vergeX, vergeZ);
      if (nearD > 5.7 && nearD < 8) offM.push(groundAt(vergeX, vergeZ) - position.getY(i));
    }
  }
  expect(offM.length).toBeGreaterThan(1000);
  expect(Math.min(...offM)).toBeGreaterThan(-0.02);
  // In narrow bends and at forks, a verge's outer edge dives below the next road's.
  expect(offM.filter((m) => m > 0.03).length).toBeLessThan(0.01 * offM.length);
  owned.dispose();
});

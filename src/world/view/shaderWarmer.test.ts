import { BoxGeometry, DataTexture, Group, Mesh, MeshStandardMaterial, type Texture } from "three";
import { expect, it, onTestFinished, vi } from "vitest";
import { countingRenderer, held } from "../../../tests/tools/countingRenderer";
import { SmallWorld } from "../../../tests/tools/smallWorld";
import { ShaderWarmer } from "./shaderWarmer";

function stage() {
  const renderer = countingRenderer();
  renderer.shadowMap.enabled = true;
  const world = new SmallWorld();
  return { renderer, world, warmer: new ShaderWarmer(renderer, world.scene, world.camera, () => false) };
}

it("uploads each texture once, ahead of the first frame", async () => {
  const { renderer, world, warmer } = stage();
  const upload = vi.spyOn(renderer, "initTexture");
  expect(await warmer.texturenImLeerlauf()).toBeGreaterThan(3);
  expect(await warmer.texturenImLeerlauf()).toBe(0);
  const uploaded = upload.mock.calls.map(([texture]) => texture as Texture);
  expect(new Set(uploaded).size).toBe(uploaded.length);
  warmer.dispose();
  world.dispose();
});

it("leaves a frame nothing to compile, not even for shadows", async () => {
  const { renderer, world, warmer } = stage();
  await warmer.bereit;
  await renderer.compileAsync(world.scene, world.camera);
  const programs = renderer.info.programs!.length;
  renderer.render(world.scene, world.camera);
  expect(renderer.info.programs).toHaveLength(programs);
  warmer.dispose();
  world.dispose();
});

it("hides what is new until it is ready, also when two warm-ups wait for it", async () => {
  const { world, warmer } = stage();
  const [group, mesh] = [new Group(), new Mesh(new BoxGeometry(), new MeshStandardMaterial({ name: "new" }))];
  mesh.layers.set(3);
  world.scene.add(group);
  group.add(mesh);
  world.scene.add(mesh);
  expect(mesh.layers.mask).toBe(2 ** 31);
  await expect.poll(() => [group.layers.mask, mesh.layers.mask]).toEqual([1, 1 << 3]);
  warmer.dispose();
  world.dispose();
});

it("prepares nothing that has left before its turn: nobody would free it any more", async () => {
  const { renderer, world, warmer } = stage();
  await warmer.bereit;
  const group = new Group();
  const parts = Array.from({ length: 300 }, () => {
    const map = new DataTexture(new Uint8Array(4));
    map.needsUpdate = true;
    return [new BoxGeometry(), new MeshStandardMaterial({ map }), map] as const;
  });
  for (const [shape, paint] of parts) group.add(new Mesh(shape, paint));
  world.scene.add(group);
  world.scene.remove(group);
  for (const part of parts.flat()) part.dispose();
  await expect.poll(() => group.layers.mask).toBe(1);
  warmer.dispose();
  world.dispose();
  expect(held(renderer)).toEqual({ geometries: 0, textures: 0, programs: 0 });
});

it("lets go of textures that outlive it: through them, each world that was ever ridden stayed in memory", () => {
  const { world, warmer } = stage();
  const map = new DataTexture(new Uint8Array(4));
  const listeners = () => (map as unknown as { _listeners?: { dispose?: unknown[] } })._listeners?.dispose?.length ?? 0;
  world.scene.add(new Mesh(new BoxGeometry(), new MeshStandardMaterial({ map })));
  expect(listeners()).toBe(1);
  warmer.dispose();
  expect(listeners()).toBe(0);
  world.dispose();
});

it("is ready even when the graphics card refuses", async () => {
  const renderer = countingRenderer();
  renderer.shadowMap.enabled = true;
  vi.spyOn(renderer, "compileAsync").mockRejectedValue(new Error("lost"));
  // The clock of a slow machine: the page gets its turn after each part, and sees what failed before all have begun.
  let nowMs = 0;
  const clock = vi.spyOn(performance, "now").mockImplementation(() => (nowMs += 20));
  onTestFinished(() => clock.mockRestore());
  const world = new SmallWorld();
  const warmer = new ShaderWarmer(renderer, world.scene, world.camera, () => true);
  await expect(warmer.bereit).resolves.toBeUndefined();
  warmer.dispose();
  world.dispose();
});

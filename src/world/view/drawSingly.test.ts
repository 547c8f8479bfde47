import {
  BoxGeometry,
  DirectionalLight,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  PerspectiveCamera,
  PlaneGeometry,
  Scene,
  WebGLRenderTarget,
} from "three";
import { expect, it } from "vitest";
import { countingRenderer } from "../../../tests/tools/countingRenderer";
import { drawInParts, drawSingly } from "./drawSingly";

it("draws one thing for each shader, and leaves all as it was", async () => {
  const renderer = countingRenderer();
  const [box, plain, lit] = [new BoxGeometry(), new MeshBasicMaterial(), new MeshStandardMaterial()];
  const things = [new Mesh(box, plain), new Mesh(new PlaneGeometry(), plain), new Mesh(box, lit)];
  things[2].layers.enable(3);
  // The last one is behind the camera.
  things[2].position.z = 50;
  const scene = new Scene().add(...things) as Scene;
  const camera = new PerspectiveCamera();
  await renderer.compileAsync(scene, camera);
  renderer.info.reset();
  const drawn = new WeakSet<object>();
  const draw = () => [...drawSingly(renderer, scene, camera, drawn)];
  expect([draw(), draw()]).toEqual([[1 / 3, 1], []]);
  expect(renderer.info.render.calls).toBe(2);
  expect([things.map(({ layers, frustumCulled }) => [layers.mask, frustumCulled]), renderer.getScissorTest()]).toEqual([
    [
      [1, true],
      [1, true],
      [9, true],
    ],
    false,
  ]);
});

it("brings all that the camera sees to the graphics card in parts, and leaves shadows, mirrors and layers as they were", () => {
  const renderer = countingRenderer();
  renderer.shadowMap.enabled = true;
  const sun = new DirectionalLight();
  sun.castShadow = true;
  const things = Array.from({ length: 100 }, () => new Mesh(new BoxGeometry(), new MeshStandardMaterial()));
  for (const thing of things) {
    thing.castShadow = true;
    thing.position.z = -10;
  }
  // Behind the camera.
  things[99].position.z = 50;
  things[3].layers.enable(3);
  const scene = new Scene().add(sun, ...things) as Scene;
  let mirrored = 0;
  scene.onBeforeRender = () => {
    mirrored++;
  };
  const camera = new PerspectiveCamera();
  renderer.info.reset();
  const parts: number[] = [];
  for (const _ of drawInParts(renderer, scene, camera, new WebGLRenderTarget(1, 1)))
    parts.push(renderer.info.render.calls);
  expect(parts).toEqual([40, 80, 99]);
  expect([
    renderer.info.memory.geometries,
    mirrored,
    renderer.getRenderTarget(),
    things[3].layers.mask,
    sun.shadow.map,
  ]).toEqual([99, 0, null, 9, null]);
  renderer.render(scene, camera);
  expect([mirrored, sun.shadow.map !== null]).toEqual([1, true]);
});

import { BoxGeometry, Mesh, MeshBasicMaterial, MeshStandardMaterial, PerspectiveCamera, PlaneGeometry, Scene } from "three";
import { expect, it } from "vitest";
import { countingRenderer } from "../../../tests/tools/countingRenderer";
import { drawSingly } from "./drawSingly";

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
  expect([things.map(({ layers, frustumCulled }) => [layers.mask, frustumCulled]), renderer.getScissorTest()]).toEqual([[[1, true], [1, true], [9, true]], false]);
});

import { BoxGeometry, Mesh, MeshStandardMaterial, PerspectiveCamera } from "three";
import { expect, it } from "vitest";
import { countingRenderer, held } from "./countingRenderer";
import { SmallWorld } from "./smallWorld";
import { textureUnits } from "./textureUnits";

const nothing = { geometries: 0, textures: 0, programs: 0 };

it("counts what a frame draws and holds, and back to zero", () => {
  const renderer = countingRenderer();
  renderer.shadowMap.enabled = true;
  const world = new SmallWorld();
  renderer.render(world.scene, world.camera);
  // Ground, trees, 6 sides of the house, glow and sprite; the two suns draw trees and house once more.
  expect(renderer.info.render).toMatchObject({
    calls: 10 + 2 * 7,
    triangles: 2 + 5 * 16 + 12 + 12 + 2 + 2 * (5 * 16 + 12),
  });
  // Five textures are read, the sixth isn't; each shadow map has colour and depth.
  expect(held(renderer)).toEqual({ geometries: 3, textures: 5 + 2 * 2, programs: 6 });
  // Colour, normals, two shadow maps and the renderer's lookup texture.
  expect(textureUnits(renderer)[0]).toEqual({ name: "ground", units: 5 });

  world.dispose();
  expect(held(renderer)).toEqual(nothing);
});

it("starts at zero and adds up until it is reset", () => {
  const renderer = countingRenderer();
  expect({ ...renderer.info.memory, programs: renderer.info.programs?.length }).toEqual(nothing);
  const box = new Mesh(new BoxGeometry(), new MeshStandardMaterial());
  const camera = new PerspectiveCamera();
  camera.position.z = 3;
  renderer.render(box, camera);
  renderer.render(box, camera);
  expect(renderer.info.render).toMatchObject({ calls: 2, triangles: 24 });
  renderer.info.reset();
  expect(renderer.info.render.calls).toBe(0);
});

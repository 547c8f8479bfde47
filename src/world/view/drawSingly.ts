import type { Camera, Object3D, Scene, WebGLRenderer } from "three";
import { materialsOf } from "./handfuls";

/**
 * Draws, into a single pixel, one thing for each shader that isn't in `drawn` yet, wherever the camera looks. Gives the share of all things that is done.
 * Where the processor draws, it translates each shader with its first use, for up to a second: together they take more than ten.
 */
export function* drawSingly(renderer: WebGLRenderer, scene: Scene, camera: Camera, drawn: WeakSet<object>): Generator<number> {
  const things: Object3D[] = [];
  scene.traverseVisible((object) => { if (materialsOf(object).length > 0) things.push(object); });
  for (const [i, thing] of things.entries()) {
    const shaders = materialsOf(thing).flatMap((material) => (renderer.properties.get(material) as { currentProgram?: object }).currentProgram ?? []);
    if (shaders.every((shader) => drawn.has(shader))) continue;
    shaders.forEach((shader) => drawn.add(shader));
    const { frustumCulled } = thing;
    const masks = things.map(({ layers }) => layers.mask);
    for (const { layers } of things) layers.mask = 0;
    thing.layers.mask = masks[i];
    thing.frustumCulled = false;
    renderer.setScissor(0, 0, 1, 1);
    renderer.setScissorTest(true);
    try {
      renderer.render(scene, camera);
      renderer.getContext().finish();
    } finally {
      renderer.setScissorTest(false);
      thing.frustumCulled = frustumCulled;
      things.forEach(({ layers }, at) => { layers.mask = masks[at]; });
    }
    yield (i + 1) / things.length;
  }
}

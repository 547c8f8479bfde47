import { type Camera, Object3D, type Scene, type WebGLRenderer, type WebGLRenderTarget } from "three";
import { materialsOf } from "./handfuls";

const thingsAtOnce = 40;

function drawnThings(scene: Scene): Object3D[] {
  const things: Object3D[] = [];
  scene.traverseVisible((object) => {
    if (materialsOf(object).length > 0) things.push(object);
  });
  return things;
}

/** Has some of the things drawn, and none of the others. */
function drawOnly(some: ReadonlySet<Object3D>, things: readonly Object3D[], draw: () => void): void {
  const masks = things.map(({ layers }) => layers.mask);
  for (const thing of things) if (!some.has(thing)) thing.layers.mask = 0;
  try {
    draw();
  } finally {
    things.forEach(({ layers }, at) => {
      layers.mask = masks[at];
    });
  }
}

/**
 * Draws, into a single pixel, one thing for each shader that isn't in `drawn` yet, wherever the camera looks. Yields
 * the share of all things that is done. Without a graphics card, the first use of a shader takes up to a second, and
 * that of all together more than ten.
 */
export function* drawSingly(
  renderer: WebGLRenderer,
  scene: Scene,
  camera: Camera,
  drawn: WeakSet<object>,
): Generator<number> {
  const things = drawnThings(scene);
  for (const [i, thing] of things.entries()) {
    const shaders = materialsOf(thing).flatMap(
      (material) => (renderer.properties.get(material) as { currentProgram?: object }).currentProgram ?? [],
    );
    if (shaders.every((shader) => drawn.has(shader))) continue;
    shaders.forEach((shader) => drawn.add(shader));
    const { frustumCulled } = thing;
    thing.frustumCulled = false;
    renderer.setScissor(0, 0, 1, 1);
    renderer.setScissorTest(true);
    try {
      drawOnly(new Set([thing]), things, () => renderer.render(scene, camera));
      renderer.getContext().finish();
    } finally {
      renderer.setScissorTest(false);
      thing.frustumCulled = frustumCulled;
    }
    yield (i + 1) / things.length;
  }
}

/**
 * Draws what the camera sees a part at a time, without shadows and mirrors, into a target of a pixel. Whatever is drawn
 * for the first time goes to the graphics card: all of a world at once would hold up the first frame.
 */
export function* drawInParts(
  renderer: WebGLRenderer,
  scene: Scene,
  camera: Camera,
  target: WebGLRenderTarget,
): Generator<void> {
  const things = drawnThings(scene);
  const { shadowMap } = renderer;
  const mirror = scene.onBeforeRender.bind(scene);
  for (let from = 0; from < things.length; from += thingsAtOnce) {
    const before = renderer.getRenderTarget();
    scene.onBeforeRender = () => {};
    shadowMap.autoUpdate = false;
    renderer.setRenderTarget(target);
    try {
      drawOnly(new Set(things.slice(from, from + thingsAtOnce)), things, () => renderer.render(scene, camera));
    } finally {
      renderer.setRenderTarget(before);
      shadowMap.autoUpdate = true;
      scene.onBeforeRender = mirror;
    }
    yield;
  }
}

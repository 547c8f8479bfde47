import { HalfFloatType, PMREMGenerator, Scene, Vector2, WebGLRenderer, WebGLRenderTarget } from "three";
import { EffectComposer } from "three/addons/postprocessing/EffectComposer.js";
import { GTAOPass } from "three/addons/postprocessing/GTAOPass.js";
import { OutputPass } from "three/addons/postprocessing/OutputPass.js";
import { RenderPass } from "three/addons/postprocessing/RenderPass.js";
import { UnrealBloomPass } from "three/addons/postprocessing/UnrealBloomPass.js";
import { expect, it } from "vitest";
import { countingRenderer, held, startCounting } from "./countingRenderer";
import { SmallWorld } from "./smallWorld";
import { textureUnits } from "./textureUnits";

function counts(renderer: WebGLRenderer): unknown[] {
  const { calls, triangles } = renderer.info.render;
  return [
    calls,
    triangles,
    held(renderer),
    textureUnits(renderer)
      .map(({ name, units }) => `${name}: ${units}`)
      .toSorted(),
  ];
}

/** A frame drawn plainly, with reflections, and with effects; then what is left of all that. */
function liveThrough(renderer: WebGLRenderer): unknown[] {
  const seen: unknown[] = [];
  renderer.shadowMap.enabled = true;
  const world = new SmallWorld();
  renderer.render(world.scene, world.camera);
  seen.push(counts(renderer));

  const reflections = new PMREMGenerator(renderer);
  const environment = reflections.fromScene(new Scene());
  world.scene.environment = environment.texture;
  renderer.render(world.scene, world.camera);
  seen.push(counts(renderer));

  const composer = new EffectComposer(renderer, new WebGLRenderTarget(64, 64, { type: HalfFloatType, samples: 4 }));
  composer.addPass(new RenderPass(world.scene, world.camera));
  composer.addPass(new GTAOPass(world.scene, world.camera, 64, 64));
  composer.addPass(new UnrealBloomPass(new Vector2(64, 64), 1, 1, 1));
  composer.addPass(new OutputPass());
  composer.render();
  seen.push(counts(renderer));

  for (const part of [...composer.passes, composer, environment, reflections, world]) part.dispose();
  return [...seen, held(renderer)];
}

it("counts as the real renderer does", () => {
  const real = startCounting(new WebGLRenderer());
  const counted = liveThrough(countingRenderer());
  expect(counted).toEqual(liveThrough(real));
  expect(counted.at(-1)).toMatchObject({ geometries: 0, textures: 0 });
  real.dispose();
  real.forceContextLoss();
});

import { DirectionalLight, PerspectiveCamera, Scene, Vector3 } from "three";
import { bench } from "../../../tests/tools/bench";
import { countingRenderer } from "../../../tests/tools/countingRenderer";
import { frameBudgets } from "../../../tests/tools/frameBudgets";
import { StepRunner } from "../../core/steps";
import { qualityPreset } from "../quality/preset";
import { tiers } from "../quality/tiers";
import type { WorldLayout } from "../records";
import { unmirroredLayer } from "../shaders/mirrors";
import { boxDistance } from "../space/cells";
import { routeCatalog } from "../routes/catalog";
import { Terrain } from "../terrain/terrain";
import { TerrainMaterial } from "../terrain/surface/terrainMaterial";
import { texturePackFor } from "../terrain/surface/texturePacks";
import { acquireWorldTextures, releaseWorldTextures } from "../terrain/surface/worldTextures";
import { tileSteps } from "../terrain/tiles/tileGeometry";
import { buildWorldLayout } from "../landscape/worldLayout";
import { buildRoadSection } from "./buildRoadSection";
import { createRoadKit } from "./roadKit";

/** Share of a frame's budget that ground and road may take together. */
const share = 0.4;
const blankCanvas = () => ({ getContext: () => null }) as unknown as HTMLCanvasElement;

for (const entry of routeCatalog) {
  bench(`ground and road of ${entry.id}`, ({ count, time }) => {
    const world = buildWorldLayout(entry);
    const textures = acquireWorldTextures(blankCanvas);
    const ground = new TerrainMaterial({
      theme: world.theme,
      seed: entry.seed,
      textures,
      set: texturePackFor(world.theme.id),
    });
    const kit = createRoadKit(textures, ground.material);
    const build = (section: WorldLayout["sections"][number]) =>
      buildRoadSection(
        world,
        kit,
        section.a,
        section.b,
        section.villages,
        section.link === undefined ? undefined : world.links[section.link],
      );

    for (const tier of tiers) {
      let [calls, triangles] = [0, 0];
      for (const at of [0, 0.3, 0.7]) {
        const drawn = drawnAt(world, at * world.route.length, tier, ground, build);
        calls = Math.max(calls, drawn.calls);
        triangles = Math.max(triangles, drawn.triangles);
      }
      count(`draw calls, ${tier}`, calls, share * frameBudgets[tier].calls);
      count(`triangles, ${tier}`, triangles, share * frameBudgets[tier].triangles);
    }

    let k = 0;
    let steps = build(world.sections[0]);
    time("a step of a road section: see the worst", () => {
      const step = steps.next();
      if (!step.done) return;
      step.value.dispose();
      steps = build(world.sections[++k % world.sections.length]);
    });
    steps.return(undefined as never);
    for (const level of [0, 1, 2] as const) {
      let n = 0;
      time(`a tile of ground, level ${level}`, () => {
        const { x, z } = world.route.pointAt(700 * n++);
        const run = new StepRunner(
          tileSteps(world, [Math.floor(x / 128) * 128, Math.floor(z / 128) * 128], level, [x, z]),
        );
        run.runUntil(Infinity);
        run.result!.geometry.dispose();
      });
    }
    kit.dispose();
    ground.dispose();
    releaseWorldTextures();
  });
}

/** What a rider's view draws, shadows included. */
function drawnAt(
  world: WorldLayout,
  distanceM: number,
  tier: (typeof tiers)[number],
  { material }: TerrainMaterial,
  build: (section: WorldLayout["sections"][number]) => ReturnType<typeof buildRoadSection>,
) {
  const quality = qualityPreset(tier, false);
  const { x, z, alt, dirX, dirZ } = world.route.pointAt(distanceM);
  const scene = new Scene();
  const terrain = Object.assign(new Terrain(world, material), {
    minLod: quality.terrainMinLod,
    near0: quality.terrainNear0,
    near1: quality.terrainNear1,
  });
  for (let round = 0; round < 4; round++) terrain.update(x, z, Infinity);
  scene.add(terrain.group);
  const roads = [...world.sections, ...world.linkSections]
    .filter(({ box }) => boxDistance(box, x, z) < 1.3 * quality.viewDistance)
    .map((section) => {
      const run = new StepRunner(build(section));
      run.runUntil(Infinity);
      scene.add(run.result!.group);
      return run.result!;
    });
  const renderer = countingRenderer();
  renderer.shadowMap.enabled = true;
  for (const [size, radiusM] of [
    [quality.shadowMapSize, quality.shadowNearR],
    [quality.shadowFarSize, quality.shadowFarR],
  ]) {
    if (size === 0) continue;
    const sun = new DirectionalLight();
    sun.castShadow = true;
    sun.target.position.set(x, alt, z);
    sun.position.set(x + 100, alt + 200, z + 100);
    Object.assign(sun.shadow.camera, { left: -radiusM, right: radiusM, top: radiusM, bottom: -radiusM, far: 600 });
    scene.add(sun, sun.target);
  }
  const camera = new PerspectiveCamera(62, 16 / 9, 0.3, 9000);
  camera.layers.enable(unmirroredLayer);
  camera.position.set(x - 6 * dirX, alt + 2.5, z - 6 * dirZ);
  camera.lookAt(new Vector3(x + 20 * dirX, alt + 1, z + 20 * dirZ));
  renderer.render(scene, camera);
  const { calls, triangles } = renderer.info.render;
  terrain.dispose();
  for (const road of roads) road.dispose();
  return { calls, triangles };
}

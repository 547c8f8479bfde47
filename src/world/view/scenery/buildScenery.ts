import type { PerspectiveCamera, Scene } from "three";
import type { Disposer } from "../../../core/disposer";
import { StepRunner, type Steps } from "../../../core/steps";
import { enterScene, settleWithin } from "../../files/assets";
import { preloadModels } from "../../files/models/worldModels";
import type { BuildSite } from "../../landscape/buildSite";
import type { WorldWeather } from "../../nature/weather/worldWeather";
import type { QualityPreset } from "../../quality/preset";
import type { WorldLayout } from "../../records";
import { createRoadKit, loadRoadPhotos } from "../../road/roadKit";
import { roadsideHeight } from "../../road/section/profiles";
import type { Figures } from "../../riders/figure/figures";
import { Terrain } from "../../terrain/terrain";
import { PhotoTexturePacks } from "../../terrain/surface/photoTexturePacks";
import { TerrainMaterial } from "../../terrain/surface/terrainMaterial";
import { texturePackFor, texturePackKey } from "../../terrain/surface/texturePacks";
import type { WorldTextureSet } from "../../terrain/surface/worldTextures";
import type { WorldLight } from "../light/worldLight";
import { PickupRings } from "../pickupRings";
import { emptyFigures, type WorldProviders } from "../providers";
import type { SectionKits } from "../sections/sectionJob";
import { SectionStream } from "../sections/sectionStream";
import { aheadPoints } from "./aheadPoints";
import { MountainBackdrop } from "./mountainBackdrop";
import { fitTerrain, Scenery } from "./scenery";

/** From a road's middle, as far as its own shape shows above the land. */
const vergeReachM = 8;
const patienceMs = 12_000;

export interface ScenerySite {
  world: WorldLayout;
  scene: Scene;
  textures: WorldTextureSet;
  providers: WorldProviders;
  light: WorldLight;
  /** Frees all of it, also what is made after its end. */
  owned: Disposer;
  /** Aborted when the rider leaves. */
  signal: AbortSignal;
  profile: () => QualityPreset;
  isMobile: boolean;
  /** At the ride's start. */
  camera: PerspectiveCamera;
  /** The world's weather, once its sky stands. */
  weather: () => Promise<WorldWeather>;
  /** Tells of a stage that stands, and lets the page breathe. */
  stage: (share: number) => Promise<void>;
  report: (share: number) => void;
  compileFirst: SectionKits["compileFirst"];
}

/** Builds what stands in a world, as far as it is seen from the start. */
export async function buildScenery(site: ScenerySite): Promise<{ scenery: Scenery; figures: Figures }> {
  const { world, world: { def, theme, route }, scene, textures, providers, light, owned, signal, camera, camera: { position }, stage } = site;
  const profile = site.profile();
  const isCity = def.city !== undefined;
  const pack = texturePackFor(texturePackKey(theme.id, isCity));
  const modelNames = new Set([...providers.vegetationModelNames(theme.id), ...providers.decorModelNames(world)]);
  enterScene(isCity ? `${theme.id}/stadt` : theme.id, modelNames, theme.atmosphere.hdri);
  const photos = owned.own(new PhotoTexturePacks(profile.tier, isCity, pack));
  const loading = {
    models: preloadModels([...modelNames], patienceMs, (done, all) => site.report(0.15 + 0.4 * done / all)),
    roadPhotos: loadRoadPhotos(pack),
    figures: settleWithin(providers.loadFigures(), patienceMs).then((figures) => owned.own(figures ?? emptyFigures())),
  };
  const weather = await site.weather();
  await stage(0.15);

  const ground = owned.own(new TerrainMaterial({ theme, seed: def.seed, textures, set: pack, photos }));
  void ground.loadPhotos();
  const terrain = owned.own(new Terrain(world, ground.material));
  scene.add(terrain.group);
  fitTerrain(terrain, profile);
  for (let round = 0; round < 6; round++) {
    if (terrain.update(position.x, position.z, Infinity, aheadPoints(route, 0))) break;
    await stage(0.2 + 0.04 * round);
  }
  await stage(0.45);

  const roadPhotos = await loading.roadPhotos;
  signal.throwIfAborted();
  const road = owned.own(createRoadKit(textures, ground.material, roadPhotos));
  road.setWet(weather.lighting.wet);
  road.usePhotos(photos);
  const water = owned.own(providers.createWater(world, textures, light.sunDir, profile.waterReflections));
  if (weather.lighting.replaceSky) water.setLighting(weather.lighting);
  water.stream(position.x, position.z, true);
  scene.add(water.group);
  await stage(0.55);

  const models = await loading.models;
  const figures = await loading.figures;
  signal.throwIfAborted();
  world.scenery.setFootprints(providers.landmarkKeepouts(world));
  const heightAt = (x: number, z: number) => terrain.heightAt(x, z);
  const groundAt = (x: number, z: number) => {
    const { nearD, foot } = world.field.base(x, z);
    return nearD <= vergeReachM ? Math.max(heightAt(x, z), foot + roadsideHeight(nearD)) : heightAt(x, z);
  };
  const buildSite: BuildSite = {
    layout: world, heightAt, groundAt, models, photos, textures, daylight: () => light.daylight, sunDir: light.sunDir, lampGlow: { value: 0 }, camera,
    get preset() { return site.profile(); },
  };
  const landmarks = owned.own(built(providers.buildLandmarkGroup(world, buildSite.daylight)));
  const signposts = owned.own(built(providers.buildSignposts(world, profile.legacy)));
  const buildings = owned.own(built(providers.createBuildings(buildSite)));
  const decor = owned.own(built((isCity ? providers.createCity : providers.createDecor)(buildSite)));
  const lamps = owned.own(providers.createLamps(buildSite));
  scene.add(landmarks.group, signposts.group);
  for (const { group } of [buildings, decor]) if (group) scene.add(group);

  const sections = owned.own(new SectionStream(world, scene, { road, buildings, decor, lamps, compileFirst: site.compileFirst }));
  for (const i of sections.wantedSections(0, position.x, position.z, 1200, 400)) {
    sections.build(i, Infinity);
    await stage(0.6);
  }
  await stage(0.72);

  const vegetation = owned.own(providers.createVegetation(world, heightAt, profile.veg, models, photos, groundAt));
  vegetation.stream(position.x, position.z, Infinity);
  const rings = owned.own(new PickupRings(route));
  const mountains = owned.own(new MountainBackdrop(world, scene, light.sunDir, light.sunGlow, site.isMobile || profile.legacy === 0 ? 0 : 1));
  scene.add(vegetation.group, rings.group, mountains.mesh);
  await stage(0.85);
  const scenery = new Scenery({
    world, photos, ground, terrain, road, water, landmarks, signposts, builders: [buildings, decor], lamps, lampGlow: buildSite.lampGlow, sections, vegetation, rings, mountains,
  });
  return { scenery, figures };
}

function built<T>(steps: Steps<T>): T {
  const job = new StepRunner(steps);
  job.runUntil(Infinity);
  return job.result!;
}

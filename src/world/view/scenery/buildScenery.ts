import type { Scene, Vector3 } from "three";
import type { Disposer } from "../../../core/disposer";
import { StepRunner } from "../../../core/steps";
import { enterScene, settleWithin } from "../../assets";
import type { WorldWeather } from "../../nature/weather/worldWeather";
import type { QualityPreset } from "../../quality/preset";
import type { WorldLayout } from "../../records";
import { createRoadKit, loadRoadPhotos } from "../../road/roadKit";
import { roadProfileHeight } from "../../routes/roadProfile";
import { preloadModels } from "../../scenery/worldModels";
import { Terrain } from "../../terrain/terrain";
import { applyPhotoTextures } from "../../terrain/surface/photoSurface";
import { PhotoTexturePacks } from "../../terrain/surface/photoTexturePacks";
import { TerrainMaterial } from "../../terrain/surface/terrainMaterial";
import { texturePackFor, texturePackKey } from "../../terrain/surface/texturePacks";
import type { WorldTextureSet } from "../../terrain/surface/worldTextures";
import type { WorldLight } from "../light/worldLight";
import { PickupRings } from "../pickupRings";
import type { BuildingKit, Kit, LampKit, SectionPiece, WorldProviders } from "../providers";
import type { SectionKits } from "../sections/sectionJob";
import { SectionStream } from "../sections/sectionStream";
import { aheadPoints } from "./aheadPoints";
import { MountainBackdrop } from "./mountainBackdrop";
import { fitTerrain, Scenery } from "./scenery";

/** Lamps on a road's shoulder stand on the road's own shape. */
const shoulderReachM = 5.7;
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
  profile: QualityPreset;
  isMobile: boolean;
  /** Where the ride begins. */
  camera: Vector3;
  /** The world's weather, once its sky stands. */
  weather: () => Promise<WorldWeather>;
  /** Tells of a stage that stands, and lets the page breathe. */
  stage: (share: number) => Promise<void>;
  report: (share: number) => void;
  compileFirst: SectionKits["compileFirst"];
}

/** Builds what stands in a world, as far as it is seen from the start. */
export async function buildScenery(site: ScenerySite): Promise<{ scenery: Scenery; figures: unknown }> {
  const { world, world: { def, theme, route }, scene, textures, providers, light, owned, signal, profile, camera, stage } = site;
  const isCity = def.city !== undefined;
  const pack = texturePackFor(texturePackKey(theme.id, isCity));
  const modelNames = new Set([...providers.vegetationModelNames(theme.id), ...providers.decorModelNames(world)]);
  enterScene(isCity ? `${theme.id}/stadt` : theme.id, modelNames, theme.atmosphere.hdri);
  const photos = owned.own(new PhotoTexturePacks(profile.tier, isCity, pack));
  const loading = {
    models: preloadModels([...modelNames], patienceMs, (done, all) => site.report(0.15 + 0.4 * done / all)),
    roadPhotos: loadRoadPhotos(pack),
    figures: settleWithin(providers.loadFigures(), patienceMs),
  };
  const weather = await site.weather();
  await stage(0.15);

  const ground = owned.own(new TerrainMaterial({ theme, seed: def.seed, textures, set: pack, photos }));
  void ground.loadPhotos();
  const terrain = owned.own(new Terrain(world, ground.material));
  scene.add(terrain.group);
  fitTerrain(terrain, profile);
  for (let round = 0; round < 6; round++) {
    if (terrain.update(camera.x, camera.z, Infinity, aheadPoints(route, 0))) break;
    await stage(0.2 + 0.04 * round);
  }
  await stage(0.45);

  const roadPhotos = await loading.roadPhotos;
  signal.throwIfAborted();
  const road = owned.own(createRoadKit(textures, ground.material, roadPhotos));
  road.setWet(weather.lighting.wet);
  road.usePhotos(photos);
  const buildings = owned.own(providers.createBuildingKit(textures));
  const water = owned.own(providers.createWater(world, textures, light.sunDir, profile.waterReflections));
  if (weather.lighting.replaceSky) water.setLighting(weather.lighting);
  water.stream(camera.x, camera.z, true);
  scene.add(water.group);
  const boats = lakeBoats(site, buildings);
  await stage(0.55);

  const models = await loading.models;
  const figures = await loading.figures;
  signal.throwIfAborted();
  const decor = owned.own(providers.createDecorKit(models));
  if (decor.mat) applyPhotoTextures(decor.mat, photos);
  world.scenery.setFootprints(providers.landmarkKeepouts(world));
  const landmarks = owned.own(providers.buildLandmarkGroup(world, () => light.daylight));
  const signposts = owned.own(providers.buildSignposts(world, profile.legacy));
  scene.add(landmarks.group, signposts.group);

  const lamps: LampKit = owned.own(providers.createLamps());
  let city: Kit | undefined;
  const heightAt = (x: number, z: number) => terrain.heightAt(x, z);
  const sections = owned.own(new SectionStream(world, scene, {
    providers, road, buildings, decor, lamps, heightAt, compileFirst: site.compileFirst,
    city: () => city ??= owned.own(providers.createCityKit(lamps.glow, photos)),
    groundAt(x, z) {
      const { nearD, foot } = world.field.base(x, z);
      return nearD <= shoulderReachM ? Math.max(heightAt(x, z), foot + roadProfileHeight(nearD)) : heightAt(x, z);
    },
  }));
  for (const i of sections.wantedSections(0, camera.x, camera.z, 1200, 400)) {
    sections.finish(i);
    await stage(0.6);
  }
  await stage(0.72);

  const vegetation = owned.own(providers.createVegetation(world, heightAt, profile.veg, models, photos));
  vegetation.stream(camera.x, camera.z, Infinity);
  const rings = owned.own(new PickupRings(route));
  const mountains = owned.own(new MountainBackdrop(world, scene, light.sunDir, light.sunGlow, site.isMobile || profile.legacy === 0 ? 0 : 1));
  scene.add(vegetation.group, rings.group, mountains.mesh);
  await stage(0.85);
  return {
    scenery: new Scenery({ world, photos, ground, terrain, road, water, boats, landmarks, signposts, lamps, sections, vegetation, rings, mountains }), figures,
  };
}

/** Those of a lake around the whole world; the others come with their sections. */
function lakeBoats({ world, scene, providers, owned }: ScenerySite, kit: BuildingKit): SectionPiece | null {
  const spots = world.theme.water.ice ? [] : world.scenery.legacyBoats();
  if (spots.length === 0) return null;
  const job = new StepRunner(providers.buildVillageBuildings(kit, [], [], spots, world.def.seed));
  job.runUntil(Infinity);
  const boats = job.result ?? null;
  if (boats) scene.add(owned.own(boats).group);
  return boats;
}

import type { Object3D, PerspectiveCamera, Scene } from "three";
import type { Disposer } from "../../../core/disposer";
import { inSlices, portions } from "../../../core/inSlices";
import { settleWithin } from "../../../core/settleWithin";
import type { Steps } from "../../../core/steps";
import { enterScene } from "../../files/assets";
import { preloadModels } from "../../files/models/worldModels";
import type { BuildSite, HeightAt } from "../../landscape/buildSite";
import type { WorldWeather } from "../../nature/weather/worldWeather";
import type { QualityPreset } from "../../quality/preset";
import type { WorldLayout } from "../../records";
import { hasKmStoneModel } from "../../road/kmStoneModel";
import { createRoadKit, loadRoadPhotos } from "../../road/roadKit";
import { roadSamples } from "../../road/roadSamples";
import type { Figures } from "../../riders/figure/figures";
import { villageCircles } from "../../routes/villageReach";
import { disposeChurchMaterials } from "../../scenery/stone/churchMaterials";
import { Terrain } from "../../terrain/terrain";
import { PhotoTexturePacks } from "../../terrain/surface/photoTexturePacks";
import { TerrainMaterial } from "../../terrain/surface/terrainMaterial";
import { texturePackFor, texturePackKey } from "../../terrain/surface/texturePacks";
import type { WorldTextureSet } from "../../terrain/surface/worldTextures";
import type { SightTester } from "../camera/sightTester";
import { lampGlow } from "../light/lampGlow";
import type { WorldLight } from "../light/worldLight";
import { PickupRings } from "../pickupRings";
import type { VegetationView } from "../providers";
import type { SectionKits } from "../sections/sectionJob";
import { SectionStream } from "../sections/sectionStream";
import { aheadPoints } from "./aheadPoints";
import { groundBeside } from "./groundBeside";
import { MountainBackdrop } from "./mountainBackdrop";
import { fitTerrain, Scenery, type SceneryMoment } from "./scenery";
import type { Suppliers } from "./suppliers";

const modelsMs = 12_000;
const photosMs = 3000;

export interface ScenerySite {
  world: WorldLayout;
  scene: Scene;
  textures: WorldTextureSet;
  suppliers: Suppliers;
  light: WorldLight;
  sight: SightTester;
  /** Frees everything at the ride's end, also what is only made after that. */
  owned: Disposer;
  /** Aborted when the rider leaves. */
  signal: AbortSignal;
  profile: () => QualityPreset;
  isMobile: boolean;
  /** The camera as it stands at the ride's start. */
  camera: PerspectiveCamera;
  /** Written anew before each frame. */
  moment: Readonly<SceneryMoment>;
  /** The world's weather, once its sky stands. */
  weather: () => Promise<WorldWeather>;
  /** Reports that a stage is done, and lets the page breathe. */
  stage: (share: number) => Promise<void>;
  report: (share: number) => void;
  compileFirst: SectionKits["compileFirst"];
}

/** Builds what stands in a world, as far as it is seen from the start. */
export async function buildScenery(site: ScenerySite): Promise<{ scenery: Scenery; figures: Figures }> {
  const {
    world,
    world: { def, theme, route },
    scene,
    textures,
    suppliers,
    light,
    owned,
    signal,
    camera,
    camera: {
      position: { x, z },
    },
    stage,
    report,
  } = site;
  const profile = site.profile();
  const isCity = def.city !== undefined;
  const pack = texturePackFor(texturePackKey(theme.id, isCity));
  const modelNames = new Set([
    ...suppliers.get((from) => from.vegetationModelNames(theme.id)),
    ...(await suppliers.build((from) => from.decorModelNames(world, profile))),
  ]);
  // Before anything grows, or it would have to grow anew.
  world.scenery.setFootprints(await suppliers.build((from) => from.landmarkKeepouts(world)));
  enterScene(isCity ? `${theme.id}/stadt` : theme.id, modelNames, theme.atmosphere.hdri);
  const photos = owned.own(
    new PhotoTexturePacks(profile.tier, isCity, theme.fields ? pack : { ...pack, fieldNor: undefined }),
  );
  const loading = {
    models: preloadModels([...modelNames], modelsMs, (done, all) => report(0.15 + (0.4 * done) / all)),
    roadPhotos: loadRoadPhotos(pack),
    figures: suppliers.load((from) => from.loadFigures()).then((figures) => owned.own(figures)),
  };
  /** Adds a group to the scene. By its name, the camera knows whether it may hide the rider. */
  const place = (name: string, group: Object3D | undefined) => {
    if (!group) return;
    group.name ||= name;
    scene.add(group);
  };
  const weather = await site.weather();
  await stage(0.15);

  const ground = owned.own(
    new TerrainMaterial({ theme, seed: def.seed, villages: villageCircles(world), textures, set: pack, photos }),
  );
  void ground.loadPhotos();
  const terrain = owned.own(new Terrain(world, ground.material, ground.end));
  scene.add(terrain.group);
  fitTerrain(terrain, profile);
  let mostMissing = 1;
  await inSlices(
    portions((budgetMs) => terrain.update(x, z, budgetMs, aheadPoints(route, 0))),
    signal,
    () => {
      mostMissing = Math.max(mostMissing, terrain.missing);
      report(0.4 - (0.2 * terrain.missing) / mostMissing);
    },
  );
  await stage(0.45);

  const roadPhotos = await loading.roadPhotos;
  signal.throwIfAborted();
  const road = owned.own(createRoadKit(textures, ground.material, roadPhotos));
  road.setWet(weather.lighting.wet);
  road.usePhotos(photos);
  place("road-sample", owned.own(await inSlices(roadSamples(world, road), signal)).group);
  const water = suppliers.get((from) => {
    const made = owned.own(from.createWater(world, textures, light.sunDir, profile.waterReflections));
    if (weather.lighting.replaceSky) made.setLighting(weather.lighting);
    made.stream(x, z, true);
    return made;
  });
  place("water", water.group);
  await stage(0.55);

  const models = await loading.models;
  road.hasKmStones = isCity || !hasKmStoneModel(models);
  const figures = await loading.figures;
  signal.throwIfAborted();
  const heightAt: HeightAt = (atX, atZ) => terrain.heightAt(atX, atZ);
  const groundAt = groundBeside(world, heightAt);
  const glow = lampGlow(light.daylight, theme.id);
  const buildSite: BuildSite = {
    layout: world,
    heightAt,
    groundAt,
    models,
    photos,
    textures,
    daylight: () => light.daylight,
    sunDir: light.sunDir,
    lampGlow: { value: glow },
    camera,
    get preset() {
      return site.profile();
    },
  };
  // Freed here, since whichever area first builds with stone makes these materials.
  owned.defer(disposeChurchMaterials);
  const landmarks = owned.own(
    await suppliers.build((from) => from.buildLandmarkGroup(world, buildSite.daylight, buildSite)),
  );
  report(0.56);
  const signposts = owned.own(await suppliers.build((from) => from.buildSignposts(world, profile.legacy, buildSite)));
  report(0.57);
  const buildings = owned.own(await suppliers.build((from) => from.createBuildings(buildSite)));
  report(0.58);
  const decor = owned.own(
    await suppliers.build((from) => (isCity ? from.createCity(buildSite) : from.createDecor(buildSite))),
  );
  const lamps = suppliers.get((from) => {
    const made = owned.own(from.createLamps(buildSite));
    made.setGlow(glow);
    return made;
  });
  place("wahrzeichen", landmarks.group);
  place("wegweiser", signposts.group);
  place("buildings", buildings.group);
  place("decor", decor.group);
  place("lamp-sample", lamps.group);
  place("figures", figures.group);
  await stage(0.59);

  const sections = owned.own(
    new SectionStream(
      world,
      scene,
      { road, buildings, decor, lamps, sight: site.sight, compileFirst: site.compileFirst },
      light,
    ),
  );
  const atStart = sections.wantedSections(0, x, z, 1200, 400);
  for (const [k, i] of atStart.entries()) {
    await inSlices(
      portions((budgetMs) => sections.build(i, performance.now() + budgetMs)),
      signal,
    );
    await stage(0.6 + (0.12 * k) / atStart.length);
  }
  await stage(0.72);

  const vegetation = await suppliers.build(function* (from): Steps<VegetationView> {
    const made = owned.own(
      yield* from.createVegetation(world, heightAt, profile.veg, models, photos, groundAt, light.sunDir),
    );
    yield* portions((budgetMs) => made.stream(x, z, budgetMs));
    return made;
  });
  const rings = owned.own(new PickupRings(route));
  const mountains = owned.own(
    new MountainBackdrop(world, scene, light.sunDir, light.sunGlow, site.isMobile || profile.legacy === 0 ? 0 : 1),
  );
  place("vegetation", vegetation.group);
  scene.add(rings.group, mountains.mesh);
  await inSlices(site.sight.prepareScene(), signal);
  // Waits for photos: one that comes later changes shaders in the middle of the ride.
  await settleWithin(photos.ready(), photosMs);
  await stage(0.85);
  const scenery = new Scenery(
    {
      world,
      camera,
      photos,
      ground,
      terrain,
      road,
      water,
      landmarks,
      signposts,
      builders: [buildings, decor],
      lamps,
      lampGlow: buildSite.lampGlow,
      sections,
      vegetation,
      rings,
      mountains,
    },
    site.moment,
  );
  return { scenery, figures };
}

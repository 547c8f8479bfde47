import type { IUniform, PerspectiveCamera, Vector3 } from "three";
import type { LampKit, SectionBuilder, SectionPiece } from "../../landscape/buildSite";
import type { QualityPreset } from "../../quality/preset";
import type { RoutePath, WorldLayout } from "../../records";
import type { RoadKit } from "../../road/roadKit";
import type { PhotoTexturePacks } from "../../terrain/surface/photoTexturePacks";
import type { TerrainMaterial } from "../../terrain/surface/terrainMaterial";
import type { Terrain } from "../../terrain/terrain";
import type { PickupRings } from "../pickupRings";
import type { VegetationView, WaterView } from "../providers";
import type { SectionStream } from "../sections/sectionStream";
import { aheadPoints } from "./aheadPoints";
import type { MountainBackdrop } from "./mountainBackdrop";

const jumpM = 200;
const jumpMs = 250;
/** Below this mean frame time there is room for more. */
const fastFrameS = 1 / 50;

interface SceneryParts {
  world: WorldLayout;
  photos: PhotoTexturePacks;
  ground: TerrainMaterial;
  terrain: Terrain;
  road: RoadKit;
  water: WaterView;
  landmarks: SectionPiece;
  signposts: SectionPiece;
  builders: readonly SectionBuilder[];
  lamps: LampKit;
  lampGlow: IUniform<number>;
  sections: SectionStream;
  vegetation: VegetationView;
  rings: PickupRings;
  mountains: MountainBackdrop;
}

export interface SceneryMoment {
  stepS: number;
  time: number;
  /** Along the rider's own way, and along the main route. */
  pathM: number;
  lapM: number;
  /** Where they look to. */
  lookX: number;
  lookZ: number;
}

export function fitTerrain(terrain: Terrain, { terrainMinLod, terrainNear0, terrainNear1 }: QualityPreset): void {
  Object.assign(terrain, { minLod: terrainMinLod, near0: terrainNear0, near1: terrainNear1 });
  terrain.invalidate();
}

/** All that stands in a world. It grows ahead of the rider and goes behind them. */
export class Scenery {
  #lastX = 1e12;
  #lastZ = 1e12;
  #meanS = 1 / 30;

  constructor(readonly parts: Readonly<SceneryParts>) {}

  /** Builds for a few milliseconds, the nearest ground first. */
  stream({ position: { x, z } }: PerspectiveCamera, { stepS, pathM }: SceneryMoment, { streamBudgetMs, sectionAhead }: QualityPreset): void {
    const { terrain, sections, vegetation, water, world } = this.parts;
    this.#meanS += 0.05 * (stepS - this.#meanS);
    const budgetMs = streamBudgetMs * (this.#meanS < fastFrameS ? 1.8 : 1);
    const startMs = performance.now();
    const hasJumped = Math.hypot(x - this.#lastX, z - this.#lastZ) >= jumpM;
    this.#lastX = x;
    this.#lastZ = z;
    const path: RoutePath = sections.focusRoute ?? world.route;
    terrain.update(x, z, hasJumped ? jumpMs : 0.5 * budgetMs, aheadPoints(path, pathM));
    sections.stream(pathM, x, z, sectionAhead, startMs + 0.85 * budgetMs);
    vegetation.stream(x, z, Math.max(0.5, budgetMs - (performance.now() - startMs)));
    water.stream(x, z);
  }

  animate(camera: PerspectiveCamera, { time, stepS, lapM, lookX, lookZ }: SceneryMoment, glow: number, drawnM: number): void {
    const { ground, vegetation, water, lamps, lampGlow, builders, sections, landmarks, mountains } = this.parts;
    const { position } = camera;
    ground.uTime.value = time;
    vegetation.update(time, position, lookX, lookZ);
    water.update(time);
    if (lampGlow.value !== glow) {
      lampGlow.value = glow;
      lamps.setGlow(glow);
    }
    sections.cull(camera, drawnM, glow > 0.01);
    sections.update(time);
    for (const builder of builders) builder.update?.(time);
    landmarks.update?.(time);
    mountains.update(lapM, position, stepS);
  }

  setQuality(preset: QualityPreset): void {
    const { terrain, vegetation, water, photos } = this.parts;
    photos.want(preset.tier);
    fitTerrain(terrain, preset);
    vegetation.setQuality(preset.veg);
    water.setReflections(preset.waterReflections);
  }

  refreshPlants(position: Vector3, dirX: number, dirZ: number): void {
    this.parts.vegetation.refreshAll(position, dirX, dirZ);
  }
}

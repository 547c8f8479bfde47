import type { IUniform, PerspectiveCamera, Vector3 } from "three";
import type { LampKit, SectionBuilder, SectionPiece } from "../../landscape/buildSite";
import type { QualityPreset } from "../../quality/preset";
import type { RoutePath, WorldLayout } from "../../records";
import type { RoadKit } from "../../road/roadKit";
import type { PhotoTexturePacks } from "../../terrain/surface/photoTexturePacks";
import type { TerrainMaterial } from "../../terrain/surface/terrainMaterial";
import type { Terrain } from "../../terrain/terrain";
import { attempt, move } from "../move";
import type { PickupRings } from "../pickupRings";
import type { VegetationView, WaterView } from "../providers";
import type { SectionStream } from "../sections/sectionStream";
import { aheadPoints } from "./aheadPoints";
import type { MountainBackdrop } from "./mountainBackdrop";

const jumpM = 200;
const jumpMs = 250;
/** Mean frame time below which there is room to build more. */
const fastFrameS = 1 / 50;
/**
 * Least share of the time between two frames that goes into building. Where frames take long, a few milliseconds each
 * would let riders outrun the road.
 */
const leastShare = 0.1;
const longestFrameMs = 1000;

interface SceneryParts {
  world: WorldLayout;
  camera: PerspectiveCamera;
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

interface Moving {
  update?: (timeS: number) => void;
}

export interface SceneryMoment {
  stepS: number;
  time: number;
  /** Distance along the road that the rider is on, and along the main route. */
  pathM: number;
  lapM: number;
  /** Direction of the camera on the map. */
  lookX: number;
  lookZ: number;
}

export function fitTerrain(terrain: Terrain, { terrainMinLod, terrainNear0, terrainNear1 }: QualityPreset): void {
  Object.assign(terrain, { minLod: terrainMinLod, near0: terrainNear0, near1: terrainNear1 });
  terrain.invalidate();
}

/** All that stands in a world. It grows ahead of the rider and goes behind them. */
export class Scenery {
  /** Whether the last frame left nothing to build around the rider. */
  isComplete = false;
  #lastX = 1e12;
  #lastZ = 1e12;
  #meanS = 1 / 30;
  #lastMs = 0;
  #plantsMs = 0;
  /** What other areas do in each frame. If one of them fails, the others go on. */
  readonly #growing: readonly Moving[];
  readonly #moving: readonly Moving[];

  constructor(
    readonly parts: Readonly<SceneryParts>,
    private readonly moment: Readonly<SceneryMoment>,
  ) {
    const {
      vegetation,
      water,
      builders,
      landmarks,
      signposts,
      camera: { position },
    } = parts;
    this.#growing = [
      {
        update: () => {
          this.isComplete = vegetation.stream(position.x, position.z, this.#plantsMs) && this.isComplete;
        },
      },
      { update: () => water.stream(position.x, position.z) },
    ];
    this.#moving = [
      { update: (time) => vegetation.update(time, position, moment.lookX, moment.lookZ) },
      { update: (time) => water.update(time) },
      ...builders,
      landmarks,
      signposts,
    ];
  }

  /** Builds for a few milliseconds, the nearest ground first. */
  stream({ streamBudgetMs, sectionAhead }: QualityPreset): void {
    const {
      terrain,
      sections,
      world,
      camera: {
        position: { x, z },
      },
    } = this.parts;
    const { stepS, time, pathM } = this.moment;
    this.#meanS += 0.05 * (stepS - this.#meanS);
    const startMs = performance.now();
    const frameMs = Math.min(longestFrameMs, startMs - this.#lastMs);
    this.#lastMs = startMs;
    const budgetMs = Math.max(leastShare * frameMs, streamBudgetMs * (this.#meanS < fastFrameS ? 1.8 : 1));
    const hasJumped = Math.hypot(x - this.#lastX, z - this.#lastZ) >= jumpM;
    this.#lastX = x;
    this.#lastZ = z;
    const path: RoutePath = sections.focusRoute ?? world.route;
    this.isComplete = terrain.update(x, z, hasJumped ? jumpMs : 0.5 * budgetMs, aheadPoints(path, pathM));
    sections.stream(pathM, x, z, sectionAhead, startMs + 0.85 * budgetMs);
    this.isComplete &&= sections.isComplete;
    this.#plantsMs = Math.max(0.5, budgetMs - (performance.now() - startMs));
    for (const thing of this.#growing) move(thing, time);
  }

  animate(glow: number, drawnM: number): void {
    const { camera, ground, lamps, lampGlow, sections, mountains } = this.parts;
    const { time, stepS, lapM } = this.moment;
    ground.uTime.value = time;
    if (lampGlow.value !== glow) {
      lampGlow.value = glow;
      lamps.setGlow(glow);
    }
    sections.cull(camera, drawnM, glow > 0.01);
    sections.update(time);
    for (const thing of this.#moving) move(thing, time);
    mountains.update(lapM, camera.position, stepS);
  }

  setQuality(preset: QualityPreset): void {
    const { terrain, vegetation, water, photos } = this.parts;
    photos.want(preset.tier);
    fitTerrain(terrain, preset);
    attempt(() => vegetation.setQuality(preset.veg));
    attempt(() => water.setReflections(preset.waterReflections));
  }

  refreshPlants(position: Vector3, dirX: number, dirZ: number): void {
    attempt(() => this.parts.vegetation.refreshAll(position, dirX, dirZ));
  }
}

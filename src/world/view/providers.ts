import { Group, type Camera, type IUniform, type Material, type MeshStandardMaterial, type Object3D, type Texture, type Vector3, type WebGLRenderer } from "three";
import type { Steps } from "../../core/steps";
import type { MarkKind } from "../../core/rideEvents";
import type { BikeType } from "../../core/settings";
import type { WeatherLighting } from "../nature/weather/records";
import type { PropSpot, ThemeId, VillageHouse, WorldLayout, WorldSection } from "../records";
import type { QualityPreset } from "../quality/preset";
import type { QualityLevel } from "../quality/tiers";
import type { RiderLook } from "../riders/looks";
import type { WorldModel } from "../scenery/worldModel";
import type { PhotoTexturePacks } from "../terrain/surface/photoTexturePacks";
import type { WorldTextureSet } from "../terrain/surface/worldTextures";

/** Something of a section that stands in the world. */
export interface SectionPiece { group: Object3D; update?: (time: number) => void; dispose: () => void }

export type HeightAt = (x: number, z: number) => number;
export type WorldModels = ReadonlyMap<string, WorldModel>;
export interface Kit { dispose: () => void }
export interface BuildingKit extends Kit { readonly kind?: "buildings" }
export interface DecorKit extends Kit {
  mat?: MeshStandardMaterial;
  /** Whether there is a model for a house. */
  houseModel: (theme: ThemeId, house: VillageHouse) => boolean;
}
export interface LampKit extends Kit { glow: IUniform<number>; setGlow: (glow: number) => void }

export interface WaterView extends Kit {
  group: Object3D;
  /** For weather that brings its own sky. */
  setLighting: (lighting: WeatherLighting) => void;
  stream: (x: number, z: number, force?: boolean) => void;
  update: (time: number) => void;
  setReflections: (on: boolean) => void;
}

export interface VegetationView extends Kit {
  group: Object3D;
  /** True when nothing is left to load. */
  stream: (x: number, z: number, budgetMs: number) => boolean;
  refreshAll: (position: Vector3, dirX: number, dirZ: number) => void;
  update: (time: number, position: Vector3, lookX: number, lookZ: number) => void;
  setQuality: (veg: QualityPreset["veg"]) => void;
}

/** Where a rider is and how they sit, for one frame. NaN is as good as missing. */
export interface AvatarPose {
  x: number;
  y: number;
  z: number;
  yaw: number;
  pitch: number;
  lean: number;
  barRad?: number;
  cadenceRpm: number;
  speedMs: number;
  powerW?: number;
  crankRad?: number;
  wheelRad?: number;
  standing?: boolean;
  drops?: number;
  tuck?: number;
}

/** Figures are posed in every frame. With poses that all start as this, that leaves no garbage. */
export const stillPose = (): AvatarPose => ({
  x: 0, y: 0, z: 0, yaw: 0, pitch: 0, lean: 0, barRad: 0, cadenceRpm: 0, speedMs: 0, powerW: NaN, crankRad: NaN, wheelRad: NaN, standing: undefined, drops: 0, tuck: 0,
});

export interface AvatarOptions { ghost?: Material; label?: string; blob?: Texture; key?: string; bikeType?: BikeType }

/** A cyclist in the world. */
export interface RiderFigure extends Kit {
  root: Object3D;
  update: (pose: AvatarPose, stepS: number) => void;
  setBlobShadow: (opacity: number) => void;
  /** Stretches the shadow away from the sun, in metres. */
  setBlobSun: (x: number, z: number, lengthM: number) => void;
  setEnvironment?: (environment: Texture | null, daylight: number) => void;
}

export interface NameTags extends Kit {
  add: (id: string, label: string, root: Object3D) => void;
  remove: (id: string) => void;
  setMarks: (marks: ReadonlyMap<string, readonly MarkKind[]>) => void;
  render: (renderer: WebGLRenderer, camera: Camera, mode: "off" | "near" | "always", stepS: number) => void;
}

/**
 * What other areas put into a world. Each starts as an empty default here: a world without it still rides, and the area only
 * has to take its place in the record.
 */
export interface WorldProviders {
  vegetationModelNames: (theme: ThemeId) => readonly string[];
  decorModelNames: (layout: WorldLayout) => readonly string[];
  createWater: (layout: WorldLayout, textures: WorldTextureSet, sunDir: Vector3, reflections: boolean) => WaterView;
  createVegetation: (layout: WorldLayout, heightAt: HeightAt, veg: QualityPreset["veg"], models: WorldModels, photos: PhotoTexturePacks) => VegetationView;
  createBuildingKit: (textures: WorldTextureSet) => BuildingKit;
  createDecorKit: (models: WorldModels) => DecorKit;
  buildVillageBuildings: (kit: BuildingKit, houses: readonly VillageHouse[], windmills: readonly PropSpot[], boats: readonly PropSpot[], seed: number) => Steps<SectionPiece | null>;
  buildDecorSection: (layout: WorldLayout, section: WorldSection, kit: DecorKit, heightAt: HeightAt) => Steps<SectionPiece | null>;
  buildCitySection: (layout: WorldLayout, section: WorldSection, kit: Kit, heightAt: HeightAt) => Steps<SectionPiece | null>;
  createCityKit: (glow: IUniform<number>, photos: PhotoTexturePacks) => Kit;
  landmarkKeepouts: (layout: WorldLayout) => readonly { x: number; z: number; r: number }[];
  buildLandmarkGroup: (layout: WorldLayout, daylight: () => number) => SectionPiece;
  buildSignposts: (layout: WorldLayout, quality: QualityLevel) => SectionPiece;
  createLamps: () => LampKit;
  /** The street lamps of a built group; none when it has no lamp heads. */
  buildLampGroup: (kit: LampKit, decor: Object3D, groundAt: HeightAt) => SectionPiece | null;
  createNameTags: (most: number, host: HTMLElement) => NameTags;
  /** What figures are made of; a late one is done without. */
  loadFigures: () => Promise<unknown>;
  createFigure: (look: RiderLook, options: AvatarOptions, figures: unknown) => RiderFigure;
  /** What ghosts are made of. An input `uTime` is given the seconds. */
  createGhostMaterial: () => Material;
}

export const named = (name: string): SectionPiece => ({ group: Object.assign(new Group(), { name }), dispose() {} });
// eslint-disable-next-line require-yield -- there is nothing to pause for
const nothing = function* (): Steps<null> { return null; };

/** Road and ground alone. Only figures have no default: somebody has to ride. */
export const emptyProviders: Omit<WorldProviders, "createFigure" | "createGhostMaterial"> = {
  vegetationModelNames: () => [],
  decorModelNames: () => [],
  createWater: () => ({ ...named("water"), setLighting() {}, stream() {}, update() {}, setReflections() {} }),
  createVegetation: () => ({ ...named("vegetation"), stream: () => true, refreshAll() {}, update() {}, setQuality() {} }),
  createBuildingKit: () => ({ dispose() {} }),
  createDecorKit: () => ({ houseModel: () => false, dispose() {} }),
  buildVillageBuildings: nothing,
  buildDecorSection: nothing,
  buildCitySection: nothing,
  createCityKit: () => ({ dispose() {} }),
  landmarkKeepouts: () => [],
  buildLandmarkGroup: () => named("wahrzeichen"),
  buildSignposts: () => named("wegweiser"),
  createLamps() {
    const glow = { value: 0 };
    return { glow, setGlow: (value) => { glow.value = value; }, dispose() {} };
  },
  buildLampGroup: () => null,
  createNameTags: () => ({ add() {}, remove() {}, setMarks() {}, render() {}, dispose() {} }),
  loadFigures: async () => null,
};


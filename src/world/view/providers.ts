import { Group, Scene, type Camera, type Object3D, type Vector3, type WebGLRenderer } from "three";
import type { MarkKind } from "../../core/rideEvents";
import type { Steps } from "../../core/steps";
import type { BuildSite, HeightAt, LampKit, SectionBuilder, SectionPiece, WorldModels } from "../landscape/buildSite";
import type { WeatherLighting } from "../nature/weather/records";
import type { QualityPreset } from "../quality/preset";
import type { QualityLevel } from "../quality/tiers";
import type { Footprint, ThemeId, WorldLayout } from "../records";
import type { Figures } from "../riders/figure/figures";
import type { PhotoTexturePacks } from "../terrain/surface/photoTexturePacks";
import type { WorldTextureSet } from "../terrain/surface/worldTextures";
import type { PictureArea } from "./camera/pictureShift";

export interface WaterView {
  group: Object3D;
  /** Fits the water to the light of weather that brings its own sky. */
  setLighting: (lighting: WeatherLighting) => void;
  stream: (x: number, z: number, force?: boolean) => void;
  update: (time: number) => void;
  setReflections: (on: boolean) => void;
  dispose: () => void;
}

export interface VegetationView {
  group: Object3D;
  /** True when nothing is left to load. */
  stream: (x: number, z: number, budgetMs: number) => boolean;
  refreshAll: (position: Vector3, dirX: number, dirZ: number) => void;
  update: (time: number, position: Vector3, lookX: number, lookZ: number) => void;
  setQuality: (veg: QualityPreset["veg"]) => void;
  dispose: () => void;
}

export interface NameTags {
  /** Drawn over the finished picture, so its shaders are those for the screen. */
  scene: Scene;
  /** `isPerson` tells real people from the computer's companions. */
  add: (id: string, label: string, root: Object3D, isPerson: boolean) => void;
  remove: (id: string) => void;
  setMarks: (marks: ReadonlyMap<string, readonly MarkKind[]>) => void;
  /** `rider` is where one's own figure is seen. */
  render: (
    renderer: WebGLRenderer,
    camera: Camera,
    mode: "off" | "near" | "always",
    stepS: number,
    rider: Readonly<PictureArea>,
  ) => void;
  dispose: () => void;
}

/**
 * What each area of the program, such as plants or buildings, puts into a world. The real providers come together in
 * `fullWorld.ts`.
 */
export interface WorldProviders {
  vegetationModelNames: (theme: ThemeId) => readonly string[];
  decorModelNames: (layout: WorldLayout, preset: QualityPreset) => Steps<readonly string[]>;
  createWater: (layout: WorldLayout, textures: WorldTextureSet, sunDir: Vector3, reflections: boolean) => WaterView;
  createVegetation: (
    layout: WorldLayout,
    heightAt: HeightAt,
    veg: QualityPreset["veg"],
    models: WorldModels,
    photos: PhotoTexturePacks,
    groundAt: HeightAt,
    sunDir: Vector3,
  ) => Steps<VegetationView>;
  /** Houses, wind turbines and boats, in every world. */
  createBuildings: (site: BuildSite) => Steps<SectionBuilder>;
  /** What else stands beside a road in the country. */
  createDecor: (site: BuildSite) => Steps<SectionBuilder>;
  /** All that stands beside a road in a city. */
  createCity: (site: BuildSite) => Steps<SectionBuilder>;
  createLamps: (site: BuildSite) => LampKit;
  /** Circles in which nothing grows. */
  landmarkKeepouts: (layout: WorldLayout) => Steps<readonly Footprint[]>;
  buildLandmarkGroup: (layout: WorldLayout, daylight: () => number, site: BuildSite) => Steps<SectionPiece>;
  buildSignposts: (layout: WorldLayout, quality: QualityLevel, site: BuildSite) => Steps<SectionPiece>;
  createNameTags: (most: number, host: HTMLElement) => NameTags;
  loadFigures: () => Promise<Figures>;
}

const named = (name: string): SectionPiece => ({ group: Object.assign(new Group(), { name }), dispose() {} });

/* eslint-disable require-yield -- there is nothing to pause for */
const nothing = function* (): Steps<SectionBuilder> {
  return {
    section: function* () {
      return null;
    },
    dispose() {},
  };
};
const darkLamps = (): LampKit => ({
  *ofGroup() {
    return null;
  },
  setGlow() {},
  dispose() {},
});
const emptyGroup = (name: string) =>
  function* (): Steps<SectionPiece> {
    return named(name);
  };
const none = function* (): Steps<[]> {
  return [];
};
const bareGround = function* (): Steps<VegetationView> {
  return { ...named("vegetation"), stream: () => true, refreshAll() {}, update() {}, setQuality() {} };
};
/* eslint-enable require-yield */

/** Figures that can't be seen. */
export const emptyFigures = (): Figures => ({
  *create() {
    yield;
    return { root: new Group(), update() {}, setBlobShadow() {}, setBlobSun() {}, dispose() {} };
  },
  dispose() {},
});

/** Fills a world with nothing but road and ground. */
export const emptyWorld: WorldProviders = {
  vegetationModelNames: () => [],
  decorModelNames: none,
  createWater: () => ({ ...named("water"), setLighting() {}, stream() {}, update() {}, setReflections() {} }),
  createVegetation: bareGround,
  createBuildings: nothing,
  createDecor: nothing,
  createCity: nothing,
  createLamps: darkLamps,
  landmarkKeepouts: none,
  buildLandmarkGroup: emptyGroup("wahrzeichen"),
  buildSignposts: emptyGroup("wegweiser"),
  createNameTags: () => ({ scene: new Scene(), add() {}, remove() {}, setMarks() {}, render() {}, dispose() {} }),
  loadFigures: async () => emptyFigures(),
};

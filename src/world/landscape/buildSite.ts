import type { BufferGeometry, IUniform, Object3D, PerspectiveCamera, Vector3 } from "three";
import type { Steps } from "../../core/steps";
import type { WorldModel } from "../files/models/worldModel";
import type { QualityPreset } from "../quality/preset";
import type { WorldLayout, WorldSection } from "../records";
import type { PhotoTexturePacks } from "../terrain/surface/photoTexturePacks";
import type { WorldTextureSet } from "../terrain/surface/worldTextures";

export type HeightAt = (x: number, z: number) => number;
export type WorldModels = ReadonlyMap<string, WorldModel>;

/**
 * What everybody gets who builds something into a world. Its values change in place, so whoever needs them later keeps
 * the record.
 */
export interface BuildSite {
  readonly layout: WorldLayout;
  /** The land, which lies a little below the verges of its roads. */
  readonly heightAt: HeightAt;
  /** What feet, posts and wheels stand on: near a road, the road's own shape. */
  readonly groundAt: HeightAt;
  readonly models: WorldModels;
  readonly photos: PhotoTexturePacks;
  readonly textures: WorldTextureSet;
  /** Preset of the quality in force. */
  readonly preset: QualityPreset;
  /** From 0 at night to 1 by day. */
  readonly daylight: () => number;
  /** Direction towards the sun. */
  readonly sunDir: Vector3;
  /** How bright lamps and windows shine, 0 to 1, for the materials that do. */
  readonly lampGlow: IUniform<number>;
  readonly camera: PerspectiveCamera;
}

/**
 * Something of a section that stands in the world. It is hidden while the place where it stood at first is out of the
 * picture, so what moves in it has to stay within 20 m of that.
 */
export interface SectionPiece {
  group: Object3D;
  /** Parts that nobody sees from afar. */
  small?: readonly Object3D[];
  update?: (timeS: number) => void;
  dispose: () => void;
}

/**
 * What any object may hold in its `userData` for the camera, which comes closer when something hides the rider. `sight`
 * stands for the object and all below it: a simpler shape in the object's own space, for each one of an instanced mesh,
 * or null for what never hides anybody. Without it, every solid mesh counts with all its triangles. The camera looks at
 * the scene's groups `vegetation`, `city`, `buildings`, `decor` and `wahrzeichen` only.
 */
export interface SightData {
  sight?: BufferGeometry | null;
}

/** Builds what one area puts beside the road, section by section. */
export interface SectionBuilder {
  /** What belongs to the whole world and is never hidden with a section. */
  group?: Object3D;
  section: (section: WorldSection) => Steps<SectionPiece | null>;
  update?: (timeS: number) => void;
  dispose: () => void;
}

/** The light of street lamps. */
export interface LampKit {
  /** What belongs to the whole world. */
  group?: Object3D;
  /** Builds the light of all lamps in a group; null when it has none. */
  ofGroup: (decor: Object3D) => Steps<SectionPiece | null>;
  setGlow: (glow: number) => void;
  dispose: () => void;
}

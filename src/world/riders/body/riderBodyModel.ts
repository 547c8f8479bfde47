import type { BufferGeometry, Matrix4, MeshStandardMaterial, Object3D, Vector3 } from "three";
import type { LinearColour } from "../../../core/colour";

/** How a model's heights and widths match those of one fixed figure, in whose measures kits and gear are made. */
export interface BodyFrame {
  /** Heights of knee, hip, chest, neck, head and crown, from the ground up: the model's, and the fixed figure's. */
  ys: readonly number[];
  ym: readonly number[];
  /** The same sideways, with the arms stretched out: hip, shoulder, elbow, wrist. */
  xs: readonly number[];
  xm: readonly number[];
  /** How far further ahead the model's head stands. */
  dz: number;
  /** The middle of the head, in the model's own measures. */
  head: Vector3;
  texSkin: LinearColour;
  female: boolean;
}

/** One of a model's meshes. Riders share it. */
export interface BodyMesh {
  /** The second one is slimmer, and has everything but the positions from the first. */
  geos: readonly [normal: BufferGeometry, slim: BufferGeometry];
  /** Its vertices on the fixed figure. */
  canon: Float32Array;
  name: string;
  morphs: readonly string[];
}

type Rectangle = readonly [u0: number, v0: number, u1: number, v1: number];
type Row = readonly [u: number, v: number, one: number];

/** Where the face lies in a skin, and which skins there are. */
export interface FaceAtlas {
  atlas: { eye: Rectangle; lash: Rectangle; faceFrom: Rectangle; faceR0: Row; faceR1: Row };
  /** Without a file it is the model's own. */
  skins: ReadonlyMap<string, { file: string | undefined; mean: LinearColour }>;
  standard: string;
}

/** A body loaded from a file, for all riders who have it. Nothing in it is ever changed or freed. */
export interface RiderBodyModel {
  /** Stands in a T-pose. Each rider moves a copy of its bones. */
  scene: Object3D;
  frame: BodyFrame;
  material: MeshStandardMaterial;
  /** From near by, reduced, and from afar. */
  hd: BodyMesh;
  low: BodyMesh;
  far: BodyMesh;
  face: FaceAtlas | undefined;
  /** For each bone of the skeleton: from a place in the T-pose to where the mesh has it before it is posed. */
  toBind: readonly Matrix4[];
  /** Height of the hips. */
  leg: number;
  /** How far back the head reaches, every 5 mm from 28 cm below its middle to 12 cm above. */
  back: Float32Array;
}

/** The man's body, and the woman's beside it when it could be loaded. */
export interface RiderBodyModels extends RiderBodyModel { female: RiderBodyModel | undefined }

import type { BufferGeometry, Matrix4, MeshStandardMaterial, Object3D, Texture, Vector3 } from "three";
import type { LinearColour } from "../../../core/colour";

/** Matches a model's heights and widths with those of one fixed figure, in whose measures kits and gear are made. */
export interface BodyFrame {
  /** Heights of knee, hip, chest, neck, head and crown, from the ground up: the model's, and the fixed figure's. */
  ys: readonly number[];
  ym: readonly number[];
  /**
   * Distances of hip, shoulder, elbow and wrist from the middle, with the arms stretched out: the model's, and the
   * fixed figure's.
   */
  xs: readonly number[];
  xm: readonly number[];
  /** How much further ahead the model's head stands than the fixed figure's. */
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
  /** Places of its vertices on the fixed figure. */
  canon: Float32Array;
  name: string;
  morphs: readonly string[];
}

type Rectangle = readonly [u0: number, v0: number, u1: number, v1: number];
type Row = readonly [u: number, v: number, one: number];

/** Where the face lies in a skin, and which skins there are. */
export interface FaceAtlas {
  atlas: { eye: Rectangle; lash: Rectangle; faceFrom: Rectangle; faceR0: Row; faceR1: Row };
  /** Skins by name. One without a file is the model's own. */
  skins: ReadonlyMap<string, { file: string | undefined; mean: LinearColour }>;
  standard: string;
}

/**
 * Line along which metres are counted on a limb: it begins at `from`, in the direction `along`, as the unposed mesh has
 * them.
 */
export interface BoneLine {
  bone: number;
  from: Vector3;
  along: Vector3;
}
export type LimbLines = Readonly<Record<"upperArm" | "forearm" | "thigh" | "shank", BoneLine>>;

/** Where a kit ends on one model. Bones carry these lines, so that no edge slides when a limb bends. */
export interface KitEdges {
  l: LimbLines;
  r: LimbLines;
  /** Line from the jersey's hem upwards. */
  hem: BoneLine;
  /**
   * Line from the jersey's collar upwards, on the resting body: around the neck the skin bends too much for a clean
   * edge.
   */
  collar: Omit<BoneLine, "bone">;
  /** Metres along those lines where parts of the kit end, by the names that the shader has for them. */
  ends: Readonly<
    Record<"RB_SLEEVE" | "RB_GLOVE" | "RB_VELCRO_A" | "RB_VELCRO_B" | "RB_HEM_LEG" | "RB_SOCK" | "RB_SHOE", number>
  >;
}

/** A body loaded from a file, for all riders who have it. Nothing in it is ever changed or freed. */
export interface RiderBodyModel {
  /** Stands in a T-pose. Each rider moves a copy of its bones. */
  scene: Object3D;
  frame: BodyFrame;
  /** Material with the skin as it is in the file. */
  material: MeshStandardMaterial;
  /** Smaller copy of the skin, for everybody but the rider. */
  smallSkin: Texture | undefined;
  /** Meshes for near by, for some way off and for afar. */
  hd: BodyMesh;
  low: BodyMesh;
  far: BodyMesh;
  face: FaceAtlas | undefined;
  /** Matrix for each bone of the skeleton: from a place in the T-pose to where the mesh has it before it is posed. */
  toBind: readonly Matrix4[];
  /** Height of the hips. */
  leg: number;
  /** How far back the head reaches, every 5 mm from 28 cm below its middle to 12 cm above. */
  back: Float32Array;
  edges: KitEdges;
}

/** The man's body, and the woman's beside it when it could be loaded. */
export interface RiderBodyModels extends RiderBodyModel {
  female: RiderBodyModel | undefined;
}

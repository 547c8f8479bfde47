import type { Mesh } from "./mesh";
import type { Ramp } from "./ramp";
import type { Bone, Clip, Weights } from "./skeleton";
import type { Point } from "./vectors";

/** A model as it is built: metres, +Y up, the front at +Z, standing on y = 0. `glb` writes it. */
export interface Model {
  meshes: readonly ModelMesh[];
  /** Empty nodes that readers look for by name, such as joints and places to hold. */
  nodes?: readonly ModelNode[];
  /** All meshes move with it. */
  skeleton?: readonly Bone[];
  clips?: readonly Clip[];
  /** Further data, for readers that look for more than the shape. */
  extras?: Record<string, unknown>;
  /** Positions stay plain numbers, for readers that drop the scale of packed ones. Always so with a skeleton. */
  plainPositions?: boolean;
}

export interface ModelMesh {
  name: string;
  parts: readonly Part[];
  /** Name of the empty node that the mesh hangs on. Its vertices count from there. */
  below?: string;
}

export interface ModelNode {
  name: string;
  /** Name of a node further up the list. */
  below?: string;
  /** Place of the node, counted from the one that `below` names. */
  at?: Point;
  extras?: Record<string, unknown>;
}

export interface Part {
  /** The program reads foliage, surface and tint from this name. */
  material: string;
  mesh: Readonly<Mesh>;
  paint: Paint;
  /** Needed with a skeleton. */
  skin?: Weights;
  /** More numbers for each vertex, by attribute name, such as "_TPOSE". Three a vertex. */
  attributes?: Readonly<Record<string, readonly number[]>>;
  /** Morph targets by name: how far each vertex moves, three numbers each. */
  morphs?: Readonly<Record<string, readonly number[]>>;
}

/**
 * Colours of a part: a ramp on which the mesh's shades are places; one colour for all; a colour for each vertex (red,
 * green and blue, linear; few readers take it); or a picture with two coordinates for each vertex, from its top left.
 */
export type Paint =
  | { ramp: Ramp }
  | { colour: number }
  | { colours: readonly number[] }
  | { picture: Uint8Array; coordinates: readonly number[] };

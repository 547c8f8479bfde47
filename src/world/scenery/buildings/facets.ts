import { BufferAttribute, BufferGeometry } from "three";
import { faceColour } from "../../mesh/faceColour";
import { newIndex } from "../../mesh/joinGeometries";
import { planarTiles } from "../../mesh/planarTiles";
import { emptyFace, type Point, takeFace, type Triple } from "../../mesh/polygons";
import { boxCorners, boxFaces, boxSides, type BoxSide } from "../../mesh/solids";
import { type HouseSurface, houseSurfaces } from "./houseSurfaces";

/** Where a part stands: its own x axis lies along (cos yaw, -sin yaw), its front looks along (sin yaw, cos yaw). */
export interface Frame {
  x: number;
  y: number;
  z: number;
  yaw: number;
}

export const inFrame = (outer: Frame, x: number, y: number, z: number, yaw = 0): Frame => {
  const [cos, sin] = [Math.cos(outer.yaw), Math.sin(outer.yaw)];
  return { x: outer.x + cos * x + sin * z, y: outer.y + y, z: outer.z - sin * x + cos * z, yaw: outer.yaw + yaw };
};

export interface FaceLook {
  /**
   * Whether the face is lit from above, on whatever side of the house it is, so that it is as bright as the sky that it
   * mirrors.
   */
  isMirror?: boolean;
  /** Normals at each point, for soft or round things: their facets don't show then. */
  normals?: readonly Point[];
  /** What the face is made of, if not of what most faces are. */
  surface?: HouseSurface;
}

const anchor: Triple = [0, 0, 0];
const face = emptyFace();
const colour: Triple = [0, 0, 0];
const spots: number[] = [];
/**
 * Faces whose normals point up more than `levelFrom` are ground or steps. Their texture coordinates tell no height, so
 * they count from `unsplashedM`, above all dirt that splashes on to walls.
 */
const [levelFrom, unsplashedM] = [0.9, 40];
/** Whether each side of a box would look inwards with its corners in the order of `boxFaces`. */
const inward = boxFaces.map((order, side) => {
  const corners = boxCorners(-1, -1, -1, 1, 1, 1).flat();
  takeFace(face, corners, order);
  return face.normal[side >> 1] * (side & 1 ? 1 : -1) < 0;
});
const outerFaces = boxFaces.map((order, side) => (inward[side] ? [...order].reverse() : order));

/**
 * Collects flat faces in one colour each. Faces with a surface get texture coordinates in metres: level on walls,
 * counted from the foot of their frame, and in rows down a roof.
 */
export class Facets {
  readonly #positions: number[] = [];
  readonly #normals: number[] = [];
  readonly #colours: number[] = [];
  readonly #spots: number[] = [];
  readonly #surfaces: number[] = [];
  readonly #index: number[] = [];

  /** `surface`: what most faces are made of. Plain paint without one. */
  constructor(private readonly surface?: HouseSurface) {}

  get isEmpty(): boolean {
    return this.#index.length === 0;
  }

  /**
   * Adds a convex face, seen from where its points go round counter-clockwise. `brightness` may differ from point to
   * point.
   */
  add(
    frame: Frame,
    points: readonly Point[],
    hex: number,
    brightness: number | readonly number[] = 1,
    { isMirror, normals, surface = this.surface }: FaceLook = {},
  ): void {
    const own = points.flat();
    if (
      !takeFace(
        face,
        own,
        points.map((_, i) => i),
      )
    )
      return;
    if (surface) {
      planarTiles(spots, own, face.normal, anchor, 1, 1);
      // Moved by the house's place, so that no two houses have the same stains.
      const ownM = (0.37 * Math.abs(frame.x) + 0.61 * Math.abs(frame.z)) % 40;
      const upM = face.normal[1] > levelFrom ? unsplashedM : 0;
      for (let i = 0; i < spots.length; i += 2) {
        this.#spots.push(spots[i] + ownM, spots[i + 1] + upM);
        this.#surfaces.push(houseSurfaces[surface]);
      }
    }
    const [cos, sin] = [Math.cos(frame.yaw), Math.sin(frame.yaw)];
    const first = this.#positions.length / 3;
    points.forEach(([x, y, z], i) => {
      const [nx, ny, nz] = normals?.[i] ?? face.normal;
      faceColour(colour, hex, typeof brightness === "number" ? brightness : brightness[i]);
      this.#positions.push(frame.x + cos * x + sin * z, frame.y + y, frame.z - sin * x + cos * z);
      if (isMirror) this.#normals.push(0, 1, 0);
      else this.#normals.push(cos * nx + sin * nz, ny, -sin * nx + cos * nz);
      this.#colours.push(...colour);
    });
    for (let k = 2; k < points.length; k++) this.#index.push(first, first + k - 1, first + k);
  }

  /** Adds a box around the frame's origin, without the `hidden` sides, which nobody sees. */
  box(
    frame: Frame,
    width: number,
    height: number,
    depth: number,
    hex: number,
    hidden: readonly BoxSide[] = [],
    look?: FaceLook,
  ): void {
    const corners = boxCorners(-width / 2, 0, -depth / 2, width / 2, height, depth / 2);
    const foot = inFrame(frame, 0, -height / 2, 0);
    outerFaces.forEach((order, side) => {
      if (!hidden.includes(boxSides[side]))
        this.add(
          foot,
          order.map((corner) => corners[corner]),
          hex,
          1,
          look,
        );
    });
  }

  geometry(): BufferGeometry {
    const count = this.#positions.length / 3;
    const index = newIndex(count, this.#index.length);
    index.set(this.#index);
    const made = new BufferGeometry()
      .setAttribute("position", new BufferAttribute(new Float32Array(this.#positions), 3))
      .setAttribute("normal", new BufferAttribute(new Float32Array(this.#normals), 3))
      .setAttribute("color", new BufferAttribute(new Float32Array(this.#colours), 3))
      .setIndex(new BufferAttribute(index, 1));
    if (this.surface)
      made
        .setAttribute("uv", new BufferAttribute(new Float32Array(this.#spots), 2))
        .setAttribute("aSurface", new BufferAttribute(new Float32Array(this.#surfaces), 1));
    made.computeBoundingSphere();
    return made;
  }
}

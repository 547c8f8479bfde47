import { Box3, BufferGeometry, Matrix4, Sphere } from "three";
import { seededRandom } from "../../../core/random";
import { type Steps, whole } from "../../../core/steps";
import { chanceBrightness, faceColour } from "../../mesh/faceColour";
import {
  append,
  attributeOf,
  colourBytes,
  emptyList,
  fanIndex,
  normalBytes,
  pushPoints,
  repeat,
} from "../../mesh/floatLists";
import {
  cornerNormal,
  emptyFace,
  middleOf,
  placePoints,
  type Point,
  takeFace,
  type Triple,
  turnOutward,
} from "../../mesh/polygons";
import { beamCorners, boxCorners, boxFaces, capFace, ringCorners, ringFaces } from "../../mesh/solids";
import type { GroundPoint, Tile } from "./atlasMeshBuilder";

export interface FacetOptions {
  /** Whether undersides are left out. */
  ohneUnten?: boolean;
  /** Colour of faces that look up. */
  top?: number;
}

export interface FacetRingOptions extends FacetOptions {
  /** Angle of the first corner. */
  rot?: number;
}

export interface FacetBeamOptions {
  /** Whether it shows its material's texture, which repeats twice for each metre. */
  uv?: boolean;
  ohneEnden?: boolean;
  top?: number;
}

/** The long sides of a beam, and which bit of a corner's number changes across each. */
const longSides = boxFaces.slice(2).map((order) => ({ order, across: (order[0] ^ order[2]) & 6 }));
const ends = boxFaces.slice(0, 2);

const colour: Triple = [0, 0, 0];
const middle: Triple = [0, 0, 0];
const normal: Triple = [0, 0, 0];
const unmoved = new Matrix4();
const firstCorners = [0, 1, 2];
const face = emptyFace();
const places: number[] = [];
const tiles: number[] = [];
const noTile = [0, 0];

/**
 * What stands and moves by the river, as flat faces of one geometry: a colour for each, and places on a texture where
 * asked for.
 */
export class FacetMeshBuilder {
  /** Most by which the brightness of two faces may differ by chance. */
  streuung = 0;
  readonly #frame = new Matrix4();
  readonly #positions = emptyList();
  /** Normals and colours are stored once for each polygon, not for each of its corners. */
  readonly #normals = emptyList();
  readonly #colours = emptyList();
  readonly #tiles = emptyList();
  readonly #bounds = new Box3();
  /** Number of corners of each polygon. */
  readonly #polygons: number[] = [];
  #triangles = 0;
  #random = seededRandom(1);

  get dreiecke(): number {
    return this.#triangles;
  }
  get leer(): boolean {
    return this.#positions.n === 0;
  }

  /**
   * Moves the origin for the points to come. Turned by `yaw`, x runs along (cos, -sin) in x and z, as three.js turns
   * its objects.
   */
  rahmen(x: number, y: number, z: number, yaw = 0): this {
    this.#frame.makeRotationY(yaw).setPosition(x, y, z);
    return this;
  }

  /** Sets the seed of the chance by which colours vary. */
  saat(seed: number): this {
    this.#random = seededRandom(seed);
    return this;
  }

  /**
   * Adds faces of a solid. Each looks away from the middle of all points, whichever way round its corners are given.
   */
  hull(
    points: readonly Point[],
    faces: readonly (readonly number[])[],
    hex: number,
    { ohneUnten, top }: FacetOptions = {},
  ): void {
    placePoints(places, points, this.#frame);
    middleOf(middle, places);
    for (const order of faces) {
      if (!takeFace(face, places, order)) continue;
      turnOutward(face, places, middle);
      const up = face.normal[1];
      if (ohneUnten && up < -0.9) continue;
      this.#emit(top !== undefined && up > 0.5 ? top : hex);
    }
  }

  /** Adds one polygon. It faces the side from which its points run counter-clockwise. */
  flaeche(points: readonly Point[], hex: number, uvs?: readonly Tile[] | null): void {
    placePoints(places, points, this.#frame);
    face.order = capFace(0, points.length);
    cornerNormal(face.normal, places, face.order);
    this.#emit(hex, uvs);
  }

  /** Adds one polygon that looks away from a point. */
  flaecheAussen(points: readonly Point[], uvs: readonly Tile[] | null | undefined, hex: number, from: Point): void {
    if (looksAway(points, from)) this.flaeche(points, hex, uvs);
    else this.flaeche(points.toReversed(), hex, uvs?.toReversed());
  }

  box(
    x0: number,
    y0: number,
    z0: number,
    x1: number,
    y1: number,
    z1: number,
    hex: number,
    options?: FacetOptions,
  ): void {
    this.hull(boxCorners(x0, y0, z0, x1, y1, z1), boxFaces, hex, options);
  }

  /** A column, or with no upper radius a cone. */
  ring(
    cx: number,
    cz: number,
    y0: number,
    y1: number,
    r0: number,
    r1: number,
    sides: number,
    hex: number,
    { rot, ohneUnten, top }: FacetRingOptions = {},
  ): void {
    const hasTip = r1 <= 0;
    const points = ringCorners(cx, cz, y0, r0, sides, rot);
    const faces = ringFaces(sides, hasTip);
    if (hasTip) {
      points.push([cx, y1, cz]);
    } else {
      points.push(...ringCorners(cx, cz, y1, r1, sides, rot));
      faces.push(capFace(sides, sides));
    }
    if (!ohneUnten) faces.push(capFace(0, sides));
    this.hull(points, faces, hex, { top });
  }

  /** An upright body over a convex outline. */
  prisma(outline: readonly GroundPoint[], y0: number, y1: number, hex: number, options?: FacetOptions): void {
    const at = (y: number) => outline.map(([x, z]): Point => [x, y, z]);
    const count = outline.length;
    this.hull(
      [...at(y0), ...at(y1)],
      [...ringFaces(count, false), capFace(count, count), capFace(0, count)],
      hex,
      options,
    );
  }

  /** A bar from one point to another, `width` wide on the level. */
  balken(
    a: Point,
    b: Point,
    width: number,
    height: number,
    hex: number,
    { uv, ohneEnden, top }: FacetBeamOptions = {},
  ): void {
    const corners = beamCorners(a, b, width, height);
    if (!uv) {
      this.hull(corners, ohneEnden ? boxFaces.slice(2) : boxFaces, hex, { top });
      return;
    }
    const inside: Point = [(a[0] + b[0]) / 2, (a[1] + b[1]) / 2, (a[2] + b[2]) / 2];
    const repeats = Math.hypot(b[0] - a[0], b[1] - a[1], b[2] - a[2]) / 0.5;
    for (const { order, across } of longSides) {
      this.flaecheAussen(
        order.map((corner) => corners[corner]),
        order.map((corner): Tile => [corner & 1 ? repeats : 0, corner & across ? 1 : 0]),
        hex,
        inside,
      );
    }
    if (!ohneEnden)
      for (const order of ends)
        this.flaecheAussen(
          order.map((corner) => corners[corner]),
          null,
          hex,
          inside,
        );
  }

  saeule(
    cx: number,
    cz: number,
    y0: number,
    y1: number,
    radius: number,
    sides: number,
    hex: number,
    top?: number,
  ): void {
    this.ring(cx, cz, y0, y1, radius, radius, sides, hex, { ohneUnten: true, top });
  }

  /** Returns a copy of all that was built: the builder may go on. */
  geometrie(withTiles = false): BufferGeometry {
    return whole(this.geometrySteps(withTiles));
  }

  /** Does the work of `geometrie` a little at a time, for long bridges. */
  *geometrySteps(withTiles = false): Steps<BufferGeometry> {
    const made = new BufferGeometry();
    made.setAttribute("position", yield* attributeOf(this.#positions, 3));
    made.setAttribute("normal", yield* normalBytes(this.#normals, this.#polygons));
    made.setAttribute("color", yield* colourBytes(this.#colours, this.#polygons));
    if (withTiles) made.setAttribute("uv", yield* attributeOf(this.#tiles, 2));
    made.setIndex(yield* fanIndex(this.#polygons, this.#positions.n / 3, this.#triangles));
    made.boundingBox = this.#bounds.clone();
    made.boundingSphere = this.#bounds.getBoundingSphere(new Sphere());
    return made;
  }

  #emit(hex: number, uvs?: readonly Tile[] | null): void {
    faceColour(colour, hex, this.streuung > 0 ? chanceBrightness(this.#random, this.streuung / 2) : 1);
    const { length } = face.order;
    pushPoints(this.#positions, 3, places, face.order);
    append(this.#normals, face.normal, 3);
    append(this.#colours, colour, 3);
    this.#polygons.push(length);
    this.#triangles += length - 2;
    if (uvs) {
      tiles.length = 0;
      for (const [u, v] of uvs) tiles.push(u, v);
      pushPoints(this.#tiles, 2, tiles, face.order);
    } else {
      repeat(this.#tiles, 2, noTile, length);
    }
    const { min, max } = this.#bounds;
    for (const point of face.order) {
      const at = 3 * point;
      min.set(Math.min(min.x, places[at]), Math.min(min.y, places[at + 1]), Math.min(min.z, places[at + 2]));
      max.set(Math.max(max.x, places[at]), Math.max(max.y, places[at + 1]), Math.max(max.z, places[at + 2]));
    }
  }
}

/** Adds a polygon that looks away from a point. */
export function outwardFace(builder: FacetMeshBuilder, points: readonly Point[], hex: number, from: Point): void {
  builder.flaecheAussen(points, null, hex, from);
}

function looksAway(points: readonly Point[], from: Point): boolean {
  placePoints(places, points, unmoved);
  cornerNormal(normal, places, firstCorners);
  middleOf(middle, places);
  return normal[0] * (middle[0] - from[0]) + normal[1] * (middle[1] - from[1]) + normal[2] * (middle[2] - from[2]) >= 0;
}

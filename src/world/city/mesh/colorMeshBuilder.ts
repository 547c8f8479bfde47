import { BufferGeometry, Matrix4 } from "three";
import { type Steps, whole } from "../../../core/steps";
import { faceColour } from "../../mesh/faceColour";
import {
  append,
  attributeOf,
  cellShorts,
  colourBytes,
  emptyList,
  fanIndex,
  normalBytes,
  pushPoints,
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
import {
  beamCorners,
  boxCorners,
  boxFaces,
  boxSides,
  type BoxSide,
  capFace,
  ringCorners,
  ringFaces,
} from "../../mesh/solids";
import { FacadeCell, facadeCellOrigin } from "../atlas/facadeCells";

/** How a wall is tiled with a surface. */
export interface WallTiles {
  cell?: FacadeCell;
  /** Metres that one tile covers across and up. */
  su: number;
  sv: number;
  /** Altitude at which the lowest tile begins. */
  y0: number;
  /** Tiles are stretched until whole ones span the wall, unless this is false. */
  fit?: boolean;
  /**
   * Number of the first tile. Another whole number lights other windows at night; with a fraction, the wall begins
   * within that tile.
   */
  seed?: number;
}

export interface FaceOptions {
  /** Colour of faces that look up. */
  top?: number;
  /** Whether undersides are left out. */
  skipDown?: boolean;
  uv?: WallTiles;
  /** Surface of all that isn't a wall. */
  roof?: FacadeCell;
  /** Metres that one tile of `roof` covers. */
  roofScale?: number;
}

export interface BoxOptions extends FaceOptions {
  /** Sides to leave out, as nobody sees them. They are named by the builder's frame. */
  skip?: readonly BoxSide[];
}

export interface RingOptions extends FaceOptions {
  keepDown?: boolean;
  /** Angle of the first corner. */
  rot?: number;
}

/**
 * Options for upright faces that shine in their own colour at night. `share` is 1 for a lamp, and less for a sign that
 * is lit from within. The shader reads it from the number of the face's tile.
 */
export const shining = (share: number): FaceOptions => ({
  uv: { cell: FacadeCell.PLAIN, su: 1e6, sv: 1e6, y0: -5e5, seed: 1.5 + Math.round(8 * share), fit: false },
});
const origins = Object.values(FacadeCell).map(facadeCellOrigin);
const colour: Triple = [0, 0, 0];
const middle: Triple = [0, 0, 0];
const face = emptyFace();
const places: number[] = [];
const direction: number[] = [];
const found: Triple = [0, 0, 0];
const tiles: number[] = [];

/**
 * Houses and street furniture as flat faces of one geometry: a colour for each, and a place on the sheet of facades.
 */
export class ColorMeshBuilder {
  readonly #frame = new Matrix4();
  readonly #turn = new Matrix4();
  readonly #positions = emptyList();
  /** Normals, colours and cells are stored once for each polygon, not for each of its corners. */
  readonly #normals = emptyList();
  readonly #colours = emptyList();
  readonly #tiles = emptyList();
  readonly #cells = emptyList();
  /** Number of corners of each polygon. */
  readonly #polygons: number[] = [];
  #triangles = 0;

  /**
   * `isPlain` is true in low graphics. Whoever adds to the builder then leaves out what few riders would miss: small
   * things that stand in a city by the hundred would take half of its memory.
   */
  constructor(readonly isPlain = false) {}

  get triangles(): number {
    return this.#triangles;
  }
  get empty(): boolean {
    return this.#positions.n === 0;
  }

  /** How high the frame lies: walls count their tiles from the world's zero. */
  get groundY(): number {
    return this.#frame.elements[13];
  }

  /** Moves the origin for the points to come. Turned by `yaw`, x runs along (cos, sin) in x and z. */
  frame(x = 0, y = 0, z = 0, yaw = 0, scale = 1): this {
    this.#turn.makeRotationY(-yaw);
    this.#frame.makeScale(scale, scale, scale).premultiply(this.#turn).setPosition(x, y, z);
    return this;
  }

  /**
   * Adds faces of a solid. Each looks away from the middle of all points, whichever way round its corners are given.
   */
  hull(points: readonly Point[], faces: readonly (readonly number[])[], hex: number, options: FaceOptions = {}): void {
    placePoints(places, points, this.#frame);
    middleOf(middle, places);
    for (const order of faces) {
      if (!takeFace(face, places, order)) continue;
      turnOutward(face, places, middle);
      const up = face.normal[1];
      if (options.skipDown && up < -0.9) continue;
      this.#emit(options.top !== undefined && up > 0.5 ? options.top : hex, options);
    }
  }

  /** Adds one polygon, which looks along `normal`. */
  panel(points: readonly Point[], hex: number, normal: Point, options: FaceOptions = {}): void {
    placePoints(places, points, this.#frame);
    placePoints(direction, [normal], this.#turn);
    face.order = capFace(0, points.length);
    cornerNormal(found, places, face.order);
    if (found[0] * direction[0] + found[1] * direction[1] + found[2] * direction[2] < 0) face.order.reverse();
    const length = Math.hypot(...normal) || 1;
    for (let axis = 0; axis < 3; axis++) face.normal[axis] = direction[axis] / length;
    this.#emit(hex, options);
  }

  box(x0: number, y0: number, z0: number, x1: number, y1: number, z1: number, hex: number, options?: BoxOptions): void {
    const skip = options?.skip;
    this.hull(
      boxCorners(x0, y0, z0, x1, y1, z1),
      skip ? boxFaces.filter((_, side) => !skip.includes(boxSides[side])) : boxFaces,
      hex,
      options,
    );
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
    options: RingOptions = {},
  ): void {
    const hasTip = r1 <= 0;
    const points = ringCorners(cx, cz, y0, r0, sides, options.rot);
    const faces = ringFaces(sides, hasTip);
    if (hasTip) {
      points.push([cx, y1, cz]);
    } else {
      points.push(...ringCorners(cx, cz, y1, r1, sides, options.rot));
      faces.push(capFace(sides, sides));
    }
    if (options.keepDown) faces.push(capFace(0, sides));
    this.hull(points, faces, hex, options.keepDown ? options : { ...options, skipDown: true });
  }

  /** Half a round tower before a wall, looking to `angle`, under half a cone. */
  apse(
    cx: number,
    cz: number,
    angle: number,
    y0: number,
    y1: number,
    radius: number,
    roofM: number,
    wall: number,
    roof: number,
    uv?: WallTiles,
  ): void {
    const columns = 7;
    const arc = (y: number) =>
      Array.from({ length: columns }, (_, i): Point => {
        const turn = angle - Math.PI / 2 + (i * Math.PI) / 6;
        return [cx + Math.cos(turn) * radius, y, cz + Math.sin(turn) * radius];
      });
    const sides = Array.from({ length: columns - 1 }, (_, i) => [i, i + 1, columns + i + 1, columns + i]);
    this.hull(
      [...arc(y0), ...arc(y1)],
      [...sides, [0, columns - 1, 2 * columns - 1, columns], capFace(columns, columns)],
      wall,
      { uv, skipDown: true },
    );
    this.hull(
      [...arc(y1), [cx, y1 + roofM, cz]],
      [...sides.map(([i]) => [i, i + 1, columns]), [0, columns - 1, columns]],
      roof,
    );
  }

  /** A saddle roof with its two gables. */
  gable(
    x0: number,
    x1: number,
    z0: number,
    z1: number,
    y: number,
    h: number,
    alongX: boolean,
    roof: number,
    uv?: WallTiles,
    roofCell?: FacadeCell,
    gable = roof,
  ): void {
    const [a0, a1, c0, c1] = alongX ? [x0, x1, z0, z1] : [z0, z1, x0, x1];
    const at = (along: number, height: number, across: number): Point =>
      alongX ? [along, height, across] : [across, height, along];
    const ridge = (c0 + c1) / 2;
    const points = [
      at(a0, y, c0),
      at(a1, y, c0),
      at(a0, y, c1),
      at(a1, y, c1),
      at(a0, y + h, ridge),
      at(a1, y + h, ridge),
    ];
    this.hull(
      points,
      [
        [0, 1, 5, 4],
        [2, 3, 5, 4],
      ],
      roof,
      { roof: roofCell, roofScale: 1.2 },
    );
    this.hull(
      points,
      [
        [0, 2, 4],
        [1, 3, 5],
      ],
      gable,
      { uv },
    );
    // Underside of the roof: without it, sun would shine over the wall and out below the eaves.
    this.hull(points, [[0, 1, 3, 2]], gable);
  }

  /** A roof that slopes to all sides and ends flat. */
  hip(
    x0: number,
    x1: number,
    z0: number,
    z1: number,
    y: number,
    h: number,
    inset: number,
    roof: number,
    roofCell?: FacadeCell,
    top = roof,
  ): void {
    const ix = Math.min(inset, (x1 - x0) / 2 - 0.05);
    const iz = Math.min(inset, (z1 - z0) / 2 - 0.05);
    const points: Point[] = [
      [x0, y, z0],
      [x1, y, z0],
      [x1, y, z1],
      [x0, y, z1],
      [x0 + ix, y + h, z0 + iz],
      [x1 - ix, y + h, z0 + iz],
      [x1 - ix, y + h, z1 - iz],
      [x0 + ix, y + h, z1 - iz],
    ];
    this.hull(points, ringFaces(4, false), roof, { roof: roofCell, roofScale: 1.2 });
    this.hull(points, [capFace(4, 4)], top);
    // Underside of the roof: without it, one would see the sky over the walls where the roof reaches beyond them.
    this.hull(points, [capFace(0, 4)], roof);
  }

  beam(a: Point, b: Point, width: number, height: number, hex: number): void {
    this.hull(beamCorners(a, b, width, height), boxFaces, hex);
  }

  /**
   * Returns a copy of all that was built: the builder may go on. Only shapes that wear facades need places on their
   * sheet, which `withAtlas` adds.
   */
  toGeometry(withAtlas: boolean): BufferGeometry {
    return whole(this.geometrySteps(withAtlas));
  }

  /**
   * Does the work of `toGeometry` a little at a time, for whole streets. With a middle, points count from there:
   * numbers far from 0 are coarse.
   */
  *geometrySteps(withAtlas: boolean, [x, y, z]: Point = [0, 0, 0]): Steps<BufferGeometry> {
    const made = new BufferGeometry();
    const position = yield* attributeOf(this.#positions, 3);
    const { array } = position;
    for (let at = 0; at < array.length; at += 3) {
      array[at] -= x;
      array[at + 1] -= y;
      array[at + 2] -= z;
    }
    made.setAttribute("position", position);
    yield;
    made.setAttribute("normal", yield* normalBytes(this.#normals, this.#polygons));
    made.setAttribute("color", yield* colourBytes(this.#colours, this.#polygons));
    if (withAtlas) {
      made.setAttribute("uv", yield* attributeOf(this.#tiles, 2));
      made.setAttribute("aCell", yield* cellShorts(this.#cells, this.#polygons));
    }
    made.setIndex(yield* fanIndex(this.#polygons, this.#positions.n / 3, this.#triangles));
    yield;
    made.computeBoundingSphere();
    return made;
  }

  #emit(hex: number, options: FaceOptions): void {
    faceColour(colour, hex);
    const cell = tileFace(options);
    const { length } = face.order;
    pushPoints(this.#positions, 3, places, face.order);
    append(this.#normals, face.normal, 3);
    append(this.#colours, colour, 3);
    append(this.#tiles, tiles, 2 * length);
    append(this.#cells, origins[cell], 2);
    this.#polygons.push(length);
    this.#triangles += length - 2;
  }
}

/** Lays tiles over the corners of the current face, and returns the surface that they show. */
function tileFace({ uv, roof, roofScale = 1.6 }: FaceOptions): FacadeCell {
  const { order, normal } = face;
  const ny = normal[1];
  const isWall = Math.abs(ny) < 0.35;
  let to = 0;
  if (roof === undefined && !(uv && isWall)) {
    while (to < 2 * order.length) tiles[to++] = 0.5;
    return FacadeCell.PLAIN;
  }
  const nx = normal[0];
  const nz = normal[2];
  const level = Math.sqrt(nx * nx + nz * nz);
  const ax = level < 1e-6 ? 1 : nz / level;
  const az = level < 1e-6 ? 0 : -nx / level;
  if (uv && isWall) {
    let from = Infinity;
    let end = -Infinity;
    for (const point of order) {
      const s = places[3 * point] * ax + places[3 * point + 2] * az;
      from = Math.min(from, s);
      end = Math.max(end, s);
    }
    const { su, sv, y0, seed = 0 } = uv;
    const widthM =
      uv.fit !== false && end - from > 0.2 ? (end - from) / Math.max(1, Math.round((end - from) / su)) : su;
    for (const point of order) {
      tiles[to++] = (places[3 * point] * ax + places[3 * point + 2] * az - from) / widthM + seed;
      tiles[to++] = (places[3 * point + 1] - y0) / sv;
    }
    return uv.cell ?? FacadeCell.NK_WIN;
  }
  const isFlat = Math.abs(ny) > 0.9;
  for (const point of order) {
    const at = 3 * point;
    tiles[to++] = (isFlat ? places[at] : places[at] * ax + places[at + 2] * az) / roofScale;
    tiles[to++] = isFlat ? places[at + 2] / roofScale : places[at + 1] / (roofScale / 2);
  }
  return roof ?? FacadeCell.PLAIN;
}

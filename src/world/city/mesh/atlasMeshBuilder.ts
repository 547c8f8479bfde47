import { type BufferGeometry, Matrix4, ShapeUtils, Vector2 } from "three";
import { seededRandom } from "../../../core/random";
import { chanceBrightness, faceColour } from "../../mesh/faceColour";
import { planarTiles } from "../../mesh/planarTiles";
import {
  emptyFace,
  middleOf,
  placePoints,
  type Point,
  takeFace,
  type Triple,
  turnOutward,
  turnRound,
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
import { TiledFaces } from "../../mesh/tiledFaces";
import { type ModernCell, modernCellOrigin } from "../atlas/modernCells";

export type GroundPoint = readonly [x: number, z: number];
export type Tile = readonly [u: number, v: number];

/** How a face wears a surface: metres for each tile across and up, counted from an anchor. */
export interface ModernCellSpec {
  readonly cell: ModernCell;
  readonly su: number;
  readonly sv: number;
  readonly anchor: Point;
}

export const modernCellSpec = (cell: ModernCell, su: number, sv = su, anchor: Point = [0, 0, 0]): ModernCellSpec => ({
  cell,
  su,
  sv,
  anchor,
});

export interface PolyOptions {
  /** A point within the solid: the face looks away from it. */
  inside?: Point;
  /**
   * Place of each point on the surface, counted in tiles. Without it, places follow from the metres between the points.
   */
  uvs?: readonly Tile[];
  /** Whether the face is seen from behind as well. */
  both?: boolean;
}

export interface BoxOptions {
  /** Sides to leave out, by default the underside. */
  skip?: readonly BoxSide[];
  top?: ModernCellSpec;
  bottom?: ModernCellSpec;
  topColor?: number;
}

export interface PrismOptions {
  rot?: number;
  /** Surface of the upper end. Null leaves it open. */
  top?: ModernCellSpec | null;
  topColor?: number;
  bottom?: boolean;
}

export interface RingWallOptions {
  inside?: GroundPoint;
  /** Number of tiles at which the first wall begins. */
  uStart?: number;
  /** Whether to leave out the wall from the last point to the first. */
  open?: boolean;
}

const face = emptyFace();
const places: number[] = [];
const insidePlace: number[] = [];
const anchorPlace: number[] = [];
const tiles: number[] = [];
const colour: Triple = [0, 0, 0];
const orders: number[][] = [];

/**
 * Modern and large buildings as flat faces of one geometry. Each wears a surface by the metre, a little lighter or
 * darker than the next.
 */
export class AtlasMeshBuilder {
  readonly rnd: () => number;
  readonly #frame = new Matrix4();
  readonly #faces = new TiledFaces();

  /** `vary` says how much lighter or darker chance may make a face. */
  constructor(
    seed = 1,
    private readonly vary = 0.03,
  ) {
    this.rnd = seededRandom(seed);
  }

  get triangles(): number {
    return this.#faces.triangles;
  }
  get empty(): boolean {
    return this.#faces.triangles === 0;
  }

  /**
   * Moves the origin for the points to come. Turned by `yaw`, x runs along (cos, -sin) in x and z, as three.js turns
   * its objects.
   */
  frame(x = 0, y = 0, z = 0, yaw = 0): this {
    this.#frame.makeRotationY(yaw).setPosition(x, y, z);
    return this;
  }

  /** Place in the world of a point of the frame. */
  world(point: Point): Point {
    const place: number[] = [];
    placePoints(place, [point], this.#frame);
    return place as Triple;
  }

  /** Adds a plane, convex face. Without `inside` it faces the side from which its points run counter-clockwise. */
  poly(points: readonly Point[], hex: number, cell: ModernCellSpec, { inside, uvs, both }: PolyOptions = {}): void {
    if (points.length < 3) return;
    placePoints(places, points, this.#frame);
    if (!takeFace(face, places, (orders[points.length] ??= capFace(0, points.length)))) return;
    if (inside) {
      placePoints(insidePlace, [inside], this.#frame);
      turnOutward(face, places, insidePlace as Triple);
    }
    this.#emit(hex, cell, uvs);
    if (!both) return;
    turnRound(face);
    this.#emit(hex, cell, uvs);
  }

  /** A closed solid. Its level faces above its middle may wear something else. */
  hull(
    points: readonly Point[],
    faces: readonly (readonly number[])[],
    hex: number,
    cell: ModernCellSpec,
    top?: { color?: number; tile?: ModernCellSpec },
  ): void {
    const inside: Triple = [0, 0, 0];
    middleOf(inside, points.flat());
    for (const order of faces) {
      const corners = order.map((point) => points[point]);
      const y = corners[0][1];
      const isTop = top !== undefined && y > inside[1] && corners.every((corner) => Math.abs(corner[1] - y) < 1e-6);
      this.poly(corners, isTop ? (top.color ?? hex) : hex, isTop ? (top.tile ?? cell) : cell, { inside });
    }
  }

  box(
    x0: number,
    y0: number,
    z0: number,
    x1: number,
    y1: number,
    z1: number,
    hex: number,
    cell: ModernCellSpec,
    options: BoxOptions = {},
  ): void {
    const { skip = ["-y"], top = cell, bottom = cell, topColor = hex } = options;
    const corners = boxCorners(x0, y0, z0, x1, y1, z1);
    const inside: Point = [(x0 + x1) / 2, (y0 + y1) / 2, (z0 + z1) / 2];
    boxFaces.forEach((order, side) => {
      const name = boxSides[side];
      if (skip.includes(name)) return;
      this.poly(
        order.map((corner) => corners[corner]),
        name === "+y" ? topColor : hex,
        name === "+y" ? top : name === "-y" ? bottom : cell,
        { inside },
      );
    });
  }

  /** A column, or with no upper radius a cone. */
  prism(
    cx: number,
    cz: number,
    y0: number,
    y1: number,
    r0: number,
    r1: number,
    sides: number,
    hex: number,
    cell: ModernCellSpec,
    options: PrismOptions = {},
  ): void {
    const { rot = Math.PI / sides, top = cell, topColor = hex, bottom } = options;
    const hasTip = r1 <= 0;
    const corners = ringCorners(cx, cz, y0, r0, sides, rot);
    corners.push(...(hasTip ? [[cx, y1, cz] as const] : ringCorners(cx, cz, y1, r1, sides, rot)));
    const low = (y0 - cell.anchor[1]) / cell.sv;
    const high = low + Math.hypot(y1 - y0, r1 - r0) / cell.sv;
    const wide = (2 * Math.PI * r0) / sides / cell.su;
    const narrow = (2 * Math.PI * Math.max(r1, 0.001)) / sides / cell.su;
    const inside: Point = [cx, hasTip ? y0 - 1 : (y0 + y1) / 2, cz];
    ringFaces(sides, hasTip).forEach((order, i) => {
      const c = ((i + 0.5) * (wide + narrow)) / 2;
      const uvs: Tile[] = hasTip
        ? [
            [i * wide, low],
            [(i + 1) * wide, low],
            [(i + 0.5) * wide, high],
          ]
        : [
            [c - wide / 2, low],
            [c + wide / 2, low],
            [c + narrow / 2, high],
            [c - narrow / 2, high],
          ];
      this.poly(
        order.map((corner) => corners[corner]),
        hex,
        cell,
        { inside, uvs },
      );
    });
    if (!hasTip && top) this.poly(corners.slice(sides), topColor, top, { inside });
    if (bottom) this.poly(corners.slice(0, sides), hex, cell, { inside: [cx, y0 + 1, cz] });
  }

  /**
   * A profile of radii and heights, turned around an upright axis. `styleOf` says what each part of it wears, if
   * anything.
   */
  lathe(
    cx: number,
    cz: number,
    profile: readonly (readonly [radius: number, y: number])[],
    sides: number,
    styleOf: (segment: number) => { color: number; t: ModernCellSpec } | null | undefined,
    startRad = 0,
  ): void {
    const at = (radius: number, y: number, column: number): Point => {
      const angle = startRad + (column * 2 * Math.PI) / sides;
      return [cx + Math.cos(angle) * radius, y, cz + Math.sin(angle) * radius];
    };
    for (let k = 0; k < profile.length - 1; k++) {
      const [[r0, y0], [r1, y1]] = [profile[k], profile[k + 1]];
      const length = Math.hypot(r1 - r0, y1 - y0);
      const style = styleOf(k);
      if (!style || length < 1e-6) continue;
      const { color, t } = style;
      const radius = Math.max(0.05, (r0 + r1) / 2);
      const width = (2 * Math.PI * radius) / sides / t.su;
      const v0 = (y0 - t.anchor[1]) / t.sv;
      const v1 = v0 + (y1 < y0 ? -length : length) / t.sv;
      const isFlat = Math.abs(y1 - y0) < 1e-6;
      for (let j = 0; j < sides; j++) {
        const points: Point[] = [];
        const uvs: Tile[] = [];
        const add = (r: number, y: number, v: number, columns: readonly [number, number]) => {
          for (const column of r < 1e-4 ? [j + 0.5] : columns) {
            points.push(at(r, y, column));
            uvs.push([column * width, v]);
          }
        };
        add(r0, y0, v0, [j, j + 1]);
        add(r1, y1, v1, [j + 1, j]);
        const inside = isFlat ? at(radius, r1 > r0 ? y0 + 1 : y0 - 1, j + 0.5) : ([cx, (y0 + y1) / 2, cz] as const);
        this.poly(points, color, t, { inside, uvs });
      }
    }
  }

  /** A bar from one point to another, `width` wide on the level. */
  beam(a: Point, b: Point, width: number, height: number, hex: number, cell: ModernCellSpec, ends = false): void {
    this.hull(beamCorners(a, b, width, height), ends ? boxFaces : boxFaces.slice(2), hex, cell);
  }

  /** A round tube without ends. */
  tube(a: Point, b: Point, radius: number, sides: number, hex: number, cell: ModernCellSpec): void {
    const way: Point = [b[0] - a[0], b[1] - a[1], b[2] - a[2]];
    const length = Math.hypot(...way);
    if (length < 1e-6) return;
    const along: Point = [way[0] / length, way[1] / length, way[2] / length];
    const aside = across(along, Math.abs(along[1]) < 0.9 ? [0, 1, 0] : [1, 0, 0]);
    const above = across(along, aside);
    const ring = (end: Point) =>
      Array.from({ length: sides }, (_, i): Point => {
        const [c, s] = [Math.cos((i * 2 * Math.PI) / sides) * radius, Math.sin((i * 2 * Math.PI) / sides) * radius];
        return [
          end[0] + aside[0] * c + above[0] * s,
          end[1] + aside[1] * c + above[1] * s,
          end[2] + aside[2] * c + above[2] * s,
        ];
      });
    const corners = [...ring(a), ...ring(b)];
    const inside: Point = [(a[0] + b[0]) / 2, (a[1] + b[1]) / 2, (a[2] + b[2]) / 2];
    const width = (2 * Math.PI * radius) / sides / cell.su;
    const end = length / cell.sv;
    ringFaces(sides, false).forEach((order, i) => {
      this.poly(
        order.map((corner) => corners[corner]),
        hex,
        cell,
        {
          inside,
          uvs: [
            [i * width, 0],
            [(i + 1) * width, 0],
            [(i + 1) * width, end],
            [i * width, end],
          ],
        },
      );
    });
  }

  /** Upright walls around an outline. Their tiles run on around its corners. */
  ringWalls(
    outline: readonly GroundPoint[],
    y0: number,
    y1: number,
    hex: number,
    cell: ModernCellSpec,
    options: RingWallOptions = {},
  ): void {
    const { inside = middleOfOutline(outline), uStart = 0, open } = options;
    const within: Point = [inside[0], (y0 + y1) / 2, inside[1]];
    const [low, high] = [(y0 - cell.anchor[1]) / cell.sv, (y1 - cell.anchor[1]) / cell.sv];
    let u = uStart;
    for (let i = 0; i < outline.length - (open ? 1 : 0); i++) {
      const [[ax, az], [bx, bz]] = [outline[i], outline[(i + 1) % outline.length]];
      const next = u + Math.hypot(bx - ax, bz - az) / cell.su;
      this.poly(
        [
          [ax, y0, az],
          [bx, y0, bz],
          [bx, y1, bz],
          [ax, y1, az],
        ],
        hex,
        cell,
        {
          inside: within,
          uvs: [
            [u, low],
            [next, low],
            [next, high],
            [u, high],
          ],
        },
      );
      u = next;
    }
  }

  /** A level face of any outline, seen from above or from below. */
  cap(outline: readonly GroundPoint[], y: number, hex: number, cell: ModernCellSpec, up = true): void {
    for (const triangle of ShapeUtils.triangulateShape(
      outline.map(([x, z]) => new Vector2(x, z)),
      [],
    )) {
      const corners = triangle.map((corner) => outline[corner]);
      const [x, z] = middleOfOutline(corners);
      this.poly(
        corners.map(([px, pz]) => [px, y, pz]),
        hex,
        cell,
        { inside: [x, up ? y - 1 : y + 1, z] },
      );
    }
  }

  /** Returns a copy of all that was built: the builder may go on. */
  toGeometry(): BufferGeometry {
    return this.#faces.toGeometry();
  }

  #emit(hex: number, cell: ModernCellSpec, uvs: readonly Tile[] | undefined): void {
    faceColour(colour, hex, chanceBrightness(this.rnd, this.vary));
    if (uvs) {
      tiles.length = 0;
      for (const [u, v] of uvs) tiles.push(u, v);
    } else {
      placePoints(anchorPlace, [cell.anchor], this.#frame);
      planarTiles(tiles, places, face.normal, anchorPlace as Triple, cell.su, cell.sv);
    }
    this.#faces.add(face.order, places, face.normal, colour, tiles, modernCellOrigin(cell.cell));
  }
}

function middleOfOutline(outline: readonly GroundPoint[]): GroundPoint {
  const sum = (axis: 0 | 1) => outline.reduce((all, point) => all + point[axis], 0) / outline.length;
  return [sum(0), sum(1)];
}

/** Unit vector at right angles to two others. */
function across([ax, ay, az]: Point, [bx, by, bz]: Point): Point {
  const [x, y, z] = [ay * bz - az * by, az * bx - ax * bz, ax * by - ay * bx];
  const length = Math.hypot(x, y, z) || 1;
  return [x / length, y / length, z / length];
}

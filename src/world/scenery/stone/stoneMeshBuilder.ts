import { type BufferGeometry, Matrix4 } from "three";
import { hexColour, linearColour, scaleColour } from "../../../core/colour";
import { smoothStep } from "../../../core/easing";
import { seededRandom } from "../../../core/random";
import type { Steps } from "../../../core/steps";
import { chanceBrightness, faceColour } from "../../mesh/faceColour";
import { planarTiles } from "../../mesh/planarTiles";
import { emptyFace, middleOf, placePoints, type Point, takeFace, type Triple, turnOutward } from "../../mesh/polygons";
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
import { cellOrigin, type StoneCellSpec } from "./stoneCells";

/** A point on the ground, seen from above. */
export type GroundPoint = readonly [x: number, z: number];
export type Tile = readonly [u: number, v: number];

export interface PolyOptions {
  /** A point within the solid: the face looks away from it. */
  inside?: Point;
  /** Texture coordinates of each point, in place of those that count metres. */
  uvs?: readonly Tile[];
  /** Normals at each point, for what is round or natural: facets don't show then. */
  normals?: readonly Point[];
  /** How much of the daylight reaches each point, where roofs and walls keep it out. */
  daylight?: readonly number[];
  /** How much lighter or darker chance may make it. */
  vary?: number;
}

export interface BoxOptions {
  vary?: number;
  /** Sides that nobody sees. */
  skip?: readonly BoxSide[];
  top?: StoneCellSpec;
  topColor?: number;
}

export interface PrismOptions {
  rot?: number;
  /** Whether one cell is fitted across each side, and one or `fitV` of them up it. */
  fit?: boolean;
  fitV?: number;
  vary?: number;
  /** Shaded as a round body: only its outline shows how many sides it has. */
  round?: boolean;
  /** Surface of the top. Null leaves it open. */
  top?: StoneCellSpec | null;
  topColor?: number;
  /** Whether it has an underside. Roofs that end in a tip do, as they are wider than their towers. */
  base?: boolean;
}

/** How far a face that shows just one cell stays away from the cell's edges, as a share of the cell. */
const inset = 0.002;
const fitted: readonly Tile[] = [
  [inset, inset],
  [1 - inset, inset],
  [1 - inset, 1 - inset],
  [inset, 1 - inset],
];
const fittedTip: readonly Tile[] = [
  [inset, inset],
  [1 - inset, inset],
  [0.5, 1 - inset],
];
/** How much the faces of one solid vary in brightness, which is less than solids do. */
const faceVary = 0.015;
const roofVary = 0.01;
/** Brightness of a roof's underside, to which little light comes up. */
const undersideShade = 0.55;
const roofThickM = 0.14;

const face = emptyFace();
const places: number[] = [];
const insidePlace: number[] = [];
const anchorPlace: number[] = [];
const directions: number[] = [];
const tiles: number[] = [];
const colours: number[] = [];
const faceLight: Triple = [0, 0, 0];
const orders: number[][] = [];

/**
 * Masonry and roofs as flat faces of one geometry, each in a colour of its own and with a surface that is laid by the
 * metre.
 */
export class StoneMeshBuilder {
  readonly rnd: () => number;
  /** Up to this height, soot and damp darken walls towards their foot. */
  sootH = 10;
  /** Colour of the undersides of roofs. Without one, it is the roof's own in shade. */
  undersideColor: number | undefined;
  readonly #frame = new Matrix4();
  /** The frame's turn, without its place. */
  readonly #turn = new Matrix4();
  readonly #faces = new TiledFaces();

  constructor(seed: number) {
    this.rnd = seededRandom(seed);
  }

  get triangles(): number {
    return this.#faces.triangles;
  }

  /** Sets the frame from which the next points count. Turned by `yaw`, its x runs along (cos, sin) in x and z. */
  frame(x = 0, y = 0, z = 0, yaw = 0): this {
    this.#turn.makeRotationY(-yaw);
    this.#frame.copy(this.#turn).setPosition(x, y, z);
    return this;
  }

  /** Returns where a point of the frame lies in the mesh. */
  world(point: Point): Point {
    const place: number[] = [];
    placePoints(place, [point], this.#frame);
    return place as Triple;
  }

  /** A plane, convex face. */
  poly(
    points: readonly Point[],
    colour: number,
    cell: StoneCellSpec,
    { inside, uvs, normals, daylight, vary = 0.06 }: PolyOptions = {},
  ): void {
    if (points.length < 3) return;
    placePoints(places, points, this.#frame);
    if (!takeFace(face, places, (orders[points.length] ??= capFace(0, points.length)))) return;
    if (inside) {
      placePoints(insidePlace, [inside], this.#frame);
      turnOutward(face, places, insidePlace as Triple);
    }
    if (uvs) {
      tiles.length = 0;
      for (const [u, v] of uvs) tiles.push(u, v);
    } else {
      placePoints(anchorPlace, [cell.anchor], this.#frame);
      planarTiles(tiles, places, face.normal, anchorPlace as Triple, cell.su, cell.sv);
    }
    faceColour(faceLight, colour, chanceBrightness(this.rnd, vary));
    colours.length = 0;
    for (let at = 1; at < places.length; at += 3) {
      const soot = (0.8 + 0.2 * smoothStep(0, this.sootH, places[at])) * (daylight?.[(at - 1) / 3] ?? 1);
      colours.push(faceLight[0] * soot, faceLight[1] * soot, faceLight[2] * soot);
    }
    if (normals) placePoints(directions, normals, this.#turn);
    this.#faces.add(face.order, places, normals ? directions : face.normal, colours, tiles, cellOrigin(cell.cell));
  }

  /** A closed solid. Its faces are lists of point numbers, in either direction. */
  hull(
    points: readonly Point[],
    faces: readonly (readonly number[])[],
    colour: number,
    cell: StoneCellSpec,
    { vary = 0.06 }: { vary?: number } = {},
  ): void {
    const inside: Triple = [0, 0, 0];
    middleOf(inside, points.flat());
    const own = this.varyColor(colour, vary);
    for (const order of faces)
      this.poly(
        order.map((point) => points[point]),
        own,
        cell,
        { inside, vary: faceVary },
      );
  }

  /** Makes a colour a little lighter or darker, by chance. */
  varyColor(colour: number, vary: number): number {
    return vary > 0 ? shaded(colour, chanceBrightness(this.rnd, vary)) : colour;
  }

  box(
    x0: number,
    y0: number,
    z0: number,
    x1: number,
    y1: number,
    z1: number,
    colour: number,
    cell: StoneCellSpec,
    options: BoxOptions = {},
  ): void {
    const { vary = 0.06, skip = ["-y"], top = cell, topColor } = options;
    const corners = boxCorners(x0, y0, z0, x1, y1, z1);
    const inside: Point = [(x0 + x1) / 2, (y0 + y1) / 2, (z0 + z1) / 2];
    const own = this.varyColor(colour, vary);
    boxFaces.forEach((order, side) => {
      const name = boxSides[side];
      if (skip.includes(name)) return;
      const isTop = name === "+y";
      this.poly(
        order.map((corner) => corners[corner]),
        isTop ? (topColor ?? own) : own,
        isTop ? top : cell,
        { inside, vary: faceVary },
      );
    });
  }

  /** A column, or with no upper radius a pyramid. Courses run on around its corners. */
  prism(
    cx: number,
    cz: number,
    y0: number,
    y1: number,
    r0: number,
    r1: number,
    sides: number,
    colour: number,
    cell: StoneCellSpec,
    options: PrismOptions = {},
  ): void {
    const {
      rot = Math.PI / sides,
      fitV,
      fit = fitV !== undefined,
      vary = 0.06,
      round = false,
      top = cell,
      topColor,
      base = r1 <= 0,
    } = options;
    const own = this.varyColor(colour, vary);
    const hasTip = r1 <= 0;
    const corners = ringCorners(cx, cz, y0, r0, sides, rot);
    corners.push(...(hasTip ? [[cx, y1, cz] as const] : ringCorners(cx, cz, y1, r1, sides, rot)));
    const inside: Point = [cx, hasTip ? y0 - 1 : (y0 + y1) / 2, cz];
    const sideM = (r0 + Math.max(0, r1)) * Math.sin(Math.PI / sides);
    const up = (fitV ?? 1) - inset;
    const uvs = !fit ? undefined : hasTip ? fittedTip : ([fitted[0], fitted[1], [1 - inset, up], [inset, up]] as const);
    // Normals lean back as much as the sides.
    const rise = r0 - Math.max(0, r1);
    const lean = Math.hypot(y1 - y0, rise);
    const outward = (turn: number): Point => [
      (Math.cos(turn) * (y1 - y0)) / lean,
      rise / lean,
      (Math.sin(turn) * (y1 - y0)) / lean,
    ];
    ringFaces(sides, hasTip).forEach((order, side) => {
      const halfTurn = Math.PI / sides;
      const angle = rot + (2 * side + 1) * halfTurn;
      const [from, to] = [outward(angle - halfTurn), outward(angle + halfTurn)];
      const normals = !round ? undefined : hasTip ? [from, to, outward(angle)] : [from, to, to, from];
      const alongM = hasTip ? 0 : side * sideM;
      const anchor: Point = [
        cx + alongM * Math.sin(angle),
        hasTip ? y1 : cell.anchor[1],
        cz - alongM * Math.cos(angle),
      ];
      this.poly(
        order.map((corner) => corners[corner]),
        own,
        { ...cell, anchor },
        { inside, uvs, normals, vary: round ? 0 : faceVary },
      );
    });
    if (!hasTip && top) this.poly(corners.slice(sides), topColor ?? own, top, { inside, vary: faceVary });
    if (base) this.#underside(corners.slice(0, sides), own, cell, [cx, y0 + 1, cz]);
  }

  /** A bar from `a` to `b`, whose width lies level. Its two ends stay open unless `ends` is set. */
  beam(a: Point, b: Point, width: number, height: number, colour: number, cell: StoneCellSpec, ends = false): void {
    this.hull(beamCorners(a, b, width, height), ends ? boxFaces : boxFaces.slice(2), colour, cell, { vary: 0.03 });
  }

  /** A pitched roof. With `ends` it is solid up to its edges, without them a shell that shows its underside. */
  gable(
    x0: number,
    x1: number,
    z0: number,
    z1: number,
    y: number,
    h: number,
    alongX: boolean,
    colour: number,
    cell: StoneCellSpec,
    ends?: { color: number; tile: StoneCellSpec } | null,
    skipEnds: readonly number[] = [],
  ): void {
    // The ridge runs from a0 to a1, and the roof reaches across it from c0 to c1.
    const [a0, a1, c0, c1] = alongX ? [x0, x1, z0, z1] : [z0, z1, x0, x1];
    const middle = (c0 + c1) / 2;
    const at = (along: number, height: number, across: number): Point =>
      alongX ? [along, height, across] : [across, height, along];
    const inside = at((a0 + a1) / 2, y + 0.3 * h, middle);
    const own = this.varyColor(colour, 0.03);
    for (const eave of [c0, c1])
      this.poly([at(a0, y, eave), at(a1, y, eave), at(a1, y + h, middle), at(a0, y + h, middle)], own, cell, {
        inside,
        vary: roofVary,
      });
    if (ends) {
      [a0, a1].forEach((end, i) => {
        if (!skipEnds.includes(i))
          this.poly([at(end, y, c0), at(end, y, c1), at(end, y + h, middle)], ends.color, ends.tile, {
            inside,
            vary: roofVary,
          });
      });
      this.#underside([at(a0, y, c0), at(a1, y, c0), at(a1, y, c1), at(a0, y, c1)], own, cell, inside);
      return;
    }
    const below = y - roofThickM;
    for (const eave of [c0, c1]) {
      const above = at((a0 + a1) / 2, y + h, eave);
      this.#underside(
        [at(a0, below, eave), at(a1, below, eave), at(a1, below + h, middle), at(a0, below + h, middle)],
        own,
        cell,
        above,
      );
      this.poly([at(a0, below, eave), at(a1, below, eave), at(a1, y, eave), at(a0, y, eave)], own, cell, {
        inside,
        vary: roofVary,
      });
      for (const end of [a0, a1]) {
        this.poly(
          [at(end, below, eave), at(end, y, eave), at(end, y + h, middle), at(end, below + h, middle)],
          own,
          cell,
          { inside, vary: roofVary },
        );
      }
    }
  }

  /** Upright walls along a path, which look away from `inside`. */
  walls(
    path: readonly GroundPoint[],
    y0: number,
    y1: number,
    colour: number,
    cell: StoneCellSpec,
    inside: GroundPoint,
    fit = false,
  ): void {
    const options: PolyOptions = { inside: [inside[0], (y0 + y1) / 2, inside[1]], uvs: fit ? fitted : undefined };
    for (let i = 1; i < path.length; i++) {
      const [[ax, az], [bx, bz]] = [path[i - 1], path[i]];
      this.poly(
        [
          [ax, y0, az],
          [bx, y0, bz],
          [bx, y1, bz],
          [ax, y1, az],
        ],
        colour,
        cell,
        options,
      );
    }
  }

  /** A roof over any ring of points, with its underside. A whole ring ends with its first point. */
  cone(ring: readonly GroundPoint[], y: number, apex: Point, colour: number, cell: StoneCellSpec): void {
    const own = this.varyColor(colour, 0.03);
    const slope = { ...cell, anchor: apex };
    const inside: Point = [apex[0], y - 5, apex[2]];
    const eaves = ring.map(([x, z]): Point => [x, y, z]);
    for (let i = 1; i < eaves.length; i++)
      this.poly([eaves[i - 1], eaves[i], apex], own, slope, { inside, vary: roofVary });
    const isWhole = eaves.length > 1 && Math.hypot(ring[0][0] - ring.at(-1)![0], ring[0][1] - ring.at(-1)![1]) < 1e-6;
    this.#underside(isWhole ? eaves.slice(1) : eaves, own, cell, apex);
  }

  /** Returns a copy: the builder may go on. */
  toGeometry(): BufferGeometry {
    return this.#faces.toGeometry();
  }
  geometrySteps(): Steps<BufferGeometry> {
    return this.#faces.geometrySteps();
  }

  #underside(points: readonly Point[], colour: number, cell: StoneCellSpec, above: Point): void {
    this.poly(points, this.undersideColor ?? shaded(colour, undersideShade), cell, { inside: above, vary: roofVary });
  }
}

const shaded = (colour: number, brightness: number): number => hexColour(scaleColour(linearColour(colour), brightness));

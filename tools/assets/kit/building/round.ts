import type { Structure } from "./structure";
import { placed } from "../mesh";
import { type Point, unit } from "../vectors";

/** A ring of a round wall, which is built from ring to ring. */
export type Ring = readonly [radius: number, y: number];

interface RoundWall {
  rings: readonly Ring[];
  sides: number;
  /** Shade of each row of faces, counted from the ground up, or of all rows. */
  shade?: number | ((row: number) => number);
  /** How much lighter each side is, over its whole height: for staves. */
  tones?: readonly number[];
  /** Most by which the shade of a single face differs. */
  spread?: number;
  at?: Point;
  /** Whether light goes around the wall without edges, as on sheet metal, plaster and paint. */
  isSmooth?: boolean;
}

/** Flat faces around an axis, each with a shade of its own: walls, hoops, roofs. */
export function roundWall<Material extends string>(
  structure: Structure<Material>,
  material: Material,
  form: RoundWall,
): void {
  const { rings, sides, shade = 0.5, tones = [], spread = 0.05, at: [x, y, z] = [0, 0, 0], isSmooth = false } = form;
  const corner = (i: number, [radius, up]: Ring): Point => [
    x + Math.sin((i / sides) * 2 * Math.PI) * radius,
    y + up,
    z + Math.cos((i / sides) * 2 * Math.PI) * radius,
  ];
  for (let row = 1; row < rings.length; row++) {
    const [low, high] = [rings[row - 1], rings[row]];
    const light = typeof shade === "number" ? shade : shade(row - 1);
    for (let i = 0; i < sides; i++) {
      const corners = [
        corner(i, low),
        corner(i + 1, low),
        ...(high[0] > 0.002 ? [corner(i + 1, high)] : []),
        corner(i, high),
      ];
      const shown = low[0] > 0.002 ? corners : [corner(i, low), corner(i + 1, high), corner(i, high)];
      // Normals point outwards from the axis, and up or down as the wall leans.
      const normals = isSmooth
        ? shown.map(([cornerX, , cornerZ]) => outwards(cornerX - x, cornerZ - z, low, high))
        : undefined;
      structure.face(material, shown, light + (tones[i] ?? 0) + structure.chance.between(-spread, spread), normals);
    }
  }
}

function outwards(x: number, z: number, [lowRadius, lowY]: Ring, [highRadius, highY]: Ring): Point {
  const away = Math.hypot(x, z) || 1;
  const [out, up] = [highY - lowY, lowRadius - highRadius];
  return unit([(x / away) * out, up, (z / away) * out]);
}

/** Builds the flat end of a trunk or a wheel. It faces up if `y` is positive, otherwise down. */
export function disc<Material extends string>(
  structure: Structure<Material>,
  material: Material,
  radius: number,
  y: number,
  sides: number,
  shade: number,
): void {
  const outline = Array.from({ length: sides }, (_, i): Point => [
    Math.sin((i / sides) * 2 * Math.PI) * radius,
    y,
    Math.cos((i / sides) * 2 * Math.PI) * radius,
  ]);
  structure.face(material, y > 0 ? outline : outline.reverse(), shade);
}

/** A frame that looks outwards from a round wall: x to the right, y up, z out of the wall. */
export function onRound(turn: number, radius: number, y: number, lean = 0): ReturnType<typeof placed> {
  return placed({ at: [Math.sin(turn) * radius, y, Math.cos(turn) * radius], turned: [-lean, turn, 0] });
}

/**
 * A frame whose height runs along x, or towards −x if `side` is −1: in it, round walls are wheels, trunks, bales and
 * barrels on their side.
 */
export const lying = (at: Point, side = 1): ReturnType<typeof placed> =>
  placed({ at, turned: [0, 0, (-side * Math.PI) / 2] });

interface Masonry {
  /** A place on the wall: 0 to 1 around or along it, and its height. */
  at: (share: number, y: number) => Point;
  from: number;
  to: number;
  rows: number;
  blocks: number;
  shadeAt?: (y: number) => number;
  isClosed?: boolean;
}

/** Courses of stones that break joint, no two of one colour. */
export function masonry<Material extends string>(
  structure: Structure<Material>,
  material: Material,
  { at, from, to, rows, blocks, shadeAt = () => 0.5, isClosed = false }: Masonry,
): void {
  const { chance: draw } = structure;
  for (let row = 0; row < rows; row++) {
    const [low, high] = [from + ((to - from) * row) / rows, from + ((to - from) * (row + 1)) / rows];
    const shift = row % 2 ? 0.5 : 0;
    const inner = Array.from(
      { length: blocks - (isClosed ? 0 : 1) },
      (_, i) => (i + (isClosed ? shift : 0.75 + shift) + draw.between(-0.16, 0.16)) / blocks,
    );
    const edges = isClosed ? [...inner, inner[0] + 1] : [0, ...inner, 1];
    for (let i = 1; i < edges.length; i++) {
      structure.face(
        material,
        [at(edges[i - 1], low), at(edges[i], low), at(edges[i], high), at(edges[i - 1], high)],
        shadeAt((low + high) / 2) + draw.between(-0.13, 0.13),
      );
    }
  }
}

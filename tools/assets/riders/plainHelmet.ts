import { lerp, smoothStep } from "../../../src/core/easing";
import { addVertex, emptyMesh, type Mesh } from "../kit/mesh";
import { normalAt, type Shape, union } from "../kit/shapes";
import { cross, minus, plus, type Point, times, unit } from "../kit/vectors";
import { head, neck } from "./body/head";

const degree = Math.PI / 180;
const centre: Point = [0, 0.012, -0.008];

/**
 * A row of openings in the shell, in degrees: how far to the side, half its width, and where each opening ends at the
 * back and in front. Along the head, 0 is the crown, and the brow is ahead.
 */
interface Vent {
  aside: number;
  half: number;
  open: readonly (readonly [back: number, front: number])[];
}
const vents: readonly Vent[] = [
  {
    aside: 0,
    half: 3.6,
    open: [
      [-80, -14],
      [25, 66],
    ],
  },
  {
    aside: 14.5,
    half: 4.3,
    open: [
      [-90, -14],
      [4, 66],
    ],
  },
  {
    aside: 29,
    half: 4.1,
    open: [
      [-80, -14],
      [4, 56],
    ],
  },
  {
    aside: 43.5,
    half: 3.7,
    open: [
      [-60, -14],
      [4, 46],
    ],
  },
];
const depthM = 0.0105;
/**
 * Rows of vertices from the nape to the brow, in degrees. Each opening has one more close to its ends, which are round.
 */
const rows = [-106, -90, -80, -70, -60, -50, -36, -22, -14, 4, 12, 25, 38, 46, 56, 66, 80];
const roundDeg = 13;
const openingAt = ({ open }: Vent, along: number) => open.find(([back, front]) => along > back && along < front);

/** Share of its full width that a vent has at this place. */
function widthAt(vent: Vent, along: number): number {
  const opening = openingAt(vent, along);
  if (!opening) return 0.5;
  return Math.min(along - opening[0], opening[1] - along) < roundDeg ? 0.87 : 1;
}

/**
 * A column of vertices along the head: an edge (−1 or 1) or the floor (0) of a vent, or the shell beside them, without
 * `vent`.
 */
interface Column {
  aside: number;
  vent?: Vent;
  edge: number;
}
const isFloor = ({ vent, edge }: Column) => vent !== undefined && edge === 0;
const half: readonly Column[] = [
  ...vents
    .flatMap((vent): Column[] => [-1, 0, 1].map((edge) => ({ aside: vent.aside + edge * vent.half, vent, edge })))
    .filter(({ aside }) => aside > 0),
  ...[58, 73, 88].map((aside): Column => ({ aside, edge: 0 })),
];
const columns: readonly Column[] = [
  ...half.toReversed().map(({ aside, vent, edge }): Column => ({ aside: -aside, vent, edge: -edge })),
  { aside: 0, vent: vents[0], edge: 0 },
  ...half,
];

/**
 * Builds the shell strip by strip, and sinks its openings: cutting them out of a coarse mesh would crumple it. Returns
 * the lacquer, and what is dark below it.
 */
export function plainShell(outside: Shape): [lacquer: Mesh, dark: Mesh] {
  const [lacquer, dark] = [emptyMesh(), emptyMesh()];
  const place = (
    column: Column,
    along: number,
    sunkM = isFloor(column) && openingAt(column.vent!, along) ? depthM : 0,
  ): Point => {
    const { aside, vent, edge } = column;
    // Vents end narrow, and ribs draw together towards the back.
    const narrowed = vent ? aside - (1 - widthAt(vent, along)) * edge * vent.half : aside;
    const turn = narrowed * lerp(1, 0.74, smoothStep(-25, -95, along) * smoothStep(75, 50, Math.abs(aside))) * degree;
    const way: Point = [
      Math.sin(turn),
      Math.cos(turn) * Math.cos(along * degree),
      Math.cos(turn) * Math.sin(along * degree),
    ];
    let [near, far] = [0.05, 0.25];
    for (let i = 0; i < 20; i++) {
      const middle = (near + far) / 2;
      if (outside(...plus(centre, times(way, middle))) < 0) near = middle;
      else far = middle;
    }
    return plus(centre, times(way, near - sunkM));
  };
  const quad = (mesh: Mesh, corners: readonly Point[], shades: readonly number[], normals?: readonly Point[]) => {
    const first = mesh.shades.length;
    const flat = unit(cross(minus(corners[1], corners[0]), minus(corners[2], corners[0])));
    for (const [i, at] of corners.entries()) addVertex(mesh, at, normals?.[i] ?? flat, shades[i % shades.length]);
    mesh.indices.push(first, first + 1, first + 2, first, first + 2, first + 3);
  };
  /** Ribs are rounded where they end beside a vent. */
  const normal = ({ vent, edge }: Column, along: number, at: Point): Point => {
    const out = normalAt(outside, at, 0.004);
    return vent && openingAt(vent, along) ? unit(plus(out, [-0.45 * edge, 0, 0])) : out;
  };
  for (let row = 1; row < rows.length; row++) {
    const [back, front] = [rows[row - 1], rows[row]];
    const isSunken = (column: Column) =>
      isFloor(column) && (openingAt(column.vent!, back) || openingAt(column.vent!, front)) !== undefined;
    // Where a vent is closed, the shell runs across it.
    const strip = columns.filter((column) => !isFloor(column) || isSunken(column));
    for (let k = 1; k < strip.length; k++) {
      const [left, right] = [strip[k - 1], strip[k]];
      const ends = [
        [left, back],
        [left, front],
        [right, front],
        [right, back],
      ] as const;
      const corners = ends.map(([column, along]) => place(column, along));
      if (isSunken(left) || isSunken(right))
        quad(
          dark,
          corners,
          ends.map(([column]) => (isFloor(column) ? 0.05 : 0.9)),
        );
      else
        quad(
          lacquer,
          corners,
          [0.5],
          ends.map(([column, along], i) => normal(column, along, corners[i])),
        );
    }
  }
  // The foam's edge at nape and brow, from the shell down to the head.
  for (const [along, isFront, rimM] of [
    [rows[0], false, 0.032],
    [rows.at(-1)!, true, 0.016],
  ] as const) {
    const ends = columns.filter((column, k) => k % 4 === 0 || k === columns.length - 1);
    for (let k = 1; k < ends.length; k++) {
      const [a, b, c, d] = [
        place(ends[k - 1], along),
        place(ends[k], along),
        place(ends[k], along, rimM),
        place(ends[k - 1], along, rimM),
      ];
      quad(dark, isFront ? [a, d, c, b] : [a, b, c, d], [0.9]);
    }
  }
  return [lacquer, dark];
}

const face: Shape = (x, y, z) =>
  union(head({ isFemale: false, isRider: true }), neck({ isFemale: false, isRider: true }))(x, y + 1.705, z - 0.006);

/** Straps that lie on the cheeks and meet under the chin. */
export function plainStraps(): Mesh {
  const mesh = emptyMesh();
  for (const side of [1, -1]) {
    for (const line of [
      [
        [0.084, 0.02, 0.034],
        [0.082, -0.02, 0.026],
        [0.076, -0.058, 0.014],
        [0.068, -0.084, 0.01],
        [0.05, -0.108, 0.026],
        [0.026, -0.124, 0.042],
        [0, -0.13, 0.05],
      ],
      [
        [0.08, 0.008, -0.056],
        [0.083, -0.035, -0.034],
        [0.074, -0.068, -0.012],
        [0.068, -0.084, 0.01],
      ],
    ] as const) {
      const places = line.map(([x, y, z]) => onFace([side * x, y, z]));
      const first = mesh.shades.length;
      for (const [i, at] of places.entries()) {
        const out = normalAt(face, at, 0.006);
        const along = unit(minus(places[Math.min(i + 1, places.length - 1)], places[Math.max(i - 1, 0)]));
        const across = times(unit(cross(out, along)), 0.0048);
        addVertex(mesh, plus(at, across), out);
        addVertex(mesh, minus(at, across), out);
        if (i > 0) mesh.indices.push(...[0, 1, 2, 2, 1, 3].map((corner) => first + 2 * (i - 1) + corner));
      }
    }
  }
  return mesh;
}

/**
 * Moves a point to just above the skin, and a little higher below the chin, where skin moves when somebody looks up the
 * road.
 */
function onFace(at: Point): Point {
  const offM = lerp(0.0055, 0.011, smoothStep(-0.06, -0.1, at[1]));
  let place = at;
  for (let step = 0; step < 6; step++) place = minus(place, times(normalAt(face, place, 0.003), face(...place) - offM));
  return place;
}

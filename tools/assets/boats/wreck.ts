import { lerp } from "../../../src/core/easing";
import { Structure } from "../kit/building/structure";
import { pole } from "../kit/building/turned";
import { chance } from "../kit/chance";
import { placed } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Point } from "../kit/vectors";
import { Hull } from "./hull";

/**
 * Holes where the sea has broken in: place from stern to stem and from keel to rail, each 0 to 1, then size and side.
 */
const holes = [
  [0.3, 0.56, 0.34, 1],
  [0.72, 0.5, 0.2, 1],
  [0.55, 0.7, 0.26, -1],
  [0.18, 0.85, 0.2, -1],
  [0.88, 0.9, 0.16, 1],
] as const;

/** Number of rows of boards that close the stern. */
const sternRows = 9;

/** An old sailing ship on the beach: it lies on one side, its ribs show, and of three masts one still stands. */
export function wreck(name: string, isLow: boolean): Part[] {
  const structure = new Structure<"planken" | "rippen" | "mast" | "segel">(
    {
      planken: [0x3f3a34, 0x8d8475, 0xbab0a0],
      rippen: [0x3a342c, 0x766b5c, 0x9c907f],
      mast: [0x3a3128, 0x7b6d5b, 0xa89a85],
      segel: [0x5d574a, 0x9b9381, 0xc4bcaa],
    },
    chance(name),
  );
  const { chance: draw } = structure;
  const hull = new Hull({
    length: 19.4,
    beam: 6.85,
    sheer: [7.1, 5.1, 7.5],
    transom: 0.62,
    rake: 2.4,
    paintTo: 0,
    fullness: 2.3,
  });
  const [stations, rows] = isLow ? [9, 3] : [13, 8];
  const at = (along: number, up: number, side: number, inM = 0) =>
    hull.at(along, lerp(hull.keel(along), hull.edge(along), up), side, inM);
  structure.within(placed({ at: [0.35, -1.5, -1], turned: [-0.02, 0, 0.1] }), () => {
    for (const side of [1, -1]) {
      for (let i = 0; i < stations; i++) {
        const [from, to] = [i / stations, (i + 1) / stations];
        for (let row = isLow ? 0 : 1; row < rows; row++) {
          const [low, high] = [row / rows, (row + 1) / rows];
          const isTorn = holes.some(
            ([along, up, size, on]) =>
              on === side && Math.hypot((from + to) / 2 - along, ((low + high) / 2 - up) * 0.6) < size / 2,
          );
          if (isTorn || (!isLow && draw() < 0.05)) continue;
          const [sag, joint] = isLow ? [0, 0] : [draw.between(-0.04, 0.04), 0.015];
          const end = high - joint;
          const plank = (inM: number) => [
            at(to, low, side, inM),
            at(from, low, side, inM),
            at(from, end, side, inM),
            at(to, end + sag * (row === rows - 1 ? 1 : 0), side, inM),
          ];
          const [outer, inner] = [plank(0), plank(0.12)];
          structure.face(
            "planken",
            side > 0 ? outer : outer.reverse(),
            isLow ? draw.between(0.42, 0.54) : draw.between(0.34, 0.66),
          );
          structure.face("rippen", side > 0 ? inner.reverse() : inner, 0.45);
        }
        if (isLow) continue;
        const along = (i + 0.5) / stations;
        const heights = [0.1, 0.5, 1 + draw.between(-0.06, 0.03)];
        for (let part = 1; part < heights.length; part++) {
          pole(
            structure,
            "rippen",
            at(along, heights[part - 1], side, 0.2),
            at(along, heights[part], side, 0.16),
            0.13,
            0.1,
            3,
            0.4,
          );
        }
      }
    }
    // From afar, a few bare ribs in the largest holes are enough.
    for (const [along, side] of isLow
      ? [
          [0.25, 1],
          [0.37, 1],
          [0.5, -1],
          [0.61, -1],
        ]
      : []) {
      const rib = [
        at(along + 0.012, 0.05, side, 0.1),
        at(along - 0.012, 0.05, side, 0.1),
        at(along - 0.009, 0.97, side, 0.1),
        at(along + 0.009, 0.97, side, 0.1),
      ];
      structure.face("rippen", rib, 0.4);
      structure.face("rippen", rib.reverse(), 0.4);
    }
    const board = (low: number, high: number, left: number, right: number, shade: number) => {
      const [foot, head] = [at(0, low, 1), at(0, high, 1)];
      const across = ([x, y, z]: Point, share: number): Point => [share * x, y, z];
      const corners = [across(foot, right), across(foot, left), across(head, left), across(head, right)];
      structure.face("planken", corners, shade);
      structure.face("planken", corners.reverse(), 0.8 * shade);
    };
    if (isLow) board(0.15, 0.96, -1, 1, 0.48);
    for (let row = 0; !isLow && row < sternRows; row++) {
      const [low, high] = [lerp(0.15, 1, row / sternRows), lerp(0.15, 1, (row + 1) / sternRows) - 0.012];
      // Two windows of the captain's cabin, without their panes; above them the sea has taken boards away.
      const gaps =
        row === 5 || row === 6
          ? [
              [-0.62, -0.2],
              [0.2, 0.62],
            ]
          : row === sternRows - 1
            ? [[-0.35, 0.5]]
            : [];
      const ends = [-1, ...gaps.flat(), 1];
      for (let end = 0; end < ends.length; end += 2)
        board(low, high, ends[end], ends[end + 1], draw.between(0.34, 0.68));
    }
    const sides = isLow ? 3 : 6;
    pole(structure, "mast", [0, hull.edge(1) - 0.6, hull.z(0.95)], [0, hull.edge(1) + 1.3, 12.1], 0.2, 0.09, sides);
    const masts = [
      [0.2, 9.3],
      [0.5, 16.9],
      [0.76, 10.9],
    ] as const;
    for (const [along, top] of masts) {
      const [x, z] = [0, hull.z(along)];
      pole(structure, "mast", [x, 2.4, z], [x, top - 0.8, z - 0.2], 0.25, 0.16, sides);
      // The mast broke in a long splinter.
      pole(structure, "mast", [x, top - 0.8, z - 0.2], [x + 0.08, top, z - 0.28], 0.15, 0.01, 3);
    }
    const yard = (z: number, y: number, half: number, tilt: number) => {
      pole(structure, "mast", [-half, y - tilt, z + 0.3], [half, y + tilt, z + 0.3], 0.1, 0.08, sides);
    };
    yard(hull.z(0.5), 12.6, 2.3, 0.7);
    yard(hull.z(0.5), 9, 2.7, -0.35);
    if (!isLow) yard(hull.z(0.76), 8.8, 2.1, 0.9);
    const rag: Point[] = [
      [-2.1, 11.9, 0.34],
      [-1.4, 9.6, 0.5],
      [-0.7, 10.6, 0.44],
      [0.1, 9.3, 0.5],
      [0.5, 11.2, 0.4],
      [1, 12.8, 0.34],
    ];
    for (let i = 1; i < rag.length - 1; i++) {
      const piece = [rag[0], rag[i], rag[i + 1]].map(([x, y, z]): Point => [x, y, z]);
      structure.face("segel", piece, 0.5 + 0.06 * i);
      structure.face("segel", piece.map(([x, y, z]): Point => [x, y, z - 0.04]).reverse(), 0.4);
    }
    if (isLow) return;
    for (const [along, top] of masts)
      for (const side of [1, -1])
        pole(structure, "rippen", at(along - 0.06, 1, side), [0, top - 1.6, hull.z(along) - 0.2], 0.025, 0.025, 3, 0.2);
    // What is left of the deck.
    for (const [from, to, shade] of [
      [0.02, 0.1, 0.5],
      [0.1, 0.17, 0.42],
      [0.19, 0.27, 0.54],
      [0.82, 0.9, 0.5],
      [0.9, 0.97, 0.44],
    ]) {
      const boards = [at(from, 0.78, -1, 0.2), at(to, 0.78, -1, 0.2), at(to, 0.78, 1, 0.2), at(from, 0.78, 1, 0.2)];
      structure.face("planken", boards, shade);
      structure.face("rippen", boards.reverse(), 0.2);
    }
  });
  return structure.parts();
}

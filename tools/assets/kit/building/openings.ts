import type { Point } from "../vectors";
import type { Structure } from "./structure";
import type { Opening } from "./walls";

interface WindowForm<Material extends string> {
  wall: Material;
  frame: Material;
  glass: Material;
  /** Shutters beside the window, opened flat against the wall. Without `width`, each is half as wide as the window. */
  shutters?: { material: Material; width?: number };
  /** How far the window is set back in the wall. */
  depth?: number;
  /** Number of upright and of level bars across the window. */
  bars?: readonly [upright: number, level: number];
  /** Material of a frame around the hole, such as stone or paint. */
  surround?: Material;
}

/**
 * Builds a window in its hole, in the coordinate frame of its wall. From the road, glass is darker below and holds some
 * sky above. With a greater difference it would look like two panes of different glass.
 */
export function windowIn<Material extends string>(
  structure: Structure<Material>,
  opening: Opening,
  form: WindowForm<Material>,
): void {
  const { wall, frame, glass, shutters, depth = 0.13, bars = [1, 1], surround } = form;
  const { x, y, width, height } = opening;
  const [left, right, top] = [x - width / 2, x + width / 2, y + height];
  reveal(structure, opening, wall, depth);
  const split = y + height * structure.chance.between(0.4, 0.62);
  const light = structure.chance.between(-0.12, 0.12);
  const pane = (low: number, high: number, shade: number) =>
    structure.face(
      glass,
      [
        [left, low, -depth],
        [right, low, -depth],
        [right, high, -depth],
        [left, high, -depth],
      ],
      shade + light,
    );
  pane(y, split, 0.38);
  pane(split, top, 0.5);
  const out = 0.025 - depth;
  const bar = (fromX: number, fromY: number, toX: number, toY: number, shade = 0.6) =>
    structure.face(
      frame,
      [
        [fromX, fromY, out],
        [toX, fromY, out],
        [toX, toY, out],
        [fromX, toY, out],
      ],
      shade,
    );
  const wide = 0.075;
  bar(left, y, left + wide, top);
  bar(right - wide, y, right, top);
  bar(left, top - wide, right, top, 0.4);
  bar(left, y, right, y + wide);
  for (let i = 1; i <= bars[0]; i++)
    bar(left + (width * i) / (bars[0] + 1) - 0.03, y, left + (width * i) / (bars[0] + 1) + 0.03, top);
  for (let i = 1; i <= bars[1]; i++)
    bar(
      left,
      y + (height * (i + 0.35)) / (bars[1] + 1) - 0.02,
      right,
      y + (height * (i + 0.35)) / (bars[1] + 1) + 0.02,
    );
  if (surround) surroundOf(structure, opening, surround);
  structure.box(frame, [width + 0.1, 0.04, 0.07], [x, y - 0.04, 0.035], { shade: 0.4, without: "-z" });
  if (!shutters) return;
  for (const side of [-1, 1]) {
    const { material, width: leaf = width / 2 } = shutters;
    structure.box(material, [leaf, height + 0.06, 0.045], [x + side * (width / 2 + leaf / 2 + 0.03), y - 0.03, 0.03], {
      shade: structure.chance.between(0.4, 0.56),
      without: "-z-y",
    });
  }
}

/** Four flat stones, the lintel a little wider. */
function surroundOf<Material extends string>(
  structure: Structure<Material>,
  { x, y, width, height }: Opening,
  material: Material,
): void {
  const [wide, out] = [0.13, 0.022];
  const strip = (fromX: number, fromY: number, toX: number, toY: number, shade: number) =>
    structure.face(
      material,
      [
        [x + fromX, y + fromY, out],
        [x + toX, y + fromY, out],
        [x + toX, y + toY, out],
        [x + fromX, y + toY, out],
      ],
      shade,
    );
  const half = width / 2;
  strip(-half - wide, 0, -half, height, 0.74);
  strip(half, 0, half + wide, height, 0.74);
  strip(-half - wide - 0.05, height, half + wide + 0.05, height + wide + 0.04, 0.8);
  strip(-half - wide, -wide, half + wide, 0, 0.66);
}

/** The four sides of a hole: dark above, light on the sill. */
export function reveal<Material extends string>(
  structure: Structure<Material>,
  { x, y, width, height }: Opening,
  material: Material,
  depth: number,
): void {
  const [left, right, top] = [x - width / 2, x + width / 2, y + height];
  structure.face(
    material,
    [
      [left, y, 0],
      [left, y, -depth],
      [left, top, -depth],
      [left, top, 0],
    ],
    0.36,
  );
  structure.face(
    material,
    [
      [right, y, -depth],
      [right, y, 0],
      [right, top, 0],
      [right, top, -depth],
    ],
    0.36,
  );
  structure.face(
    material,
    [
      [left, top, -depth],
      [right, top, -depth],
      [right, top, 0],
      [left, top, 0],
    ],
    0.14,
  );
  structure.face(
    material,
    [
      [left, y, 0],
      [right, y, 0],
      [right, y, -depth],
      [left, y, -depth],
    ],
    0.6,
  );
}

interface DoorForm<Material extends string> {
  wall: Material;
  leaf: Material;
  frame: Material;
  /** Glass in the upper half of the leaf. */
  glass?: Material;
  /** Material and total height of the steps down to the ground. */
  steps?: { material: Material; height: number };
}

/** A door of boards, set back, with a frame and steps before it. */
export function doorIn<Material extends string>(
  structure: Structure<Material>,
  opening: Opening,
  { wall, leaf, frame, glass, steps }: DoorForm<Material>,
): void {
  const { x, y, width, height } = opening;
  const depth = 0.22;
  reveal(structure, opening, wall, depth);
  const boards = 4;
  for (let i = 0; i < boards; i++) {
    const [from, to] = [i, i + 1].map((board) => x - width / 2 + (width * board) / boards);
    structure.face(
      leaf,
      [
        [from, y, -depth],
        [to, y, -depth],
        [to, y + height, -depth],
        [from, y + height, -depth],
      ],
      structure.chance.between(0.34, 0.6),
    );
  }
  if (glass)
    structure.box(glass, [width * 0.5, height * 0.24, 0.02], [x, y + height * 0.62, -depth + 0.02], {
      shade: 0.3,
      without: "-z-x+x-y+y",
    });
  for (const side of [-1, 1])
    structure.box(frame, [0.11, height + 0.1, 0.08], [x + side * (width / 2 + 0.05), y, 0.02], {
      shade: 0.5,
      without: "-z-y",
    });
  structure.box(frame, [width + 0.36, 0.15, 0.12], [x, y + height, 0.03], { shade: 0.5, without: "-z" });
  if (!steps) return;
  const count = Math.max(1, Math.round(steps.height / 0.19));
  for (let i = 0; i < count; i++) {
    const size: Point = [width + 0.4 + 0.3 * i, steps.height / count, 0.28 * (i + 1)];
    structure.box(steps.material, size, [x, y - (steps.height * (i + 1)) / count, 0.14 * (i + 1)], {
      shade: 0.52 - 0.03 * i,
      without: "-z-y",
    });
  }
}

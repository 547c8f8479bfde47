import type { Point } from "../../mesh/polygons";
import { hash3 } from "../../space/random";
import { type Facets, type Frame, inFrame } from "./facets";
import { houseColours as colours } from "./houseColours";
import type { HouseParts } from "./houseParts";

/** How the windows of a house look. Single ones may differ, such as those that face away from the road. */
export interface WindowLook {
  surround: number;
  frame: number;
  shutter?: number;
  /** Whether there are small panes above the large ones. */
  hasTransom: boolean;
  curtain: number;
  /** Colour of the flowers before some of the windows. */
  flowers?: number;
  /** Whether it has no depth, where nobody comes near. */
  isFlat?: boolean;
  /** Whether a sky is painted on its panes, as they mirror none. */
  isPainted?: boolean;
  /** Whether only its frame is flat, for machines that can't draw much. */
  hasFlatFrame?: boolean;
}

const ringM = 0.12;
const proudM = 0.09;
const barM = 0.045;
/** Colours of panes, by what a window mirrors: sky, trees or the house across the street. */
const glasses = [colours.glass, 0x8fa0a4, 0x7c8b82, 0xa3adb4] as const;
/**
 * Brightness of a pane at a share of the window's height. It mirrors trees and houses below, and from there the sky,
 * which is palest far up.
 */
const mirrored = (share: number): number => 0.22 + 0.78 * share ** 1.4;
const sheet = (x0: number, y0: number, x1: number, y1: number, z: number): Point[] => [
  [x0, y0, z],
  [x1, y0, z],
  [x1, y1, z],
  [x0, y1, z],
];

/**
 * Adds a window to a wall. The frame's front looks away from the wall. `seed` makes its glass and curtains differ from
 * the next one's.
 */
export function addWindow(
  { trim, panes, litPanes }: HouseParts,
  at: Frame,
  width: number,
  height: number,
  look: WindowLook,
  isLit: boolean,
  seed: number,
): void {
  const [x, y] = [width / 2, height / 2];
  if (look.isFlat || look.hasFlatFrame)
    trim.add(at, sheet(-x - ringM, -y - ringM, x + ringM, y + ringM, 0), look.surround, 0.9);
  else addSurround(trim, at, x, y, look.surround);
  // Below the lintel it is darker.
  trim.add(at, sheet(-x, -y, x, y, 0.005), look.frame, [0.95, 0.95, 0.6, 0.6]);
  const columns = width < 0.75 ? 1 : width > 1.3 ? 3 : 2;
  const rows = look.hasTransom && height > 0.9 ? [-y, 0.3 * height, y] : [-y, y];
  const draw = (salt: number) => hash3(seed, salt, 405);
  const dress = isLit ? 1 : draw(1);
  const curtainM = dress < 0.35 ? (0.14 + 0.14 * draw(2)) * width : 0;
  const hasNet = dress > 0.35 && dress < 0.5;
  const blindM = dress > 0.5 && dress < 0.65 ? (0.25 + 0.45 * draw(2)) * height : 0;
  const glass = look.isPainted ? glasses[Math.floor(draw(3) * glasses.length)] : colours.room;
  // Where little is mirrored, one looks into a dark room.
  const clear = 0.5 + 0.55 * draw(4);
  const aslant = 0.5 * (draw(5) - 0.5);
  for (let column = 0; column < columns; column++) {
    const left = -x + (width / columns) * column + barM;
    const right = -x + (width / columns) * (column + 1) - barM;
    const [from, to] = [
      column === 0 ? left + curtainM : left,
      column === columns - 1 && columns > 1 ? right - curtainM : right,
    ];
    for (let row = 1; row < rows.length; row++) {
      const [low, high] = [rows[row - 1] + barM, rows[row] - barM];
      // No pane stands quite upright: each shows another piece of the sky.
      const tone = clear * (0.8 + 0.3 * hash3(seed, 3 * row + column, 406));
      const blindFrom = Math.max(low, Math.min(high, y - blindM));
      const isNet = hasNet && row === 1;
      const shine = (px: number, py: number) =>
        isNet
          ? 0.25 + (0.1 * (py - low)) / (high - low)
          : // Without a painted sky, one looks into the room: daylight falls on its floor, and its ceiling is dark.
            look.isPainted
            ? tone * mirrored((py + y) / height) * (1 + (aslant * px) / x)
            : tone * (1 - (0.6 * (py + y)) / height) * (1 + (aslant * px) / x);
      if (blindFrom > low) {
        const pane = sheet(from, low, to, blindFrom, 0.02);
        (isLit ? litPanes : panes).add(
          at,
          pane,
          isNet ? look.curtain : glass,
          pane.map(([px, py]) => shine(px, py)),
          { isMirror: true },
        );
      }
      if (blindFrom < high)
        panes.add(at, sheet(from, blindFrom, to, high, 0.02), look.curtain, [0.34, 0.34, 0.22, 0.22], {
          isMirror: true,
        });
      if (from > left)
        panes.add(at, sheet(left, low, from, high, 0.02), look.curtain, [0.42, 0.27, 0.26, 0.4], { isMirror: true });
      if (to < right)
        panes.add(at, sheet(to, low, right, high, 0.02), look.curtain, [0.27, 0.42, 0.4, 0.26], { isMirror: true });
    }
  }
  if (look.flowers !== undefined && !look.isFlat && draw(6) < 0.45)
    addFlowers(trim, inFrame(at, 0, -y, 0.2), width, look.flowers, draw);
  if (look.shutter === undefined || look.isFlat || width <= 0.8) return;
  // Some shutters are closed, against the heat or as somebody still sleeps.
  const closed = isLit ? 1 : draw(7);
  for (const side of [-1, 1]) {
    const isClosed = closed < 0.08 || (closed < 0.2 && side > 0);
    const leaf = isClosed ? inFrame(at, (side * x) / 2, 0, 0.08) : inFrame(at, side * (x + ringM + 0.22), 0, 0.05);
    trim.box(leaf, isClosed ? x - 0.01 : 0.42, height + 0.1, 0.07, look.shutter, ["-z", "-y"]);
    if (!look.hasFlatFrame)
      trim.add(leaf, sheet(-0.14, -y + 0.08, 0.14, y - 0.08, 0.045), look.shutter, [0.75, 0.75, 0.6, 0.6]);
  }
}

/** Adds flowers in a box on the sill: leaves that hang over it, and blossoms in clumps. */
export function addFlowers(
  trim: Facets,
  at: Frame,
  width: number,
  colour: number,
  draw: (salt: number) => number,
): void {
  trim.box(inFrame(at, 0, 0.07, 0), width, 0.15, 0.16, flowerBox, ["-z", "-y"]);
  const clumps = Math.round(width / 0.23);
  for (let k = 0; k < clumps; k++) {
    const [x, high, wide] = [width * ((k + 0.5) / clumps - 0.5), 0.2 + 0.13 * draw(20 + k), 0.14 + 0.05 * draw(30 + k)];
    trim.add(
      at,
      [
        [x - 0.5 * wide, 0.02, 0.12],
        [x + wide, 0.09, 0.1],
        [x + 0.4 * wide, high, 0],
        [x - wide, 0.8 * high, 0.02],
      ],
      leaves,
      [0.6, 0.8, 1.1, 1],
    );
    const [bloomX, bloomY] = [x + 0.08 * (draw(40 + k) - 0.5), 0.6 * high];
    trim.add(
      at,
      [
        [bloomX - 0.08, bloomY, 0.11],
        [bloomX, bloomY - 0.07, 0.13],
        [bloomX + 0.08, bloomY, 0.11],
        [bloomX, bloomY + 0.1, 0.07],
      ],
      colour,
    );
  }
}

const flowerBox = 0x7a5a40;
const leaves = 0x4f7a38;

/** Adds what stands out from the wall around a window, with the glass deep inside, and a sill below. */
function addSurround(trim: Facets, at: Frame, x: number, y: number, colour: number): void {
  const [wide, high] = [x + ringM, y + ringM];
  const inner = [
    [x, -y],
    [x, y],
    [-x, y],
    [-x, -y],
  ] as const;
  const outer = [
    [wide, -y],
    [wide, high],
    [-wide, high],
    [-wide, -y],
  ] as const;
  for (let i = 0; i < 3; i++) {
    const [[ax, ay], [bx, by], [cx, cy], [dx, dy]] = [inner[i], inner[i + 1], outer[i + 1], outer[i]];
    trim.add(
      at,
      [
        [dx, dy, proudM],
        [cx, cy, proudM],
        [bx, by, proudM],
        [ax, ay, proudM],
      ],
      colour,
    );
    trim.add(
      at,
      [
        [ax, ay, proudM],
        [bx, by, proudM],
        [bx, by, 0],
        [ax, ay, 0],
      ],
      colour,
      i === 1 ? 0.5 : 0.75,
    );
    // The upper edge has no top side: nobody looks down on it.
    if (i !== 1)
      trim.add(
        at,
        [
          [dx, dy, 0],
          [cx, cy, 0],
          [cx, cy, proudM],
          [dx, dy, proudM],
        ],
        colour,
      );
  }
  trim.box(inFrame(at, 0, -y - 0.05, 0.08), 2 * wide + 0.1, 0.1, 0.18, colour, ["-z", "-y"]);
}

import type { Point } from "../../mesh/polygons";
import { hash3 } from "../../space/random";
import { type Facets, type Frame, inFrame } from "./facets";
import { houseColours as colours } from "./houseColours";

/** What all windows of a house have in common. */
export interface WindowLook {
  surround: number;
  frame: number;
  shutter?: number;
  /** Small panes above the large ones. */
  hasTransom: boolean;
  /** Where nobody comes near: without depth. */
  isFlat?: boolean;
}

interface Sheets { trim: Facets; panes: Facets; litPanes: Facets }

const ringM = 0.12;
const proudM = 0.09;
const barM = 0.045;
/** What a pane mirrors: trees and houses below, and from there the sky, which is palest far up. */
const mirrored = (share: number): number => 0.22 + 0.78 * share ** 1.4;
const sheet = (x0: number, y0: number, x1: number, y1: number, z: number): Point[] => [[x0, y0, z], [x1, y0, z], [x1, y1, z], [x0, y1, z]];

/** On a wall that its frame's front looks away from. `seed` tells its glass and curtains from the next one's. */
export function addWindow({ trim, panes, litPanes }: Sheets, at: Frame, width: number, height: number, look: WindowLook, isLit: boolean, seed: number): void {
  const [x, y] = [width / 2, height / 2];
  if (look.isFlat) trim.add(at, sheet(-x - ringM, -y - ringM, x + ringM, y + ringM, 0), look.surround, 0.9);
  else addSurround(trim, at, x, y, look.surround);
  // Below the lintel it is darker.
  trim.add(at, sheet(-x, -y, x, y, 0.005), look.frame, [0.95, 0.95, 0.6, 0.6]);
  const columns = width < 0.75 ? 1 : width > 1.3 ? 3 : 2;
  const rows = look.hasTransom && height > 0.9 ? [-y, 0.3 * height, y] : [-y, y];
  const dress = isLit ? 1 : hash3(seed, 1, 405);
  const curtainM = dress < 0.4 ? 0.2 * width : 0;
  const hasNet = dress > 0.4 && dress < 0.6;
  for (let column = 0; column < columns; column++) {
    const left = -x + width / columns * column + barM;
    const right = -x + width / columns * (column + 1) - barM;
    const [from, to] = [column === 0 ? left + curtainM : left, column === columns - 1 && columns > 1 ? right - curtainM : right];
    for (let row = 1; row < rows.length; row++) {
      const [low, high] = [rows[row - 1] + barM, rows[row] - barM];
      // No pane stands quite upright: each shows another piece of the sky.
      const tone = 0.75 + 0.4 * hash3(seed, 3 * row + column, 406);
      const [dim, pale] = [tone * mirrored((low + y) / height), tone * mirrored((high + y) / height)];
      const isNet = hasNet && row === 1;
      (isLit ? litPanes : panes).add(at, sheet(from, low, to, high, 0.02), isNet ? colours.curtain : colours.glass, isNet ? [0.3, 0.3, 0.42, 0.42] : [dim, dim, pale, pale], { isMirror: true });
      if (from > left) panes.add(at, sheet(left, low, from, high, 0.02), colours.curtain, [0.4, 0.3, 0.35, 0.45], { isMirror: true });
      if (to < right) panes.add(at, sheet(to, low, right, high, 0.02), colours.curtain, [0.3, 0.4, 0.45, 0.35], { isMirror: true });
    }
  }
  if (look.shutter === undefined) return;
  for (const side of [-1, 1]) {
    const leaf = inFrame(at, side * (x + ringM + 0.22), 0, 0.05);
    trim.box(leaf, 0.42, height + 0.1, 0.07, look.shutter, ["-z", "-y"]);
    trim.add(leaf, sheet(-0.14, -y + 0.08, 0.14, y - 0.08, 0.045), look.shutter, [0.75, 0.75, 0.6, 0.6]);
  }
}

/** Stands out from the wall, with the glass deep inside and a sill below. */
function addSurround(trim: Facets, at: Frame, x: number, y: number, colour: number): void {
  const [wide, high] = [x + ringM, y + ringM];
  const inner = [[x, -y], [x, y], [-x, y], [-x, -y]] as const;
  const outer = [[wide, -y], [wide, high], [-wide, high], [-wide, -y]] as const;
  for (let i = 0; i < 3; i++) {
    const [[ax, ay], [bx, by], [cx, cy], [dx, dy]] = [inner[i], inner[i + 1], outer[i + 1], outer[i]];
    trim.add(at, [[dx, dy, proudM], [cx, cy, proudM], [bx, by, proudM], [ax, ay, proudM]], colour);
    trim.add(at, [[ax, ay, proudM], [bx, by, proudM], [bx, by, 0], [ax, ay, 0]], colour, i === 1 ? 0.5 : 0.75);
    trim.add(at, [[dx, dy, 0], [cx, cy, 0], [cx, cy, proudM], [dx, dy, proudM]], colour);
  }
  trim.box(inFrame(at, 0, -y - 0.05, 0.08), 2 * wide + 0.1, 0.1, 0.18, colour, ["-z"]);
}

import type { LandmarkBuilderSet } from "./assembleLandmark";
import { landmarkPalette, landmarkTiles } from "./landmarkPalette";

export interface WindowLook {
  frame: number;
  /** Colour of the light behind the window, which is dark without one. */
  light?: number;
  /** Draws the panes alone, for windows that are seen from afar. */
  isFlat?: boolean;
}

const frameM = 0.13;
const standsOutM = 0.12;

/** A window on a wall that looks along z, set back behind its frame. `y` is its sill, `z` the wall's face. */
export function framedWindow(
  { stone, glow }: LandmarkBuilderSet,
  x: number,
  y: number,
  z: number,
  width: number,
  height: number,
  { frame, light, isFlat = false }: WindowLook,
): void {
  const { plain } = landmarkTiles;
  const [left, right, top, out] = [x - width / 2, x + width / 2, y + height, z + standsOutM];
  const pane = light === undefined ? stone : glow;
  const paneZ = isFlat ? out : z + 0.02;
  pane.poly(
    [
      [left, y, paneZ],
      [right, y, paneZ],
      [right, top, paneZ],
      [left, top, paneZ],
    ],
    light ?? landmarkPalette.dark,
    plain,
    { inside: [x, y, z - 1], vary: 0.05 },
  );
  if (isFlat) return;
  const bar = (x0: number, y0: number, x1: number, y1: number, front = out) =>
    stone.box(x0, y0, z - 0.2, x1, y1, front, frame, plain, { vary: 0.02, skip: ["-z"] });
  bar(left - frameM, y, left, top);
  bar(right, y, right + frameM, top);
  bar(left - frameM, top, right + frameM, top + frameM);
  bar(left - 1.6 * frameM, y - frameM, right + 1.6 * frameM, y, out + 0.08);
  bar(x - 0.025, y, x + 0.025, top, z + 0.06);
  bar(left, y + 0.6 * height - 0.025, right, y + 0.6 * height + 0.025, z + 0.06);
}

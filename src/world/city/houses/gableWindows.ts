import type { ColorMeshBuilder, WallTiles } from "../mesh/colorMeshBuilder";

/** What a painted window covers of its tile, with frame, shutters and keystone. */
const [left, right, top] = [0.14, 0.86, 0.93];
const foot = 0.13;
/**
 * Size of the windows in each row from below, as a share of the usual one: storeys under a roof get lower towards its
 * top.
 */
const rowScales = [0.85, 0.7, 0.55];
/** Least distance between a window and the gable's edge, in metres. */
const edgeM = 0.2;

/**
 * Rows of whole windows before a gable whose wall is bare: as many as there is room for. `halfAt` returns half of the
 * gable's width at a height above its foot, which lies at `y`.
 */
export function addGableWindows(
  to: ColorMeshBuilder,
  y: number,
  front: number,
  halfAt: (upM: number) => number,
  wall: number,
  { cell, su, sv, seed = 0 }: WallTiles,
): void {
  const z = front - 0.03;
  let up = 0;
  for (const scale of rowScales) {
    const [wide, high] = [scale * su, scale * sv];
    const count = Math.floor((2 * (halfAt(up + top * high) - edgeM)) / wide + 1 - (right - left));
    // No room for a window at this height. A width of NaN counts as none, too.
    if (!(count >= 1)) continue;
    const half = wide * (count / 2 - left);
    const [low, upper] = [y + up + foot * high, y + up + top * high];
    to.panel(
      [
        [-half, low, z],
        [half, low, z],
        [half, upper, z],
        [-half, upper, z],
      ],
      wall,
      [0, 0, -1],
      { uv: { cell, su: wide, sv: high, y0: y + up, seed: seed + left, fit: false } },
    );
    up += high;
  }
}

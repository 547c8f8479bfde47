import type { Triple } from "./polygons";

/**
 * Texture coordinates for the points of a plane face, in tiles from the anchor. On a wall they run up, and to the right
 * of who looks at it; on level ground they run along x and against z.
 */
export function planarTiles(
  out: number[],
  places: readonly number[],
  [nx, ny, nz]: Readonly<Triple>,
  anchor: Readonly<Triple>,
  widthM: number,
  heightM: number,
): void {
  const level = Math.hypot(nx, nz);
  const [tx, tz] = level < 1e-4 ? [1, 0] : [nz / level, -nx / level];
  const [bx, by, bz] = [ny * tz, nz * tx - nx * tz, -ny * tx];
  out.length = 0;
  for (let i = 0; i < places.length; i += 3) {
    const [x, y, z] = [places[i] - anchor[0], places[i + 1] - anchor[1], places[i + 2] - anchor[2]];
    out.push((x * tx + z * tz) / widthM, (x * bx + y * by + z * bz) / heightM);
  }
}

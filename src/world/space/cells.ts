import type { Box } from "../records";

/** Side of the squares in which a world gets its ground and what grows on it. */
export const tileM = 128;

export function tileBox(ix: number, iz: number): Box {
  return { minX: ix * tileM, maxX: (ix + 1) * tileM, minZ: iz * tileM, maxZ: (iz + 1) * tileM };
}

/** One whole number for each cell of a grid, up to 32,768 cells from the origin. */
export function cellKey(ix: number, iz: number): number {
  return (ix + 32768) * 65536 + (iz + 32768);
}

/** Distance to the nearest edge; 0 inside. */
export function boxDistance(box: Box, x: number, z: number): number {
  return Math.hypot(Math.max(box.minX - x, 0, x - box.maxX), Math.max(box.minZ - z, 0, z - box.maxZ));
}

/** Distance from a point to a square; 0 inside. */
export function toSquare(x0: number, z0: number, sizeM: number, x: number, z: number): number {
  const dx = Math.max(x0 - x, 0, x - x0 - sizeM);
  const dz = Math.max(z0 - z, 0, z - z0 - sizeM);
  return Math.sqrt(dx * dx + dz * dz);
}

/** The box with `marginM` more on every side. */
export function expandBox(box: Box, marginM: number): Box {
  return { minX: box.minX - marginM, maxX: box.maxX + marginM, minZ: box.minZ - marginM, maxZ: box.maxZ + marginM };
}

export function boxAround(x: number, z: number, halfM: number): Box {
  return { minX: x - halfM, maxX: x + halfM, minZ: z - halfM, maxZ: z + halfM };
}

/** The smallest box that holds both. */
export function boxUnion(a: Box, b: Box): Box {
  return {
    minX: Math.min(a.minX, b.minX),
    maxX: Math.max(a.maxX, b.maxX),
    minZ: Math.min(a.minZ, b.minZ),
    maxZ: Math.max(a.maxZ, b.maxZ),
  };
}

/** Whether a point lies within a polygon, whose last corner joins its first. */
export function pointInPolygon(x: number, z: number, xs: ArrayLike<number>, zs: ArrayLike<number>): boolean {
  let inside = false;
  for (let k = 0, j = xs.length - 1; k < xs.length; j = k++) {
    if (zs[k] > z !== zs[j] > z && x < xs[k] + ((z - zs[k]) / (zs[j] - zs[k])) * (xs[j] - xs[k])) inside = !inside;
  }
  return inside;
}

/** Returns a random number for a cell, from 0 to less than 1, with a formula that shaders can repeat exactly. */
export function plotHash(i: number, j: number): number {
  return scramble(scramble(within289(i)) + within289(j)) / 289;
}

function within289(value: number): number {
  return value - Math.floor(value / 289) * 289;
}

function scramble(value: number): number {
  return within289(within289(34 * value + 1) * value);
}

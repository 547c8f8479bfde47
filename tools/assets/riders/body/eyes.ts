import type { Mesh } from "../../kit/mesh";
import type { Shape } from "../../kit/shapes";
import type { Point } from "../../kit/vectors";
import { onFace } from "./faceSheet";

const [middleX, middleY] = [0.0318, 1.6965];
const halfWidth = 0.0142;

/** What shows between the lids, as a thin sheet on the eyeballs of `face`. */
export function openEyes(face: Shape, grid: readonly [columns: number, rows: number], raisedM = 0.0005): Mesh {
  return onFace(face, { x: middleX, y: middleY, halfWidth, edges: lids, raisedM }, grid);
}

/**
 * Heights of the lower and the upper lid; `across` is −1 at the nose and 1 at the outer corner, which lies a little
 * higher.
 */
function lids(across: number): [number, number] {
  const open = Math.max(0, 1 - across * across);
  return [-0.004 * open ** 0.75 + 0.0006 * across, 0.0054 * open ** 0.62 + 0.0006 * across];
}

// Middle of the eye in the skin's texture, and its scale there: texture widths per metre.
const [fieldU, fieldV, zoom] = [0.92, 0.079, 4.6];
export const eyeCoordinates = ([x, y]: Point): [number, number] => [
  fieldU + (Math.abs(x) - middleX) * zoom,
  fieldV - (y - middleY) * zoom,
];

/** Converts texture coordinates to metres from the middle of the eye, and from the upper lid. */
export function eyeSpotAt(u: number, v: number): { x: number; y: number; toLid: number } {
  const [x, y] = [(u - fieldU) / zoom, (fieldV - v) / zoom];
  return { x, y, toLid: lids(Math.min(1, Math.max(-1, x / halfWidth)))[1] - y };
}

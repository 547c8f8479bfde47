import type { Matrix4 } from "three";

export type Point = readonly [x: number, y: number, z: number];
export type Triple = [x: number, y: number, z: number];

/**
 * A polygon on its way into a geometry: the numbers of its points in order, and its normal. One record is filled again
 * for each polygon.
 */
export interface Face {
  order: number[];
  normal: Triple;
}

export const emptyFace = (): Face => ({ order: [], normal: [0, 0, 0] });

/** Writes where points lie once a frame has moved them, three numbers for each. */
export function placePoints(out: number[], points: readonly Point[], { elements: e }: Matrix4): void {
  // Emptied first, a list would have to grow again for each face.
  let at = 0;
  for (const point of points) {
    const x = point[0];
    const y = point[1];
    const z = point[2];
    out[at++] = e[0] * x + e[4] * y + e[8] * z + e[12];
    out[at++] = e[1] * x + e[5] * y + e[9] * z + e[13];
    out[at++] = e[2] * x + e[6] * y + e[10] * z + e[14];
  }
  if (out.length > at) out.length = at;
}

/**
 * Fills a face and finds its normal by Newell's method, which also holds for faces that are a little bent. The normal
 * points to the side from which the face runs counter-clockwise. Returns false for a face without area.
 */
export function takeFace(face: Face, places: readonly number[], order: readonly number[]): boolean {
  let x = 0;
  let y = 0;
  let z = 0;
  if (face.order.length > order.length) face.order.length = order.length;
  for (let i = 0; i < order.length; i++) {
    face.order[i] = order[i];
    const p = 3 * order[i];
    const q = 3 * order[(i + 1) % order.length];
    x += (places[p + 1] - places[q + 1]) * (places[p + 2] + places[q + 2]);
    y += (places[p + 2] - places[q + 2]) * (places[p] + places[q]);
    z += (places[p] - places[q]) * (places[p + 1] + places[q + 1]);
  }
  return setUnit(face.normal, x, y, z) >= 1e-9;
}

/** Turns a face to look to its other side. Values by point, such as tiles, stay with their points. */
export function turnRound({ order, normal }: Face): void {
  order.reverse();
  for (let axis = 0; axis < 3; axis++) normal[axis] = -normal[axis];
}

/** Turns a face so that it looks away from a point inside of the solid. */
export function turnOutward(face: Face, places: readonly number[], inside: Readonly<Triple>): void {
  const { order, normal } = face;
  let away = 0;
  for (const point of order) {
    const at = 3 * point;
    away +=
      normal[0] * (places[at] - inside[0]) +
      normal[1] * (places[at + 1] - inside[1]) +
      normal[2] * (places[at + 2] - inside[2]);
  }
  if (away < 0) turnRound(face);
}

/** Normal of a face's first three points alone. Zero when they lie on a line. */
export function cornerNormal(out: Triple, places: readonly number[], corners: readonly number[]): void {
  const first = 3 * corners[0];
  const second = 3 * corners[1];
  const third = 3 * corners[2];
  const px = places[second] - places[first];
  const py = places[second + 1] - places[first + 1];
  const pz = places[second + 2] - places[first + 2];
  const qx = places[third] - places[first];
  const qy = places[third + 1] - places[first + 1];
  const qz = places[third + 2] - places[first + 2];
  setUnit(out, py * qz - pz * qy, pz * qx - px * qz, px * qy - py * qx);
}

/** The middle of all places. */
export function middleOf(out: Triple, places: readonly number[]): void {
  let x = 0;
  let y = 0;
  let z = 0;
  for (let i = 0; i < places.length; i += 3) {
    x += places[i];
    y += places[i + 1];
    z += places[i + 2];
  }
  const share = 3 / places.length;
  out[0] = x * share;
  out[1] = y * share;
  out[2] = z * share;
}

/** Writes a vector with its length made 1. Returns the length that it had. */
function setUnit(out: Triple, x: number, y: number, z: number): number {
  const length = Math.sqrt(x * x + y * y + z * z);
  const share = 1 / (length || 1);
  out[0] = x * share;
  out[1] = y * share;
  out[2] = z * share;
  return length;
}

import { BufferAttribute, InterleavedBuffer, InterleavedBufferAttribute } from "three";

/** Numbers of a geometry to come: the first `n` of `a`. */
export interface FloatList { a: Float32Array; n: number }

export const emptyList = (): FloatList => ({ a: new Float32Array(1024), n: 0 });

/** What each polygon appends is reserved once, in a room that doubles. */
function makeRoom(list: FloatList, more: number): void {
  let room = list.a.length;
  if (list.n + more <= room) return;
  while (room < list.n + more) room *= 2;
  const { a, n } = list;
  list.a = new Float32Array(room);
  list.a.set(a.subarray(0, n));
}

/** Each point of a convex polygon once. `fanIndex` makes triangles of them. */
export function pushPoints(list: FloatList, size: 2 | 3, values: ArrayLike<number>, face: readonly number[]): void {
  makeRoom(list, size * face.length);
  const { a } = list;
  let at = list.n;
  for (let k = 0; k < face.length; k++) {
    const from = size * face[k];
    a[at++] = values[from];
    a[at++] = values[from + 1];
    if (size === 3) a[at++] = values[from + 2];
  }
  list.n = at;
}

/** The first `count` numbers as they come. */
export function append(list: FloatList, values: ArrayLike<number>, count: number): void {
  makeRoom(list, count);
  const { a, n } = list;
  for (let i = 0; i < count; i++) a[n + i] = values[i];
  list.n = n + count;
}

/** The same for each point: its normal, its colour, its tile. */
export function repeat(list: FloatList, size: 2 | 3, value: ArrayLike<number>, times: number): void {
  const end = list.n + size * times;
  makeRoom(list, size * times);
  const { a } = list;
  for (let at = list.n; at < end; at += size) {
    a[at] = value[0];
    a[at + 1] = value[1];
    if (size === 3) a[at + 2] = value[2];
  }
  list.n = end;
}

/** Joins polygons of so many points each, one after the other, to triangles (first, k, k + 1). */
export function fanIndex(polygons: readonly number[], points: number, triangles: number): BufferAttribute {
  const index = points > 0xFFFF ? new Uint32Array(3 * triangles) : new Uint16Array(3 * triangles);
  let at = 0;
  let first = 0;
  for (const corners of polygons) {
    for (let k = 1; k < corners - 1; k++) {
      index[at++] = first;
      index[at++] = first + k;
      index[at++] = first + k + 1;
    }
    first += corners;
  }
  return new BufferAttribute(index, 1);
}

/** A copy, so that the list may go on growing. */
export function attributeOf({ a, n }: FloatList, size: 2 | 3): BufferAttribute {
  return new BufferAttribute(a.slice(0, n), size);
}

/** Four bytes of each polygon, once for each of its corners. */
function ofCorners({ buffer }: { buffer: ArrayBuffer }, polygons: readonly number[]): ArrayBuffer {
  const faces = new Uint32Array(buffer);
  const corners = new Uint32Array(polygons.reduce((sum, count) => sum + count, 0));
  let at = 0;
  for (let k = 0; k < polygons.length; k++) for (const end = at + polygons[k]; at < end; at++) corners[at] = faces[k];
  return corners.buffer;
}

/** A third of the memory, and half a degree off at most. Graphics cards read four bytes at a time, so the last one stays empty. With `polygons`, the list has one normal for each of them. */
export function normalBytes({ a, n }: FloatList, polygons?: readonly number[]): BufferAttribute {
  const bytes = new Int8Array(4 * n / 3);
  for (let from = 0, to = 0; from < n; from += 3, to += 4) {
    for (let i = 0; i < 3; i++) bytes[to + i] = Math.round(127 * a[from + i]);
  }
  return new BufferAttribute(polygons ? new Int8Array(ofCorners(bytes, polygons)) : bytes, 4, true);
}

/** Places on a sheet of surfaces, from 0 to 1, in half the memory: finer than any screen shows. The list has one place for each polygon. */
export function cellShorts({ a, n }: FloatList, polygons: readonly number[]): BufferAttribute {
  const shorts = new Uint16Array(n);
  for (let i = 0; i < n; i++) shorts[i] = Math.round(65_535 * Math.min(1, a[i]));
  return new BufferAttribute(new Uint16Array(ofCorners(shorts, polygons)), 2, true);
}

/** Colours of flat faces: with no gradient between them, a 255th is finer than any eye sees. A fourth place stays empty, outside the attribute: it would be read as their opacity. The list has one colour for each polygon. */
export function colourBytes({ a, n }: FloatList, polygons: readonly number[]): InterleavedBufferAttribute {
  const bytes = new Uint8Array(4 * n / 3);
  for (let from = 0, to = 0; from < n; from += 3, to += 4) {
    for (let i = 0; i < 3; i++) bytes[to + i] = Math.round(255 * Math.min(1, a[from + i]));
  }
  return new InterleavedBufferAttribute(new InterleavedBuffer(new Uint8Array(ofCorners(bytes, polygons)), 4), 3, 0, true);
}

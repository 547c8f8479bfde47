import { BufferAttribute, InterleavedBuffer, InterleavedBufferAttribute } from "three";
import type { Steps } from "../../core/steps";

/**
 * A growing list of numbers for a geometry. They lie in blocks: one long array would have to move whenever it grows,
 * and no frame has time to move a cathedral.
 */
export interface FloatList {
  /** Count of all numbers. */
  n: number;
  readonly full: Float32Array[];
  /** The block that is being filled, and how many numbers it has. */
  a: Float32Array;
  used: number;
}

const largestBlock = 1 << 15;

export const emptyList = (room = 1024): FloatList => ({ n: 0, full: [], a: new Float32Array(room), used: 0 });

/** Makes room in one block for all that a polygon appends. Returns where it begins. */
function makeRoom(list: FloatList, more: number): number {
  if (list.used + more > list.a.length) {
    list.full.push(list.a.subarray(0, list.used));
    list.a = new Float32Array(Math.max(more, Math.min(largestBlock, 2 * list.a.length)));
    list.used = 0;
  }
  const from = list.used;
  list.used += more;
  list.n += more;
  return from;
}

const blocksOf = ({ full, a, used }: FloatList) => [...full, a.subarray(0, used)];

/** Appends each point of a convex polygon once. `fanIndex` makes triangles of them. */
export function pushPoints(list: FloatList, size: 2 | 3, values: ArrayLike<number>, face: readonly number[]): void {
  let at = makeRoom(list, size * face.length);
  const { a } = list;
  for (let k = 0; k < face.length; k++) {
    const from = size * face[k];
    a[at++] = values[from];
    a[at++] = values[from + 1];
    if (size === 3) a[at++] = values[from + 2];
  }
}

/** Appends the first `count` numbers of `values`. */
export function append(list: FloatList, values: ArrayLike<number>, count: number): void {
  const from = makeRoom(list, count);
  const { a } = list;
  for (let i = 0; i < count; i++) a[from + i] = values[i];
}

/** Appends the same value for each point of a face, such as its normal or colour. */
export function repeat(list: FloatList, size: 2 | 3, value: ArrayLike<number>, times: number): void {
  const from = makeRoom(list, size * times);
  const { a, used } = list;
  for (let at = from; at < used; at += size) {
    a[at] = value[0];
    a[at + 1] = value[1];
    if (size === 3) a[at + 2] = value[2];
  }
}

/** Number of polygons that are joined without a pause. */
const polygonsAtOnce = 8192;

/** Makes the index that splits polygons into triangles (first, k, k + 1). `polygons` holds how many points each has. */
export function* fanIndex(polygons: readonly number[], points: number, triangles: number): Steps<BufferAttribute> {
  const index = points > 0xffff ? new Uint32Array(3 * triangles) : new Uint16Array(3 * triangles);
  let at = 0;
  let first = 0;
  for (let i = 0; i < polygons.length; i++) {
    if (i % polygonsAtOnce === polygonsAtOnce - 1) yield;
    const corners = polygons[i];
    for (let k = 1; k < corners - 1; k++) {
      index[at++] = first;
      index[at++] = first + k;
      index[at++] = first + k + 1;
    }
    first += corners;
  }
  return new BufferAttribute(index, 1);
}

/** Copies a list into an attribute, so that the list may go on growing. */
export function* attributeOf(list: FloatList, size: 2 | 3): Steps<BufferAttribute> {
  const all = new Float32Array(list.n);
  let at = 0;
  for (const block of blocksOf(list)) {
    all.set(block, at);
    at += block.length;
    yield;
  }
  return new BufferAttribute(all, size);
}

/**
 * Packs a list into four bytes for each corner. With `polygons`, the list has one entry for each polygon, which all of
 * its corners get.
 */
function* packed(
  list: FloatList,
  size: 2 | 3,
  polygons: readonly number[] | undefined,
  pack: (block: Float32Array) => ArrayBuffer,
): Steps<ArrayBuffer> {
  const corners = new Uint32Array(polygons ? polygons.reduce((sum, count) => sum + count, 0) : list.n / size);
  let at = 0;
  let polygon = 0;
  for (const block of blocksOf(list)) {
    const entries = new Uint32Array(pack(block));
    if (polygons) {
      at = spread(entries, corners, at, polygons, polygon);
      polygon += entries.length;
    } else {
      corners.set(entries, at);
      at += entries.length;
    }
    yield;
  }
  return corners.buffer;
}

/** Copies each polygon's entry to all of its corners. Returns where the next ones begin. */
function spread(
  entries: Uint32Array,
  corners: Uint32Array,
  from: number,
  polygons: readonly number[],
  first: number,
): number {
  let at = from;
  for (let k = 0; k < entries.length; k++)
    for (const end = at + polygons[first + k]; at < end; at++) corners[at] = entries[k];
  return at;
}

/**
 * Normals as bytes: a third of the memory, and half a degree off at most. Graphics cards read four bytes at a time, so
 * the last one stays empty. With `polygons`, the list has one normal for each of them.
 */
export function* normalBytes(list: FloatList, polygons?: readonly number[]): Steps<BufferAttribute> {
  return new BufferAttribute(
    new Int8Array(
      yield* packed(list, 3, polygons, (block) => {
        const bytes = new Int8Array((4 * block.length) / 3);
        for (let from = 0, to = 0; from < block.length; from += 3, to += 4) {
          for (let i = 0; i < 3; i++) bytes[to + i] = Math.round(127 * block[from + i]);
        }
        return bytes.buffer;
      }),
    ),
    4,
    true,
  );
}

/**
 * Places on a sheet of surfaces, from 0 to 1, in half the memory: finer than any screen shows. The list has one place
 * for each polygon.
 */
export function* cellShorts(list: FloatList, polygons: readonly number[]): Steps<BufferAttribute> {
  return new BufferAttribute(
    new Uint16Array(
      yield* packed(list, 2, polygons, (block) => {
        const shorts = new Uint16Array(block.length);
        for (let i = 0; i < block.length; i++) shorts[i] = Math.round(65_535 * Math.min(1, block[i]));
        return shorts.buffer;
      }),
    ),
    2,
    true,
  );
}

/**
 * Colours of flat faces: with no gradient between them, a 255th is finer than any eye sees. The fourth byte stays empty
 * and outside of the attribute, or it would be read as opacity. The list has one colour for each polygon.
 */
export function* colourBytes(list: FloatList, polygons: readonly number[]): Steps<InterleavedBufferAttribute> {
  const bytes = new Uint8Array(
    yield* packed(list, 3, polygons, (block) => {
      const made = new Uint8Array((4 * block.length) / 3);
      for (let from = 0, to = 0; from < block.length; from += 3, to += 4) {
        for (let i = 0; i < 3; i++) made[to + i] = Math.round(255 * Math.min(1, block[from + i]));
      }
      return made.buffer;
    }),
  );
  return new InterleavedBufferAttribute(new InterleavedBuffer(bytes, 4), 3, 0, true);
}

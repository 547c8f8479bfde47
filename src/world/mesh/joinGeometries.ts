import { BufferAttribute, BufferGeometry, type TypedArray } from "three";
import { type Steps, whole } from "../../core/steps";

/**
 * Joins geometries that carry the same attributes, all with an index. Undefined when they don't match. Several times
 * faster than the merge that comes with three.js, which a running world can't wait for.
 */
export function joinGeometries(parts: readonly BufferGeometry[]): BufferGeometry | undefined {
  return whole(joinSteps(parts));
}

/** Does the work of `joinGeometries` a little at a time, for a kilometre of road. */
export function* joinSteps(parts: readonly BufferGeometry[]): Steps<BufferGeometry | undefined> {
  const [first] = parts;
  const names = Object.keys(first.attributes);
  const isAlike = ({ attributes, index }: BufferGeometry) =>
    index !== null &&
    Object.keys(attributes).length === names.length &&
    names.every(
      (name) =>
        attributes[name]?.itemSize === first.attributes[name].itemSize &&
        attributes[name].array.constructor === first.attributes[name].array.constructor,
    );
  if (!parts.every(isAlike)) return undefined;

  const vertices = parts.reduce((sum, { attributes }) => sum + attributes.position.count, 0);
  const joined = new BufferGeometry();
  for (const name of names) {
    const { array, itemSize, normalized } = first.attributes[name];
    const values = new (array.constructor as new (length: number) => TypedArray)(vertices * itemSize);
    let at = 0;
    for (const { attributes } of parts) {
      values.set(attributes[name].array, at);
      at += attributes[name].array.length;
    }
    joined.setAttribute(name, new BufferAttribute(values, itemSize, normalized));
    yield;
  }

  const index = newIndex(
    vertices,
    parts.reduce((sum, part) => sum + part.index!.count, 0),
  );
  let at = 0;
  let vertex = 0;
  for (const part of parts) {
    const { array } = part.index!;
    for (let k = 0; k < array.length; k++) index[at++] = array[k] + vertex;
    vertex += part.attributes.position.count;
  }
  joined.setIndex(new BufferAttribute(index, 1));
  yield;
  joined.computeBoundingSphere();
  return joined;
}

/** Makes an empty index, whose numbers are as short as the number of vertices allows. */
export function newIndex(vertices: number, length: number): Uint16Array | Uint32Array {
  return vertices > 0xffff ? new Uint32Array(length) : new Uint16Array(length);
}

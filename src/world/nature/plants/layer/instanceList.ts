import { DynamicDrawUsage, InstancedBufferAttribute, type TypedArray } from "three";

/** Values of many instances, written anew again and again. Its only upload range stays with it: the renderer would throw it away after each upload. */
export function instanceList(values: TypedArray, size: number, normalized = false): InstancedBufferAttribute {
  const list = new InstancedBufferAttribute(values, size, normalized).setUsage(DynamicDrawUsage);
  list.addUpdateRange(0, 0);
  list.clearUpdateRanges = () => {};
  return list;
}

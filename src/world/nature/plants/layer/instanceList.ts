import { DynamicDrawUsage, InstancedBufferAttribute, type TypedArray } from "three";

/**
 * Makes an attribute of many instances that is rewritten again and again. It keeps its only update range, which the
 * renderer would otherwise clear after each upload.
 */
export function instanceList(values: TypedArray, size: number, normalized = false): InstancedBufferAttribute {
  const list = new InstancedBufferAttribute(values, size, normalized).setUsage(DynamicDrawUsage);
  list.addUpdateRange(0, 0);
  list.clearUpdateRanges = () => {};
  return list;
}

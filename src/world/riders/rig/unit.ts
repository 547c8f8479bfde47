import type { Vector3 } from "three";

/** Makes a vector 1 long. Its own `normalize` hands numbers about, which leaves garbage in every frame. */
export function unit(vector: Vector3): Vector3 {
  const { x, y, z } = vector;
  const length = Math.sqrt(x * x + y * y + z * z) || 1;
  vector.x = x / length;
  vector.y = y / length;
  vector.z = z / length;
  return vector;
}

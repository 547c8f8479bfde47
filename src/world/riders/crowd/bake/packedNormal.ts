/** Steps from the middle to an edge of the square that all directions are spread over. */
const steps = 127;

/** Packs a direction into 16 bits, at most 1° off. */
export function packNormal(x: number, y: number, z: number): number {
  const sum = Math.abs(x) + Math.abs(y) + Math.abs(z) || 1;
  const u = x / sum;
  const v = y / sum;
  // Directions that point back lie in the square's corners.
  return z < 0
    ? byteOf((1 - Math.abs(v)) * (u < 0 ? -1 : 1)) + 256 * byteOf((1 - Math.abs(u)) * (v < 0 ? -1 : 1))
    : byteOf(u) + 256 * byteOf(v);
}

const byteOf = (share: number) => steps + Math.round(share * steps);

/** Shader function that unpacks a direction from `packNormal`. */
export const unpackNormal = /* glsl */ `
vec3 unpackNormal( uint packed ) {
  vec2 at = vec2( packed & 255u, packed >> 8 ) / ${steps}.0 - 1.0;
  vec3 normal = vec3( at, 1.0 - abs( at.x ) - abs( at.y ) );
  float below = max( -normal.z, 0.0 );
  normal.xy -= vec2( at.x < 0.0 ? -below : below, at.y < 0.0 ? -below : below );
  return normalize( normal );
}`;

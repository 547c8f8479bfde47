/** Steps from the middle to a corner of the square that all directions are spread over. */
const steps = 127;

/** A direction in 16 bits, at most 1° off. */
export function packNormal(x: number, y: number, z: number): number {
  const sum = Math.abs(x) + Math.abs(y) + Math.abs(z) || 1;
  const u = x / sum;
  const v = y / sum;
  // What points back lies in the corners.
  return z < 0
    ? byteOf((1 - Math.abs(v)) * (u < 0 ? -1 : 1)) + 256 * byteOf((1 - Math.abs(u)) * (v < 0 ? -1 : 1))
    : byteOf(u) + 256 * byteOf(v);
}

const byteOf = (share: number) => steps + Math.round(share * steps);

/** The same direction in a shader. */
export const unpackNormal = /* glsl */ `
vec3 unpackNormal( uint packed ) {
  vec2 at = vec2( packed & 255u, packed >> 8 ) / ${steps}.0 - 1.0;
  vec3 normal = vec3( at, 1.0 - abs( at.x ) - abs( at.y ) );
  float below = max( -normal.z, 0.0 );
  normal.xy -= vec2( at.x < 0.0 ? -below : below, at.y < 0.0 ? -below : below );
  return normalize( normal );
}`;

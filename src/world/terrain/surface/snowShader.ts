/** `snowDrifts(at, pixelM)`: how drifts rise along each axis of the world, 0 where they are hardly wider than a pixel. Needs `rockNoise`. */
export const snowDeclarations = /* glsl */`
vec3 snowDrifts( vec3 at, float pixelM ) {
  // One wind has laid them all, longer than wide.
  const mat3 wide = mat3( 0.034, 0.0, -0.066, 0.0, 0.05, 0.0, 0.025, 0.0, 0.088 );
  const mat3 small = mat3( 0.13, 0.0, -0.21, 0.0, 0.2, 0.0, 0.08, 0.0, 0.3 );
  vec4 drift = rockNoise( wide * at );
  vec3 rise = 1.2 * ( 1.0 - smoothstep( 0.5, 2.5, pixelM ) ) * drift.yzw * wide;
  if ( pixelM < 0.7 ) rise += 0.38 * ( 1.0 - smoothstep( 0.15, 0.7, pixelM ) ) * rockNoise( small * at + 2.0 * drift.x ).yzw * small;
  return rise;
}`;

/** Belongs behind the ground's colours, where `snowW` is worked out. */
export const snowNormal = /* glsl */`
if ( snowW > 0.0 ) normal = rockNormal( normal, snowW * ( 1.0 - steep ) * snowDrifts( vPlace + placeOrigin, groundTexel ) );`;

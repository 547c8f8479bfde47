/**
 * GLSL function `slabJoint`: how much darker joints between slabs make a place. `at` counts slabs, and `pixel` is how
 * many of them a pixel covers. Along the ground, joints in a texture would be lost after a few metres. These are at
 * least as wide as a pixel, and fainter for that.
 */
export const slabJointChunk = /* glsl */ `
float slabJoint( vec2 at, vec2 pixel ) {
  vec2 joint = max( vec2( 0.04 ), pixel );
  vec2 toJoint = abs( fract( at + 0.4825 ) - 0.5 );
  vec2 line = ( 1.0 - smoothstep( 0.3 * joint, 0.8 * joint, toJoint ) ) * 0.04 / joint * ( 1.0 - smoothstep( 0.3, 0.6, pixel ) );
  return 0.45 * max( line.x, line.y );
}`;

/** `ramp(a, b, x)` rises smoothly from 0 at a to 1 at b, also with a > b, where GLSL's own smoothstep is undefined. */
export const rampChunk = /* glsl */ `
#ifndef HAS_RAMP
#define HAS_RAMP
float ramp( float a, float b, float x ) {
  float t = clamp( ( x - a ) / ( b - a ), 0.0, 1.0 );
  return t * t * ( 3.0 - 2.0 * t );
}
#endif`;

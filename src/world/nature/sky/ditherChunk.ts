/** `dither(c)` adds a little noise, which hides the steps between a screen's 256 shades in a smooth sky. */
export const ditherChunk = /* glsl */ `
vec3 dither( vec3 c ) {
  float grain = fract( 52.9829189 * fract( dot( gl_FragCoord.xy, vec2( 0.06711056, 0.00583715 ) ) ) );
  return c + ( grain - 0.5 ) * ( 3.0 / 255.0 ) * sqrt( max( c, 0.000001 ) );
}`;

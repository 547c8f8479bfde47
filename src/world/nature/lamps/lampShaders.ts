/**
 * Where a material does the tone mapping by itself, its colour is added to a finished picture. Faint light would be far too bright there, and even black gets a
 * little from our tone mapping: each lamp would stand in a grey square.
 */
const shineChunk = /* glsl */`
gl_FragColor = vec4( uColor * amount, 1.0 );
#ifdef TONE_MAPPING
  gl_FragColor.a = amount / ( amount + 0.05 );
#endif
#include <tonemapping_fragment>
#include <colorspace_fragment>`;

/** Light on the ground. `aPool` goes from -1 to 1 in both directions. */
export const poolVertexShader = /* glsl */`
attribute vec2 aPool;
varying vec2 vPool;
varying float vAwayM;

void main() {
  vec4 mvPosition = modelViewMatrix * vec4( position, 1.0 );
  vPool = aPool;
  vAwayM = length( mvPosition.xyz );
  gl_Position = projectionMatrix * mvPosition;
}`;

export const poolFragmentShader = /* glsl */`
uniform float uGlow;
uniform vec3 uColor;
varying vec2 vPool;
varying float vAwayM;

void main() {
  float r = length( vPool );
  if ( r >= 1.0 ) discard;
  float amount = 0.32 * pow( 1.0 - r, 1.8 ) * ( 0.75 + 0.25 * smoothstep( 0.0, 0.25, r ) ) * uGlow * exp( -0.006 * vAwayM );
  ${shineChunk}
}`;

/** Air that shines around a bulb: a square that always faces the camera, a little in front of the lamp. */
export const haloVertexShader = /* glsl */`
varying vec2 vCorner;
varying float vFade;

void main() {
  vec4 mvPosition = modelViewMatrix * instanceMatrix * vec4( 0.0, 0.0, 0.0, 1.0 );
  float awayM = max( length( mvPosition.xyz ), 0.0001 );
  mvPosition.xyz *= 1.0 - min( 0.8, 0.5 * awayM ) / awayM;
  mvPosition.xy += position.xy * ( 0.75 + 0.006 * awayM );
  vCorner = position.xy;
  vFade = exp( -0.0035 * awayM ) * smoothstep( 1.5, 6.0, awayM );
  gl_Position = projectionMatrix * mvPosition;
}`;

export const haloFragmentShader = /* glsl */`
uniform float uGlow;
uniform vec3 uColor;
varying vec2 vCorner;
varying float vFade;

void main() {
  float r2 = dot( vCorner, vCorner );
  if ( r2 > 1.0 ) discard;
  float amount = ( 1.6 * exp( -28.0 * r2 ) + 0.32 * exp( -5.0 * r2 ) ) * ( 1.0 - r2 ) * uGlow * vFade;
  ${shineChunk}
}`;

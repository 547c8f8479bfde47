import { ditherChunk } from "./ditherChunk";

/** Draws the photo of a sky, which reaches from straight up to 8° below the horizon. */
export const skyPhotoShader = {
  vertexShader: /* glsl */ `
varying vec3 vDirection;
void main() {
  vDirection = position;
  gl_Position = projectionMatrix * modelViewMatrix * vec4( position, 1.0 );
  gl_Position.z = gl_Position.w;
}`,
  fragmentShader: /* glsl */ `
uniform sampler2D tSky;
uniform float uScale;
uniform float uIntensity;
varying vec3 vDirection;
${ditherChunk}

float lightOf( vec3 c ) { return dot( c, vec3( 0.2126, 0.7152, 0.0722 ) ); }

vec2 placeChange( vec3 d, vec3 change ) {
  float level2 = max( dot( d.xz, d.xz ), 0.0001 );
  return vec2( ( d.x * change.z - d.z * change.x ) / ( 6.28318531 * level2 ), degrees( change.y ) / ( 98.0 * sqrt( level2 ) ) );
}

void main() {
  vec3 d = normalize( vDirection );
  float elevation = degrees( asin( clamp( d.y, -1.0, 1.0 ) ) );
  vec2 place = vec2( atan( d.z, d.x ) / 6.28318531 + 0.5, clamp( 1.0 - ( 90.0 - elevation ) / 98.0, 0.002, 0.998 ) );
  // Texture coordinates jump where the photo's ends meet, so their derivatives are worked out from those of the
  // direction.
  vec2 dx = placeChange( d, dFdx( d ) );
  vec2 dy = placeChange( d, dFdy( d ) );
  vec3 c = textureGrad( tSky, place, dx, dy ).rgb;

  c /= 1.0 - 0.7 * c;
  float up = smoothstep( 0.03, 0.5, d.y );
  c = max( mix( vec3( lightOf( c ) ), c, 1.0 + 0.55 * up ), 0.0 ) * mix( 1.0, 0.68, up );
  c *= uScale * uIntensity;
  float light = lightOf( c );
  float over = max( light - 1.1, 0.0 );
  c *= ( light - over + over / ( 1.0 + 1.2 * over ) ) / max( light, 0.0001 );
  gl_FragColor = vec4( dither( c ), 1.0 );
  #include <tonemapping_fragment>
  #include <colorspace_fragment>
}`,
};

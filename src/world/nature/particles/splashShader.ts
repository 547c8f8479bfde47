import { rampChunk } from "../../shaders/rampChunk";
import { underSkyChunk } from "./underSkyChunk";

export const splashVertexShader = /* glsl */ `
attribute vec4 aSeed;
uniform float uTime;
uniform vec3 uCenter;
uniform vec2 uSlope;
uniform vec2 uDir;
uniform float uShown;
varying vec2 vCorner;
varying float vAlpha;
varying float vLife;
varying float vPhase;
${rampChunk}
${underSkyChunk}
#include <fog_pars_vertex>

float chance( float n ) { return fract( sin( n ) * 43758.5453 ); }

void main() {
  // Each drop falls at its own rate, and every time on another spot of the world. Its ring is gone in a quarter of a second.
  float beats = uTime * ( 4.0 + aSeed.z ) + 7.0 * aSeed.w;
  float cycle = floor( beats );
  vLife = beats - cycle;
  vec2 spot = 13.0 * vec2( chance( 12.9898 * cycle + 78.233 * aSeed.x ), chance( 39.346 * cycle + 11.135 * aSeed.y ) );
  vec2 rel = mod( spot - uCenter.xz + 6.5, 13.0 ) - 6.5;
  float lateral = abs( rel.x * uDir.y - rel.y * uDir.x );
  vAlpha = ramp( 6.5, 2.9, length( rel ) ) * ramp( 4.5, 2.5, lateral ) * clamp( uShown - float( gl_InstanceID ), 0.0, 1.0 );
  float big = chance( 7.31 * cycle + 19.17 * aSeed.z );
  float size = 0.014 + 0.036 * big * big * big;
  vPhase = 6.2832 * chance( 3.7 * cycle + 5.3 * aSeed.x );
  vCorner = position.xy;
  vec3 away = uCenter - cameraPosition + vec3( rel.x + 2.0 * size * position.x, dot( rel, uSlope ) + 0.035, rel.y - 2.0 * size * position.y );
  vAlpha *= ramp( 15.0, 7.0, length( away ) ) * underSky( away );
  // Moves rings a little nearer without changing their size in the picture: roads are crowned and bend, and would hide
  // half of them.
  away *= 1.0 - 0.4 / max( length( away ), 1.0 );
  vec4 mvPosition = vec4( mat3( viewMatrix ) * away, 1.0 );
  gl_Position = projectionMatrix * mvPosition;
  #include <fog_vertex>
}`;

export const splashFragmentShader = /* glsl */ `
uniform vec3 uColor;
uniform float uOpacity;
varying vec2 vCorner;
varying float vAlpha;
varying float vLife;
varying float vPhase;
${rampChunk}
#include <fog_pars_fragment>

void main() {
  float away = 2.0 * length( vCorner );
  // Width of the ring's line: never finer than a pixel, or it would flicker.
  float line = max( 0.12, fwidth( away ) );
  float ring = ramp( line, 0.0, abs( away - mix( 0.15, 0.95, sqrt( vLife ) ) ) ) * ( 1.0 - vLife ) * ( 1.0 - vLife ) * sqrt( 0.12 / line );
  // No drop falls straight: each ring is a little stronger on one side.
  ring *= 0.42 + 0.14 * sin( atan( vCorner.y, vCorner.x ) + vPhase );
  // First of all, water leaps up where the drop fell.
  ring += 0.85 * ramp( 0.5, 0.1, away ) * ramp( 0.35, 0.0, vLife );
  float a = ring * vAlpha * uOpacity;
  if ( a < 0.004 ) discard;
  gl_FragColor = vec4( uColor, a );
  #include <tonemapping_fragment>
  #include <colorspace_fragment>
  #include <fog_fragment>
}`;

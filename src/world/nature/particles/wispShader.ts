import { rampChunk } from "../../shaders/rampChunk";
import { underSkyChunk } from "./underSkyChunk";

export const wispVertexShader = /* glsl */ `
attribute vec4 aSeed;
attribute vec3 aSize;
attribute vec4 aLand;
uniform vec3 uCam;
uniform vec2 uDrift;
uniform float uShown;
varying vec2 vWispUv;
varying float vAlpha;
varying float vSeed;
varying float vAboveM;
varying vec3 vFromEye;
${rampChunk}
#include <fog_pars_vertex>

void main() {
  vWispUv = position.xy + 0.5;
  vSeed = aSeed.z;
  vAboveM = aSize.z + position.y * aSize.y;
  vec2 p = ( 2.0 * aSeed.xy - 1.0 ) * 75.0 + uDrift * ( 0.7 + 0.6 * aSeed.w );
  vec2 rel = mod( p - uCam.xz + 75.0, 150.0 ) - 75.0;
  vAlpha = ramp( 75.0, 52.5, max( abs( rel.x ), abs( rel.y ) ) ) * smoothstep( 6.0, 18.0, length( rel ) ) * clamp( uShown - float( gl_InstanceID ), 0.0, 1.0 );
  vec3 away = vec3( rel.x, aLand.x + aSize.z - uCam.y, rel.y );
  // No wisp of mist lies on a cliff.
  vAlpha *= ramp( 0.7, 0.4, length( aLand.yz ) );
  vec4 mvPosition = vec4( mat3( viewMatrix ) * away, 1.0 );
  mvPosition.xy += position.xy * aSize.xy;
  // A wisp leans with the land below it, or slopes would cut it off.
  mvPosition.y += dot( aLand.yz, vec2( viewMatrix[ 0 ][ 0 ], viewMatrix[ 2 ][ 0 ] ) ) * position.x * aSize.x;
  vFromEye = ( vec4( mvPosition.xyz, 0.0 ) * viewMatrix ).xyz;
  gl_Position = projectionMatrix * mvPosition;
  #include <fog_vertex>
}`;

export const wispFragmentShader = /* glsl */ `
uniform float uTime;
uniform vec3 uColor;
uniform float uOpacity;
uniform sampler2D uNoise;
varying vec2 vWispUv;
varying float vAlpha;
varying float vSeed;
varying float vAboveM;
varying vec3 vFromEye;
${underSkyChunk}
#include <fog_pars_fragment>

void main() {
  vec2 q = 2.0 * ( vWispUv - 0.5 );
  vec2 at = vWispUv * vec2( 0.7, 0.35 ) + vec2( 5.1, 2.3 ) * vSeed + vec2( 0.004 * uTime, 0.0 );
  float n = 0.6 * texture2D( uNoise, at ).r + 0.4 * texture2D( uNoise, 2.6 * at + 0.3 ).g;
  float body = 1.0 - length( vec2( q.x, 1.15 * q.y ) );
  float a = smoothstep( 0.0, 0.8, body + 0.9 * ( n - 0.5 ) ) * mix( 1.0, 0.55, vWispUv.y ) * vAlpha * uOpacity;
  // Fades a wisp towards the borders of its square and towards the ground, which would cut it off.
  a *= smoothstep( 0.0, 0.35, 1.0 - max( abs( q.x ), abs( q.y ) ) ) * smoothstep( 0.0, 0.9, vAboveM );
  // Thins out a wisp near a tunnel, whose walls, and those around its mouth, would cut it off as well.
  a *= smoothstep( 0.0, 5.0, length( max( besideTunnel( vFromEye ) - vec2( 8.0, 3.0 ), 0.0 ) ) );
  if ( a < 0.004 ) discard;
  gl_FragColor = vec4( uColor, a );
  #include <tonemapping_fragment>
  #include <colorspace_fragment>
  #include <fog_fragment>
}`;

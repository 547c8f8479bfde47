import { nearRidersChunk } from "../../shaders/nearRiders";
import { underSkyChunk } from "./underSkyChunk";

export const sprayVertexShader = /* glsl */ `
attribute vec4 aSeed;
uniform float uTime;
uniform vec4 uRiderWay[ 6 ];
varying vec2 vCorner;
varying float vAlpha;
${nearRidersChunk}
${underSkyChunk}
#include <fog_pars_vertex>

void main() {
  int rider = gl_InstanceID % 6;
  vec4 at = uRiderAt[ rider ];
  vec4 way = uRiderWay[ rider ];
  float beats = uTime * ( 1.7 + aSeed.x ) + 9.0 * aSeed.y;
  float life = fract( beats );
  // Random number of a drop: each time its life begins anew, it is another one.
  float draw = fract( 0.618 * floor( beats ) + aSeed.z );
  // Most spray comes off the rear wheel and rises behind it. The air slows it, so that the rider leaves it behind.
  float wheelM = aSeed.w < 0.7 ? -0.5 : 0.5;
  float backM = 0.3 + life * ( 0.3 + 0.09 * way.z * draw );
  float upM = 0.04 + ( 0.25 + 0.55 * draw ) * min( 1.0, 0.11 * way.z ) * 2.6 * life * ( 1.15 - life );
  float asideM = ( fract( 7.3 * draw + aSeed.x ) - 0.5 ) * ( 0.06 + 0.4 * life );
  vec3 away = at.xyz - cameraPosition;
  away.xz += way.xy * ( wheelM - backM ) + vec2( way.y, - way.x ) * asideM;
  away.y += upM;
  vAlpha = at.w * way.w * smoothstep( 3.0, 9.0, way.z ) * ( 1.0 - life ) * smoothstep( 0.0, 0.3, life ) * underSky( away );
  vCorner = position.xy;
  vec4 mvPosition = vec4( mat3( viewMatrix ) * away, 1.0 );
  // Drops fly up and back, and blur into short streaks.
  mvPosition.xy += position.xy * vec2( 0.018 + 0.07 * life, 0.05 + 0.2 * life );
  gl_Position = projectionMatrix * mvPosition;
  #include <fog_vertex>
}`;

export const sprayFragmentShader = /* glsl */ `
uniform vec3 uColor;
varying vec2 vCorner;
varying float vAlpha;
#include <fog_pars_fragment>

void main() {
  float soft = max( 0.0, 1.0 - 2.0 * length( vCorner ) );
  float a = 0.2 * vAlpha * soft;
  if ( a < 0.004 ) discard;
  gl_FragColor = vec4( uColor, a );
  #include <tonemapping_fragment>
  #include <colorspace_fragment>
  #include <fog_fragment>
}`;

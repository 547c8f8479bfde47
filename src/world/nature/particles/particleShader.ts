import { rampChunk } from "../../shaders/rampChunk";
import { underSkyChunk } from "./underSkyChunk";

/** Value of the shader's `MODE` for each kind of particle. */
export const particleModes = { rain: 0, snow: 1, leaves: 2, motes: 3 } as const;
export type ParticleKind = keyof typeof particleModes;

const modes = Object.entries(particleModes)
  .map(([kind, mode]) => `#define ${kind.toUpperCase()} ${mode}`)
  .join("\n");

const varyings = /* glsl */ `
varying vec2 vCorner;
varying float vAlpha;
varying vec3 vTint;
#if MODE == RAIN || MODE == SNOW
  varying vec3 vAdd;
#endif
#if MODE == SNOW
  varying float vSoft;
#elif MODE == LEAVES
  varying float vFlip;
#endif`;

export const particleVertexShader = /* glsl */ `
${modes}
attribute vec4 aSeed;
uniform float uTime;
uniform vec3 uCam;
uniform vec3 uCamVel;
uniform vec3 uBox;
uniform vec3 uBoxOff;
uniform vec3 uVel;
uniform vec3 uDrift;
uniform vec2 uSize;
uniform vec3 uPal[ 4 ];
uniform float uShown;
uniform float uRamp;
uniform vec3 uLightDir;
uniform vec3 uBackCol;
uniform vec3 uFlashCol;
uniform float uBacklit;
uniform vec4 uLamps[ 4 ];
uniform vec3 uLampCol;
${varyings}
${rampChunk}
${underSkyChunk}
#include <fog_pars_vertex>

void main() {
  float r = aSeed.w;
  float t = uTime;
  vec2 corner = position.xy;
  vec3 p = aSeed.xyz * uBox + uDrift * ( 0.8 + 0.4 * r );
  #if MODE == SNOW
    float own = 0.55 + 0.9 * fract( 13.7 * r );
    p.x += 0.45 * sin( 0.9 * own * t + 40.0 * r ) + 0.12 * sin( 2.3 * own * t + 11.0 * r );
    p.z += 0.45 * cos( 0.7 * own * t + 23.0 * r ) + 0.12 * cos( 1.9 * own * t + 7.0 * r );
    p.y += 0.12 * sin( 1.3 * own * t + 5.0 * r );
  #elif MODE == LEAVES
    p += vec3( 1.2 * sin( 1.3 * t + 31.0 * r ), 0.35 * sin( 2.1 * t + 17.0 * r ), 1.2 * cos( 1.1 * t + 13.0 * r ) );
  #elif MODE == MOTES
    p += 1.4 * vec3( sin( 0.31 * t + 50.0 * r ), 0.6 * sin( 0.47 * t + 21.0 * r ), cos( 0.27 * t + 37.0 * r ) );
  #endif

  // Particles stay where they are in the world. One that leaves the box around the camera on one side comes in on the
  // other.
  vec3 rel = mod( p - uCam - uBoxOff + 0.5 * uBox, uBox ) - 0.5 * uBox;
  vec3 edge = abs( rel ) / ( 0.5 * uBox );
  float alpha = ( 1.0 - smoothstep( 0.65, 1.0, max( edge.x, max( edge.y, edge.z ) ) ) ) * clamp( ( uShown - float( gl_InstanceID ) ) / uRamp, 0.0, 1.0 );
  // Place measured from the eye: kilometres from the world's origin, world coordinates are too coarse for a drop.
  vec3 away = uCam - cameraPosition + uBoxOff + rel;
  alpha *= underSky( away );
  vec3 seen = normalize( away );
  vec4 mvPosition = vec4( mat3( viewMatrix ) * away, 1.0 );
  float depth = max( 0.3, - mvPosition.z );

  vTint = vec3( 1.0 );
  #if MODE == RAIN || MODE == SNOW
    float towards = max( dot( seen, uLightDir ), 0.0 );
    vTint += uBackCol * pow( towards, 5.0 ) + uFlashCol;
    vAdd = vec3( 0.0 );
    #if LAMPS == 1
      for ( int i = 0; i < 4; i ++ ) {
        vec3 toLamp = uLamps[ i ].xyz - cameraPosition - away;
        vAdd += uLampCol * uLamps[ i ].w * smoothstep( -0.6, 1.2, toLamp.y ) / ( 1.0 + 0.4 * dot( toLamp, toLamp ) );
      }
    #endif
  #endif

  #if MODE == RAIN
    vec3 axis = uVel - 0.6 * uCamVel;
    float speed = min( length( axis ), 22.0 );
    axis = normalize( axis + vec3( 0.0, -0.001, 0.0 ) );
    vec3 side = normalize( cross( axis, - seen ) );
    float streak = uSize.y * ( 0.55 + 0.06 * speed ) * ( 0.7 + 0.6 * r );
    // A streak thinner than a pixel would be a row of dots: it gets fainter instead. Pixels are those of a picture 900
    // pixels high.
    float px = uSize.x * projectionMatrix[ 1 ][ 1 ] * 450.0 / depth;
    // In the wide field of rain, drops are large, to be seen from afar. They begin further away: right before the eye,
    // one would look like a post.
    float nearest = max( 1.0, uBox.x / 33.0 );
    alpha *= min( 1.0, px ) * smoothstep( 1.5 * nearest, 5.0 * nearest, depth );
    vec3 off = side * corner.x * uSize.x * max( 1.0, 1.0 / max( px, 0.001 ) ) + axis * corner.y * streak;
    mvPosition.xyz += mat3( viewMatrix ) * off;
    vCorner = corner;
  #else
    vCorner = corner;
    #if MODE == SNOW
      float size = uSize.x * ( 0.45 + 1.7 * r * r * r );
      // Flakes beside the lens are out of focus.
      vSoft = 1.0 - smoothstep( 0.5, 3.2, depth );
      size *= 1.0 + 1.5 * vSoft;
      alpha *= ( 1.0 - 0.7 * vSoft ) * smoothstep( 0.25, 0.7, depth );
    #else
      float size = uSize.x * ( 0.65 + 0.7 * r );
      alpha *= smoothstep( 0.8, 2.6, depth );
    #endif
    float px = size * projectionMatrix[ 1 ][ 1 ] * 450.0 / depth;
    size *= max( 1.0, 1.5 / px );
    alpha *= min( 1.0, px / 1.5 );
    #if MODE == LEAVES
      float spin = t * ( 1.2 + 3.0 * r ) + 40.0 * r;
      vFlip = cos( t * ( 2.0 + 2.5 * r ) + 9.0 * r );
      corner.x *= max( abs( vFlip ), 0.15 );
      corner = mat2( cos( spin ), sin( spin ), - sin( spin ), cos( spin ) ) * corner;
      vTint = uPal[ int( fract( 7.13 * r ) * 3.999 ) ] * ( 0.65 + 0.35 * abs( vFlip ) );
      // No leaves against the sky or high above the ground.
      alpha *= ( 1.0 - smoothstep( -0.01, 0.09, seen.y ) ) * ( 1.0 - smoothstep( 2.2, 4.2, uBoxOff.y + rel.y ) );
    #elif MODE == MOTES
      alpha *= 0.55 + 0.45 * sin( t * ( 1.5 + 2.0 * r ) + 70.0 * r );
      // Pollen and dust show against the light and in front of land.
      float back = pow( max( dot( seen, uLightDir ), 0.0 ), 4.0 );
      alpha *= mix( 1.0, ( 0.06 + 0.94 * back ) * ( 1.0 - smoothstep( -0.03, 0.03 + 0.06 * back, seen.y ) ), uBacklit );
    #endif
    mvPosition.xy += corner * size;
  #endif
  vAlpha = alpha;
  gl_Position = projectionMatrix * mvPosition;
  #include <fog_vertex>
}`;

export const particleFragmentShader = /* glsl */ `
${modes}
uniform vec3 uColor;
uniform float uOpacity;
${varyings}
${rampChunk}
#include <fog_pars_fragment>

void main() {
  vec2 q = vCorner;
  #if MODE == RAIN
    float a = ( 1.0 - 2.0 * abs( q.x ) ) * smoothstep( -0.5, 0.2, q.y ) * ramp( 0.5, 0.35, q.y );
    vec3 col = uColor * vTint + vAdd;
    // Lit drops are less transparent.
    a *= min( 2.5, 0.75 + 0.25 * dot( vTint, vec3( 1.0 / 3.0 ) ) + 1.2 * dot( vAdd, vec3( 1.0 / 3.0 ) ) );
  #elif MODE == SNOW
    float d = length( q );
    float a = ramp( 0.5, mix( 0.1, 0.0, vSoft ), d ) * ( 0.75 + 0.25 * ramp( 0.3, 0.0, d ) );
    vec3 col = uColor * vTint + vAdd;
  #elif MODE == LEAVES
    // A leaf has two halves beside a slightly bent rib.
    float u = ( q.y + 0.46 ) / 0.92;
    float along = clamp( u, 0.0, 1.0 );
    float dx = q.x - 0.07 * ( 1.0 - 4.0 * q.y * q.y );
    float a = step( 0.0, u ) * step( u, 1.0 ) * smoothstep( 0.0, 0.04, 0.5 * sqrt( along ) * pow( 1.0 - along, 0.85 ) - abs( dx ) );
    float shade = ( dx > 0.0 ? 1.0 : 0.78 ) * ( 1.0 - 0.18 * ramp( 0.03, 0.0, abs( dx ) ) ) * ( 0.88 + 0.2 * along );
    vec3 col = uColor * vTint * shade;
    if ( vFlip <= 0.0 ) col = mix( col, vec3( dot( col, vec3( 0.3, 0.55, 0.15 ) ) * 1.15 ), 0.3 );
  #else
    float a = ramp( 0.5, 0.0, length( q ) );
    a *= a;
    vec3 col = uColor * vTint;
  #endif
  a *= vAlpha * uOpacity;
  if ( a < 0.004 ) discard;
  gl_FragColor = vec4( col, a );
  #include <tonemapping_fragment>
  #include <colorspace_fragment>
  #include <fog_fragment>
}`;

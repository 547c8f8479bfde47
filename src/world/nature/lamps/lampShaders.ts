/**
 * Writes the colour of shining air. Where a material does the tone mapping by itself, that colour is added to a
 * finished picture, so faint light is made transparent. Otherwise it would be far too bright there, and as our tone
 * mapping lifts even black a little, each lamp would stand in a grey square.
 */
const shineChunk = /* glsl */ `
gl_FragColor = vec4( uColor * amount, 1.0 );
#ifdef TONE_MAPPING
  gl_FragColor.a = amount / ( amount + 0.05 );
#endif
#include <tonemapping_fragment>
#include <colorspace_fragment>`;

/** Vertex shader of the light on the ground. `aPool` goes from -1 to 1 in both directions. */
export const poolVertexShader = /* glsl */ `
attribute vec2 aPool;
varying vec2 vPool;
varying vec3 vSeen;

void main() {
  vec4 mvPosition = modelViewMatrix * vec4( position, 1.0 );
  vPool = aPool;
  vSeen = mvPosition.xyz;
  gl_Position = projectionMatrix * mvPosition;
}`;

/**
 * Light on the ground makes what is drawn there brighter by a factor: laid over it, light would be a fog that hides the
 * grain of paving and the foot of all that stands in it. The factor depends on the light that the ground has already,
 * from the sky and from those lamps that are real lights.
 */
export const poolFragmentShader = /* glsl */ `
uniform float uGlow;
uniform vec3 uColor;
varying vec2 vPool;
varying vec3 vSeen;
#if NUM_HEMI_LIGHTS > 0
  struct HemisphereLight { vec3 direction; vec3 skyColor; vec3 groundColor; };
  uniform HemisphereLight hemisphereLights[ NUM_HEMI_LIGHTS ];
#endif
#if NUM_POINT_LIGHTS > 0
  struct PointLight { vec3 position; vec3 color; float distance; float decay; };
  uniform PointLight pointLights[ NUM_POINT_LIGHTS ];
#endif

void main() {
  float r = length( vPool );
  if ( r >= 1.0 ) discard;
  float amount = pow( 1.0 - r, 1.8 ) * ( 0.75 + 0.25 * smoothstep( 0.0, 0.25, r ) ) * exp( -0.006 * length( vSeen ) );
  // Dims pools at dusk, when the sky is brighter than the hemisphere light of the scene says.
  amount *= pow( uGlow, 8.0 );
  #ifdef TONE_MAPPING
    // In a picture that is tone-mapped already, a pool can't make the ground more than twice as bright.
    vec3 more = uColor * ( 1.0 - exp( -3.5 * amount ) );
  #else
    vec3 sky = vec3( 0.18, 0.2, 0.28 );
    #if NUM_HEMI_LIGHTS > 0
      sky += hemisphereLights[ 0 ].skyColor;
    #endif
    vec3 lamps = vec3( 0.0 );
    #if NUM_POINT_LIGHTS > 0
      for ( int i = 0; i < NUM_POINT_LIGHTS; i ++ ) {
        vec3 way = pointLights[ i ].position - vSeen;
        float awayM = max( length( way ), 0.1 );
        float share = clamp( 1.0 - pow( awayM / max( pointLights[ i ].distance, 0.1 ), 4.0 ), 0.0, 1.0 );
        lamps += pointLights[ i ].color * ( max( dot( way, viewMatrix[ 1 ].xyz ), 0.0 ) / awayM * pow( awayM, - pointLights[ i ].decay ) * share * share );
      }
    #endif
    // Adds to each colour what is missing, so that ground in blue moonlight and ground below lamps that are real lights
    // end up the same warm white.
    vec3 more = max( 3.8 * amount * uColor - lamps, 0.0 ) / ( sky + lamps );
  #endif
  gl_FragColor = vec4( more, 1.0 );
}`;

/**
 * Vertex shader of the air that shines around a bulb: a square that always faces the camera, a little in front of the
 * lamp.
 */
export const haloVertexShader = /* glsl */ `
varying vec2 vCorner;
varying float vFade;
varying float vHaze;

void main() {
  vec4 mvPosition = modelViewMatrix * instanceMatrix * vec4( 0.0, 0.0, 0.0, 1.0 );
  float awayM = max( length( mvPosition.xyz ), 0.0001 );
  mvPosition.xyz *= 1.0 - min( 0.8, 0.5 * awayM ) / awayM;
  mvPosition.xy += position.xy * ( 0.75 + 0.006 * awayM );
  vCorner = position.xy;
  vFade = exp( -0.0035 * awayM ) * smoothstep( 1.5, 6.0, awayM );
  // Halos fade with the distance: far along a road, they would melt into a bar of light.
  vHaze = 1.0 - smoothstep( 60.0, 200.0, awayM );
  vFade *= mix( 0.35, 1.0, vHaze );
  gl_Position = projectionMatrix * mvPosition;
}`;

export const haloFragmentShader = /* glsl */ `
uniform float uGlow;
uniform vec3 uColor;
varying vec2 vCorner;
varying float vFade;
varying float vHaze;

void main() {
  float r2 = dot( vCorner, vCorner );
  if ( r2 > 1.0 ) discard;
  float amount = ( 0.7 * exp( -28.0 * r2 ) + 0.22 * exp( -5.0 * r2 ) * vHaze ) * ( 1.0 - r2 ) * uGlow * vFade;
  ${shineChunk}
}`;

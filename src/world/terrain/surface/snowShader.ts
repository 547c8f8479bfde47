import { groundHidden } from "../../shaders/hiddenSky";
import { shadowOf } from "../../shaders/sunShadowChunk";

/**
 * `snowDrifts(at, pixelM)`: how drifts rise along each axis of the world, 0 where they are hardly wider than a pixel.
 * Needs `rockNoise`.
 */
export const snowDeclarations = /* glsl */ `
vec3 snowDrifts( vec3 at, float pixelM ) {
  // Drifts are longer than wide, and all lie the same way, as one wind has laid them.
  const mat3 wide = mat3( 0.034, 0.0, -0.066, 0.0, 0.05, 0.0, 0.025, 0.0, 0.088 );
  const mat3 small = mat3( 0.13, 0.0, -0.21, 0.0, 0.2, 0.0, 0.08, 0.0, 0.3 );
  vec4 drift = rockNoise( wide * at );
  vec3 rise = 1.2 * ( 1.0 - smoothstep( 0.5, 2.5, pixelM ) ) * drift.yzw * wide;
  if ( pixelM < 0.7 ) rise += 0.38 * ( 1.0 - smoothstep( 0.15, 0.7, pixelM ) ) * rockNoise( small * at + 2.0 * drift.x ).yzw * small;
  return rise;
}
// What a plough has thrown aside: clods of three sizes with narrow gaps between them, about 0 to 1, and how they rise along each axis.
vec4 snowClods( vec3 at, float pixelM ) {
  vec4 clods = vec4( 0.5, 0.0, 0.0, 0.0 );
  float perM = 1.8;
  float share = 0.75;
  for ( int size = 0; size < 3; size ++ ) {
    float seen = share * ( 1.0 - smoothstep( 0.15, 0.6, pixelM * perM ) );
    if ( seen > 0.0 ) clods += seen * ( rockRib( rockNoise( perM * at ), vec3( perM ), -1.0 ) - vec4( 0.22, 0.0, 0.0, 0.0 ) );
    perM *= 2.3;
    share *= 0.7;
  }
  return clods;
}`;

/**
 * Colours ploughed snow beside roads and sets `ploughed`, its share, for later shader code. Goes after `groundColour`.
 * On the lowest tier, the snow stays smooth.
 */
export const ploughedColour = /* glsl */ `
#ifdef WORLD_PHOTO
  float ploughed = 0.0;
  vec3 clodRise = vec3( 0.0 );
  // So close to a road, snow on sand is always a bank of ploughed snow.
  if ( vRoad > 0.0 && vRoad < 6.4 ) ploughed = snowW * vMix.y * ( 1.0 - smoothstep( 5.3, 6.4, vRoad ) );
  if ( ploughed > 0.0 ) {
    vec4 clods = snowClods( vPlace + placeOrigin, rockTexel );
    // Seen from a low angle, the gaps between clods would be ribs across the bank.
    vec2 pixel = vec2( length( photoDx ), length( photoDy ) );
    clods = mix( vec4( 0.5, 0.0, 0.0, 0.0 ), clods, smoothstep( 0.35, 0.8, min( pixel.x, pixel.y ) / max( pixel.x, pixel.y ) ) );
    clodRise = 0.17 * ploughed * clods.yzw;
    // Limits the slope of clods: steeper ones would turn away from the sun and look like holes.
    clodRise /= 1.0 + 0.8 * length( clodRise );
    diffuseColor.rgb *= mix( vec3( 1.0 ), mix( vec3( 0.42, 0.45, 0.5 ), vec3( 1.06 ), smoothstep( 0.05, 0.55, clods.x ) ), ploughed );
    // The foot of the bank has crumbled into slush.
    diffuseColor.rgb *= 0.5 + 0.5 * smoothstep( 0.0, 0.1, vRoad - 4.5 - 0.4 * ( 0.7 - clods.x ) );
  }
#endif`;

/**
 * Lights ploughed snow. Goes after `groundShade`. Loose snow passes light on: the sharp shadow of a rider that climbs
 * its bank would look like a fold in it.
 */
export const ploughedLight = /* glsl */ `
#if defined( WORLD_PHOTO ) && NUM_DIR_LIGHTS > 0
  // Where a house or a wood hides the sun, ploughed snow is as dark as the snow beside it. This reads the wide shadow
  // map, which hardly knows riders.
  float shaded = 0.0;
  #if defined( USE_SHADOWMAP ) && NUM_DIR_LIGHT_SHADOWS > 0
    if ( ploughed > 0.0 ) shaded = 1.0 - ${shadowOf("NUM_DIR_LIGHT_SHADOWS - 1", "2.5")};
  #endif
  reflectedLight.directDiffuse = max( reflectedLight.directDiffuse, ploughed * ( 1.0 - shaded ) * vec3( 0.13, 0.15, 0.18 ) * directionalLights[ 0 ].color * BRDF_Lambert( diffuseColor.rgb ) );
  // All clods get the same light from the sky: otherwise, those in a shadow would have sharp borders to those that
  // merely turn away from the sun.
  reflectedLight.indirectDiffuse *= mix( 1.0, mix( 0.78, 1.0 - ${groundHidden}, shaded ) / ( 1.0 - hiddenSky ), ploughed );
#endif`;

/** Adds drifts and clods of snow to the normal. Goes after `groundColour`, which sets `snowW`. */
export const snowNormal = /* glsl */ `
if ( snowW > 0.0 ) normal = rockNormal( normal, snowW * ( 1.0 - steep ) * snowDrifts( vPlace + placeOrigin, groundTexel ) );
#ifdef WORLD_PHOTO
  if ( ploughed > 0.0 ) normal = rockNormal( normal, clodRise );
#endif`;

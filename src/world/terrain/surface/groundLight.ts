import { behindSunChunk, groundHidden } from "../../shaders/hiddenSky";

/** Roughness of the ground. Like all shader code in this file, it uses what `groundColour` has worked out before. */
export const groundRoughness = /* glsl */ `
roughnessFactor = mix( mix( mix( roughnessFactor, 0.78, rockW ), 0.82, snowW ), 0.48, shoreWet );`;

/** Adds the bumps of furrows and photos to the normal. Photos count only close by: further away, they would glitter. */
export const groundNormal = /* glsl */ `
normal = normalize( mix( nonPerturbedNormal, normal, bumps ) );
#ifdef FIELDS
  normal = normalize( normal - ( viewMatrix * vec4( ridgeRise.x, 0.0, ridgeRise.y, 0.0 ) ).xyz );
#endif
#ifdef WORLD_PHOTO_NOR
  float photoNormal = 0.45 * ( 1.0 - smoothstep( 0.01, 0.06, length( abs( photoDx ) + abs( photoDy ) ) ) );
  if ( photoNormal > 0.0 ) {
    vec3 bump = vec3( 0.0 );
    if ( rockW > 0.01 ) bump += readTriNormal( tPhN, triW, 6.0 * uPhS1.x ) * rockW;
    float floorW = dirtW * ( 1.0 - rockW );
    if ( floorW > 0.0 ) {
      vec2 floorBump = readGround( tPhN, 3.0 * uPhS1.y, 0.21 ).ba * 2.0 - 1.0;
      bump += vec3( floorBump.x, 0.0, -floorBump.y ) * floorW;
    }
    if ( fieldW > 0.0 ) {
      vec2 fieldBump = readGround( tPhF, 2.5 * uPhS1.z, 0.0 ).rg * 2.0 - 1.0;
      bump += vec3( fieldBump.x, 0.0, -fieldBump.y ) * fieldW * ( 1.0 - dirtW );
    }
    normal = normalize( normal + ( viewMatrix * vec4( bump, 0.0 ) ).xyz * photoNormal );
  }
#endif`;

/**
 * Shades the ground. Land around it hides a part of the sky, never the sun. Crowns of trees hide both; near by, shadow
 * maps do most of that, where there are any.
 */
export const groundShade = /* glsl */ `
// A wood's floor lies in one common shade. Single trees stand in the sun: their shadow is only seen where the ground around it is bright.
float inWood = smoothstep( 0.55, 0.75, vMix.z );
#if NUM_DIR_LIGHT_SHADOWS > 0
  float beyondMaps = smoothstep( 40.0, 110.0, length( vViewPosition ) );
  float below = vWood * mix( 0.2 + 0.8 * inWood, 1.0, beyondMaps );
  float sunny = 1.0 - below * mix( 0.25, 0.75, beyondMaps );
  reflectedLight.directDiffuse *= 1.0 - rowShade;
  reflectedLight.directSpecular *= 1.0 - rowShade;
#else
  float below = vWood;
  float sunny = 1.0 - 0.75 * vWood;
#endif
float hiddenSky = 0.5 * below;
#if NUM_DIR_LIGHT_SHADOWS > 0${behindSunChunk}
  hiddenSky = max( hiddenSky, ${groundHidden} * behindSun );
#endif
float openSky = ( 1.0 - vShade ) * ( 1.0 - hiddenSky );
// Blades of grass pass light on to each other.
reflectedLight.indirectDiffuse *= openSky * ( 1.0 + 0.35 * grassShare );
reflectedLight.indirectSpecular *= openSky;
reflectedLight.directDiffuse *= sunny;
reflectedLight.directSpecular *= sunny;
#if defined( FIELDS ) && NUM_DIR_LIGHTS > 0
  // Distant vines glow against the sun, as those near by do, but not on slopes that face away from it: plots between
  // them would stand out as dark squares.
  if ( vineW > 0.0 ) {
    float towardsSun = saturate( dot( - geometryViewDir, directionalLights[ 0 ].direction ) );
    float sunOnSlope = smoothstep( -0.02, 0.16, dot( nonPerturbedNormal, directionalLights[ 0 ].direction ) );
    totalEmissiveRadiance += diffuseColor.rgb * vec3( 1.0, 1.12, 0.62 ) * directionalLights[ 0 ].color * ( 0.3 * towardsSun * towardsSun + 0.04 ) * sunOnSlope * vineW;
  }
#endif
#if NUM_DIR_LIGHTS > 0
  // Leaves let some of the sun through, and gaps between them let flecks of it reach the floor.
  if ( vWood * inWood > 0.0 ) {
    float flecks = smoothstep( 0.47, 0.6, 0.65 * d1.a + 0.35 * d4.a );
    float through = inWood * smoothstep( 0.0, 0.7, vWood ) * mix( 0.25, 0.6, flecks ) * ( 1.0 - smoothstep( 60.0, 160.0, length( vViewPosition ) ) );
    reflectedLight.directDiffuse = max( reflectedLight.directDiffuse, through * vec3( 0.95, 1.0, 0.75 ) * directionalLights[ 0 ].color * BRDF_Lambert( diffuseColor.rgb ) );
  }
#endif`;

/** Grass shines less than bare ground. */
export const groundShine = /* glsl */ `
material.specularColorBlended *= mix( 1.0, 0.3, grassShare );
material.specularF90 *= mix( 1.0, 0.3, grassShare );`;

import type { IUniform } from "three";
import { chunkPatch } from "./chunkPatch";

/**
 * Sunlight treats surfaces as no smoother than `min`, or they would glare. It spares those with a roughness up to
 * `from`; from there to `to`, the change is gradual.
 */
export interface RoughnessFloor {
  from: number;
  to: number;
  min: number;
}

interface SunShadows {
  floor: RoughnessFloor;
  isSharp: boolean;
}

export const dryFloor: RoughnessFloor = { from: 0.28, to: 0.42, min: 0.74 };
/** In rain, snow and fog the sun is a bright patch of sky. */
export const wetFloor: RoughnessFloor = { from: 0, to: 0.04, min: 0.85 };

const edgeWeight = /* glsl */ `
#ifdef USE_SHADOWMAP
#define HAS_SUN_MAPS
float sunMapWeight( vec4 place, float margin ) {
  vec3 c = place.xyz / place.w;
  vec2 inside = min( c.xy, 1.0 - c.xy );
  return c.z <= 1.0 ? smoothstep( 0.0, margin, min( inside.x, inside.y ) ) : 0.0;
}
#endif`;

const directCall =
  "RE_Direct( directLight, geometryPosition, geometryNormal, geometryViewDir, geometryClearcoatNormal, material, reflectedLight );";

/**
 * Whether the sun shines brightly enough to draw spots of light below trees, 0 or 1. The moon and a clouded sky only
 * give them a shade.
 */
export const sunspots: IUniform<number> = { value: 1 };

/**
 * Shares of the blur that shadow maps ask for. In bright sun there is less of it around the rider: tubes and tyres are
 * narrower than the full blur, and their shadow would be a grey smear.
 */
const blurs = { onlyMap: "0.2", nearMap: "0.4" };
const nearBlur = (isSharp: boolean, map: keyof typeof blurs) => (isSharp ? blurs[map] : "1.0");

/**
 * Spreads a shadow's samples at least as far as a pixel. Some metres ahead, a pixel shows more ground than the blur
 * covers, most of all along the view: otherwise, shadows of other riders would look like stairs.
 */
const pixelBlur = (blur: string) => /* glsl */ `
    vec3 radii = vec3( directionalLightShadows[ 0 ].shadowMapSize / ( ${blur} * directionalLightShadows[ 0 ].shadowRadius ), 1.0 );
    vec3 right = radii * dFdx( vDirectionalShadowCoord[ 0 ].xyz );
    vec3 down = radii * dFdy( vDirectionalShadowCoord[ 0 ].xyz );
    mat2x3 overPixel = mat2x3( right / min( 1.0, length( right.xy ) + 0.001 ), down / min( 1.0, length( down.xy ) + 0.001 ) );`;

/** Returns GLSL for the share of the sun that comes through, by its shadow map `i`. */
export const shadowOf = (i: string, blur: string, bias = "1.0") =>
  `getShadow( directionalShadowMap[ ${i} ], directionalLightShadows[ ${i} ].shadowMapSize, ` +
  `directionalLightShadows[ ${i} ].shadowIntensity, ${bias} * directionalLightShadows[ ${i} ].shadowBias, ${blur} * directionalLightShadows[ ${i} ].shadowRadius, vDirectionalShadowCoord[ ${i} ] )`;

/**
 * Factor on the far map's bias, by which it only shows the shadows of what is about 3 m above the ground or more.
 * Crowns and roofs are that high, and the sun isn't a point: their shadows have soft edges.
 */
const highBias = "( 46.0 / max( dot( directionalLights[ 0 ].direction, viewMatrix[ 1 ].xyz ), 0.15 ) )";

const floored = ({ from, to, min }: RoughnessFloor) => /* glsl */ `{
#ifdef STANDARD
  float ownRoughness = material.roughness;
  material.roughness = mix( ownRoughness, max( ownRoughness, ${min.toFixed(3)} ), smoothstep( ${from.toFixed(3)}, ${to.toFixed(3)}, ownRoughness ) );
#endif
  ${directCall}
#ifdef STANDARD
  material.roughness = ownRoughness;
#endif
}`;

/**
 * Default of `shadowBlur`, which tells how a shadow's samples lie apart: across the map, at one depth. Where the
 * surface's slope is known they follow it in depth as well, or boards and walls would shade themselves.
 */
const flatBlur = "mat2x3( 1.0, 0.0, 0.0, 0.0, 1.0, 0.0 )";

/**
 * The places of a shadow's samples, in its blur. No two share a row or a column, so that the steps between them blend
 * into each other.
 */
const spread = ["vec2( 0.0 )", "vec2( 0.7, 0.35 )", "vec2( -0.35, 0.7 )", "vec2( -0.7, -0.35 )", "vec2( 0.35, -0.7 )"];

/**
 * Joins both shadow maps: the near one where there is one, the far one around it and below what is high, without a hard
 * border anywhere.
 */
const twoMaps = ({ floor, isSharp }: SunShadows) => /* glsl */ `
#if defined( USE_SHADOWMAP ) && NUM_DIR_LIGHTS == 2 && NUM_DIR_LIGHT_SHADOWS == 2
  getDirectionalLightInfo( directionalLights[ 0 ], directLight );
  if ( directLight.visible && receiveShadow ) {${pixelBlur(nearBlur(isSharp, "nearMap"))}
    // Leaves let some sun through, and a crown's own shadow begins softly: with hard edges, each of its twigs would be a light or a dark patch.
    #ifdef SOFT_SHADE
      float leafy = isSpray ? 1.0 : 0.0;
    #else
      const float leafy = 0.0;
    #endif
    float nearWeight = sunMapWeight( vDirectionalShadowCoord[ 0 ], 0.1 );
    float sunShadow = 1.0;
    if ( nearWeight > 0.0 ) nearWeight *= smoothstep( 0.75, 1.0, ${shadowOf("1", "2.5", highBias)} );
    if ( nearWeight > 0.0 ) {
      shadowBlur = overPixel;
      sunShadow = ${shadowOf("0", `( ${nearBlur(isSharp, "nearMap")} + 2.5 * leafy )`)};
      shadowBlur = ${flatBlur};
    }
    if ( nearWeight < 1.0 ) {
      float farShadow = mix( 1.0, ${shadowOf("1", "( 1.3 + 2.5 * leafy )")}, sunMapWeight( vDirectionalShadowCoord[ 1 ], 0.07 ) );
      sunShadow = mix( farShadow, sunShadow, nearWeight );
    }
    directLight.color *= mix( sunShadow, 1.0, 0.4 * leafy );
  }
  ${floored(floor)}
#else`;

export const patchSunShadows = chunkPatch<SunShadows>("sun shadows", {
  edit(chunk, shadows) {
    const pars = chunk("shadowmap_pars_fragment");
    // By itself, the renderer turns the samples in each pixel, and nothing smooths that afterwards: soft edges would be
    // a grid of dots.
    pars.within(
      "float getShadow( sampler2DShadow shadowMap,",
      "return mix( 1.0, shadow, shadowIntensity );",
      (part) => {
        part.replace("float phi = interleavedGradientNoise( gl_FragCoord.xy ) * PI2;", "");
        for (const [i, place] of spread.entries())
          part.replace(
            `vec3( shadowCoord.xy + vogelDiskSample( ${i}, 5, phi ) * radius, shadowCoord.z )`,
            `shadowCoord.xyz + vec3( radius, 1.0 ) * ( shadowBlur * ${place} )`,
          );
      },
    );
    pars.text = `mat2x3 shadowBlur = ${flatBlur};\n${pars.text}\n${edgeWeight}`;
    const lights = chunk("lights_fragment_begin");
    // Leaves out lamps that don't reach a place: most of a street lies beyond a lamp's reach.
    lights.within("#if ( NUM_POINT_LIGHTS > 0 )", "#if ( NUM_SPOT_LIGHTS > 0 )", (part) => {
      part.replace(directCall, `if ( directLight.visible ) ${directCall}`);
    });
    lights.within("#if ( NUM_DIR_LIGHTS > 0 ) && defined( RE_Direct )", "#if ( NUM_RECT_AREA_LIGHTS > 0 )", (part) => {
      part.replace(
        "directLight.color *= ( directLight.visible && receiveShadow ) ? getShadow(",
        "directLight.color *= ( directLight.visible && receiveShadow ) ? mix( 1.0, getShadow(",
      );
      part.replace(
        "directionalLightShadow.shadowRadius",
        `${nearBlur(shadows.isSharp, "onlyMap")} * directionalLightShadow.shadowRadius`,
      );
      part.replace(
        "vDirectionalShadowCoord[ i ] ) : 1.0;",
        "vDirectionalShadowCoord[ i ] ), sunMapWeight( vDirectionalShadowCoord[ i ], 0.07 ) ) : 1.0;",
      );
      part.replace(directCall, floored(shadows.floor));
      part.before("#pragma unroll_loop_start", twoMaps(shadows));
      part.after("#pragma unroll_loop_end", "#endif");
    });
  },
  samples: () => [
    { floor: dryFloor, isSharp: true },
    { floor: wetFloor, isSharp: false },
  ],
});

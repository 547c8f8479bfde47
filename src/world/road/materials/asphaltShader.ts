/** Lays wear, patches, cracks, tar, dust and water over the fine structure. Later steps read what it finds: wheel, tar, dust, wet, rain, puddle. */
export const asphaltColour = {
  declarations: /* glsl */`
varying vec2 vRoadUv;
uniform sampler2D tMacro;
uniform vec3 uTint;
uniform vec3 uDust;
uniform float uDustAmt;
uniform float uGrain;
uniform float uWear;
uniform float uWet;
uniform float uPatch;
uniform float uCrack;
uniform float uDetailMean;
uniform float uRain;`,

  step: (mapPerM: string) => /* glsl */`
vec3 roadDetail = smearTex( map, vMapUv, ${mapPerM} ).rgb / uDetailMean;
vec4 macro = texture2D( tMacro, vRoadUv );
float roadWheel = macro.r * uWear;
float tone = macro.g - 0.5;
tone *= mix( 1.0, uPatch, smoothstep( 0.06, 0.12, abs( tone ) ) );
float fresh = 1.0 - smoothstep( -0.2, -0.1, tone );
float grain = uGrain * ( 1.0 - 0.45 * fresh ) * ( 1.0 - 0.35 * roadWheel );
vec3 road = uTint * mix( vec3( 1.0 ), roadDetail, grain );
road *= ( 1.0 + 1.5 * tone ) * ( 1.0 - 0.24 * roadWheel );

// The same cracks again, mirrored and stretched, so that the road repeats less.
float moreCracks = texture2D( tMacro, vec2( 1.0 - vRoadUv.x, vRoadUv.y * 0.4137 + 0.29 ) ).b;
road *= 1.0 - 0.72 * max( macro.b, 0.6 * moreCracks ) * uCrack;
float roadTar = macro.a * mix( uCrack, 1.0, 0.4 );
road = mix( road, 0.16 * uTint, 0.88 * roadTar );

float fray = texture2D( tMacro, vec2( vRoadUv.x * 0.37 + 0.31, vRoadUv.y * 2.3 ) ).g;
float roadDust = smoothstep( 0.8, 1.0, abs( vRoadUv.x - 0.5 ) * 2.0 + ( fray - 0.5 ) * 0.35 ) * uDustAmt;
road = mix( road, uDust * mix( vec3( 1.0 ), roadDetail, 0.6 ), roadDust );

float roadWet = max( uWet, uRain ) * clamp( 1.5 * roadWheel + 0.12 - 2.0 * roadDust, 0.0, 1.0 );
float roadRain = uRain * ( 1.0 - roadDust );
float hollow = texture2D( tMacro, vec2( vRoadUv.x * 0.61 + 0.13, vRoadUv.y * 3.7 ) ).g;
float roadPuddle = uRain * smoothstep( 0.42, 0.85, 0.75 * macro.r + 2.2 * ( hollow - 0.5 ) + 0.25 - 2.0 * roadDust );
road *= ( 1.0 - 0.38 * roadWet ) * ( 1.0 - 0.22 * roadRain ) * ( 1.0 - 0.15 * roadPuddle );
diffuseColor.rgb *= road;`,
};

export const asphaltRoughness = /* glsl */`
float roughnessFactor = roughness - 0.16 * roadWheel;
roughnessFactor = mix( roughnessFactor, 0.75, roadTar );
roughnessFactor = mix( roughnessFactor, 0.97, roadDust );
roughnessFactor = mix( roughnessFactor, 0.36, roadWet );
roughnessFactor = mix( roughnessFactor, 0.3, roadRain );
roughnessFactor = mix( roughnessFactor, 0.1, roadPuddle );`;

// Kit, short hair and stubble are painted on the skin. Helmet, glasses, shoes and longer hair have meshes of their own.
import { mapCanonical } from "./canonical";
import { reliefFunctions } from "./clothRelief";
import { kitCut, pocketM } from "./kitCut";
import type { BoneLine, KitEdges, RiderBodyModel } from "./riderBodyModel";

type Numbers = readonly number[];

const float = (value: number) => value.toFixed(5);
const vec = (values: Numbers) => `vec${values.length}( ${values.map(float).join(", ")} )`;

const lines = (edges: KitEdges, side: "l" | "r") => {
  const { upperArm, forearm, thigh, shank } = edges[side];
  return [upperArm, forearm, thigh, shank].map(alongBone).join(", ");
};
const alongBone = ({ bone, from, along }: BoneLine) =>
  `rbAlong( ${bone}.0, ${vec(from.toArray())}, ${vec(along.toArray())} )`;
const turned = ({ bone, along }: BoneLine) =>
  `rbCarried( getBoneMatrix( ${bone}.0 ), vec4( ${along.toArray().map(float).join(", ")}, 0.0 ) )`;

export const vertexDeclarations = /* glsl */ `
attribute vec3 tpose;
// Place in the T-pose, and height above the jersey's hem.
varying vec4 vAtRest;
// Metres along upper arm, forearm, thigh and shank of the nearer side.
varying vec4 vLimb;
// Height above the collar, and whether the nearer leg is down.
varying vec2 vNeckHip;`;

/** Shader steps after skinning. Each vertex needs only the limbs of its own side. */
export const vertexSteps = (edges: KitEdges): string => /* glsl */ `
#ifdef USE_SKINNING
#define rbAlong( bone, from, along ) rbDistance( getBoneMatrix( bone ), from, along, transformed )
if ( tpose.x >= 0.0 ) vLimb = vec4( ${lines(edges, "l")} );
else vLimb = vec4( ${lines(edges, "r")} );
vAtRest = vec4( tpose, ${alongBone(edges.hem)} );
vNeckHip.x = dot( tpose - ${vec(edges.collar.from.toArray())}, ${vec(edges.collar.along.toArray())} );
vNeckHip.y = smoothstep( 0.1, 0.55, -dot( ${turned(edges.hem)}, tpose.x >= 0.0 ? ${turned(edges.l.thigh)} : ${turned(edges.r.thigh)} ) );
#endif`;

export const vertexFunctions = /* glsl */ `
#ifdef USE_SKINNING
vec3 rbCarried( mat4 bone, vec4 place ) { return ( bindMatrixInverse * ( bone * ( bindMatrix * place ) ) ).xyz; }
float rbDistance( mat4 bone, vec3 from, vec3 along, vec3 place ) {
  return dot( place - rbCarried( bone, vec4( from, 1.0 ) ), rbCarried( bone, vec4( along, 0.0 ) ) );
}
#endif`;

/** Writes a shader function that maps a value as `mapRow` does. */
function rowMap(name: string, from: Numbers, to: Numbers): string {
  const pieces = from.slice(1).map((end, i) => {
    const slope = (to[i + 1] - to[i]) / (end - from[i]);
    return `${i < from.length - 2 ? `if ( v <= ${float(end)} ) ` : ""}return ${float(to[i])} + ( v - ${float(from[i])} ) * ${float(slope)};`;
  });
  return `float ${name}( float v ) {\n  ${pieces.join("\n  ")}\n}`;
}

/** Distance of the calf's middle from the body's middle, in metres. */
const middleOfCalf = ({ from, along }: BoneLine) => from.x + 0.14 * along.x;

export const fragmentDeclarations = ({
  frame: { xs, xm, ys, ym },
  edges: {
    ends,
    l: { shank },
  },
}: RiderBodyModel): string => /* glsl */ `
uniform vec3 uKit[ 8 ];
uniform vec4 uFit;
uniform vec4 uFit2;
uniform vec4 uSkin;
uniform vec4 uHair;
varying vec4 vAtRest;
varying vec4 vLimb;
varying vec2 vNeckHip;
${Object.entries(ends)
  .map(([name, value]) => `#define ${name} ${float(value)}`)
  .join("\n")}
#define RB_CALF ${float(middleOfCalf(shank))}
#define rbJersey uKit[ 0 ]
#define rbSecond uKit[ 1 ]
#define rbAccent uKit[ 2 ]
#define RB_POCKET ${float(kitCut.m.hemBack + pocketM)}
float rbBare;
float rbLycra;
vec2 rbSlope;
${rowMap("rbMapX", xs, xm)}
${rowMap("rbMapY", ys, ym)}
// Antialiased step at 'at'. Its edge is as soft as a pixel is wide, or as 'softest' if that is more.
float rbEdge( float v, float at, float softest ) {
  float w = max( 0.75 * fwidth( v ), softest );
  return smoothstep( at - w, at + w, v );
}
float rbEdge( float v, float at ) { return rbEdge( v, at, 0.0003 ); }
float rbBand( float v, float from, float to, float softest ) { return rbEdge( v, from, softest ) * ( 1.0 - rbEdge( v, to, softest ) ); }
bool rbInside( vec2 uv, vec4 field ) { return all( greaterThanEqual( uv, field.xy ) ) && all( lessThanEqual( uv, field.zw ) ); }
${hair}${jersey}${reliefFunctions}`;

/** Shader function that paints hair and stubble. `p` is a place counted from the middle of the head. */
const hair = /* glsl */ `
vec3 rbHair( vec3 skin, vec3 p, float eye ) {
  float a = abs( p.x );
  float ear = smoothstep( 0.066, 0.074, a ) * ( 1.0 - smoothstep( 0.92, 1.05, length( vec2( ( p.y + 0.032 ) / 0.041, ( p.z + 0.009 ) / 0.016 ) ) ) );
  float jaw = smoothstep( -0.135, -0.11, p.y ) * ( 1.0 - smoothstep( -0.055, -0.042, p.y ) ) * smoothstep( 0.0, 0.04, p.z ) * ( 1.0 - smoothstep( 0.055, 0.07, a ) );
  skin = mix( skin, skin * 0.55 + uHair.rgb * 0.3, ( 1.0 - uHair.a ) * jaw * 0.6 * ( 1.0 - eye ) );
  float n = 0.0025 * sin( 70.0 * p.x + 30.0 * p.y ) + 0.0012 * sin( 190.0 * p.x - 110.0 * p.z ) + 0.0008 * sin( 170.0 * p.y + 140.0 * p.z );
  float behind = 1.0 - smoothstep( -0.016, -0.004, p.z + n + 0.6 * max( -0.06 - p.y, 0.0 ) );
  // Hair gets shorter and shorter towards a round edge at the nape, as barbers cut it: a straight edge looks like a
  // cap.
  float nape = smoothstep( -0.103, -0.052, p.y + 1.6 * n - 0.026 * smoothstep( 0.022, 0.066, a ) );
  float temple = smoothstep( 0.052, 0.066, a ) * smoothstep( -0.046, -0.03, p.y + n ) * ( 1.0 - smoothstep( -0.012, 0.012, p.z - 0.03 - 0.35 * p.y + n ) );
  float crown = smoothstep( 0.024, 0.052, p.y - 0.25 * max( p.z, 0.0 ) + n );
  float scalp = clamp( max( max( behind * nape, temple ), crown ) * ( 1.0 - ear ) * ( 1.0 - eye ) * step( 0.001, uHair.r + uHair.g + uHair.b ), 0.0, 1.0 );
  float top = 0.5 * sin( 1100.0 * p.x + 3.0 * sin( 35.0 * p.z ) ) + 0.3 * sin( 2700.0 * p.x + 60.0 * p.z );
  float side = 0.5 * sin( 1100.0 * p.y + 250.0 * p.z + 3.0 * sin( 30.0 * p.z ) ) + 0.3 * sin( 2600.0 * p.y + 500.0 * p.z );
  // Strands of hair fade in the distance, where they would flicker.
  float strands = 0.86 + 0.1 * mix( top, side, smoothstep( 0.035, 0.065, a ) ) * clamp( 1.0 - 400.0 * length( fwidth( p ) ), 0.0, 1.0 );
  return mix( skin, uHair.rgb * strands, scalp );
}`;

/**
 * Shader functions that paint the jersey and its sleeves. `c` is a place on the fixed figure in whose measures all kits
 * are made, `ax` its distance from that figure's middle.
 */
const jersey = /* glsl */ `
vec3 rbBody( vec3 c, float ax, float hem, float collar ) {
  vec3 cloth = rbJersey;
  int pattern = int( uFit2.z + 0.5 );
  if ( pattern == 1 ) {
    cloth = mix( cloth, rbSecond, rbBand( c.y, 1.19, 1.235, 0.0014 ) );
    cloth = mix( cloth, rbAccent, rbBand( c.y, 1.255, 1.33, 0.0014 ) );
  } else if ( pattern == 2 ) {
    cloth = mix( cloth, rbSecond, rbEdge( ax, 0.13, 0.0018 ) * ( 1.0 - rbEdge( c.y, 1.32, 0.0024 ) ) );
    cloth = mix( cloth, rbAccent, rbEdge( c.y, 1.33, 0.0024 ) );
  } else if ( pattern == 3 ) {
    cloth = mix( cloth, rbAccent, smoothstep( 1.02, 1.46, c.y ) );
  } else if ( pattern == 4 ) {
    float sash = abs( -0.7954 * ( c.x - 0.16 ) + 0.6061 * ( c.y - 1.46 ) );
    cloth = mix( cloth, rbSecond, 1.0 - rbEdge( sash, 0.054, 0.00024 ) );
    cloth = mix( cloth, rbAccent, 1.0 - rbEdge( sash, 0.042, 0.00024 ) );
  } else {
    cloth = mix( cloth, rbSecond, rbEdge( ax, 0.1375, 0.0015 ) * ( 1.0 - rbEdge( c.y, 1.39, 0.0036 ) ) );
    cloth = mix( cloth, rbAccent, ( 1.0 - rbEdge( c.z, -0.06 ) ) * ( 1.0 - rbEdge( ax, 0.035 ) ) * ( 1.0 - rbEdge( c.y, 1.45 ) ) );
  }
  cloth = mix( cloth, rbAccent, rbEdge( collar, -0.022 - 0.014 * ( 1.0 - smoothstep( -0.05, 0.0, c.z ) ), 0.0007 ) );
  // Stripe along the pockets' edges. One's own jersey also has these edges as a mesh, but they are thinner than a pixel
  // in a ride.
  cloth = mix( cloth, rbAccent, rbBand( c.y, RB_POCKET - 0.004, RB_POCKET + 0.003, 0.0006 ) * ( 1.0 - rbEdge( ax, 0.122, 0.001 ) ) * ( 1.0 - rbEdge( c.z, -0.03 ) ) );
  cloth *= 1.0 - 0.2 * ( 1.0 - rbEdge( hem, 0.017, 0.0011 ) );
  // Piping along the hem: without it, a dark jersey would run into dark shorts.
  return mix( cloth, rbAccent, 1.0 - rbEdge( hem, 0.006, 0.0006 ) );
}
vec3 rbSleeve( float ax, float arm ) {
  vec3 cloth = uFit2.z > 1.5 && uFit2.z < 3.5 ? rbAccent : rbJersey;
  if ( abs( uFit2.z - 1.0 ) < 0.5 ) cloth = mix( cloth, rbAccent, rbBand( ax, 0.265, 0.305, 0.0014 ) );
  return mix( cloth, rbAccent, rbEdge( arm, RB_SLEEVE - 0.024, 0.0006 ) );
}`;

/** Shader steps that paint skin and kit, in place of the one that reads the picture. */
export function colourSteps({ frame, face }: RiderBodyModel): string {
  const { eye, lash, faceFrom, faceR0, faceR1 } = face?.atlas ?? {};
  const head = mapCanonical(frame, frame.head.toArray(), true);
  return /* glsl */ `
vec3 rbC = vec3( sign( vAtRest.x ) * rbMapX( abs( vAtRest.x ) ), rbMapY( vAtRest.y ), vAtRest.z - ${float(frame.dz)} );
float rbEye = 0.0, rbLash = 0.0;
#ifdef USE_MAP
vec2 rbUv = vMapUv, rbDx = dFdx( vMapUv ), rbDy = dFdy( vMapUv );
${
  eye && lash && faceFrom && faceR0 && faceR1
    ? /* glsl */ `
rbEye = float( rbInside( vMapUv, ${vec(eye)} ) );
rbLash = float( rbInside( vMapUv, ${vec(lash)} ) );
if ( rbInside( vMapUv, ${vec(faceFrom)} ) ) {
  const vec3 rbR0 = ${vec(faceR0)}, rbR1 = ${vec(faceR1)};
  rbUv = vec2( dot( rbR0, vec3( vMapUv, 1.0 ) ), dot( rbR1, vec3( vMapUv, 1.0 ) ) );
  rbDx = vec2( dot( rbR0.xy, rbDx ), dot( rbR1.xy, rbDx ) );
  rbDy = vec2( dot( rbR0.xy, rbDy ), dot( rbR1.xy, rbDy ) );
}`
    : "rbEye = float( vMapUv.x >= 0.84 && vMapUv.y < 0.158 );"
}
vec3 rbTexel = textureGrad( map, rbUv, rbDx, rbDy ).rgb;
#else
vec3 rbTexel = ${vec(frame.texSkin)};
#endif
vec3 rbSkin = diffuseColor.rgb * rbTexel * mix( uSkin.rgb, vec3( 1.0 ), rbEye );
rbSkin = mix( rbSkin, uHair.rgb * 0.35 + vec3( 0.025, 0.02, 0.018 ), rbLash );
rbSkin = rbHair( rbSkin, rbC - ${vec([...head])}, rbEye );
{
  float ax = abs( rbC.x );
  float fore = rbEdge( ax, 0.463 );
  float shank = 1.0 - rbEdge( rbC.y, 0.542 );
  // Whether a place lies above the jersey's hem. A raised thigh gets that high as well, but isn't covered by the
  // jersey.
  float hemUp = rbEdge( vAtRest.w, 0.0 ) * rbEdge( rbC.y, 1.0 );
  float sleeve = ( 1.0 - rbEdge( vLimb.x, RB_SLEEVE ) ) * ( 1.0 - fore );
  float thumb = rbEdge( ax, 0.772 ) * rbEdge( rbC.z, 0.031 );
  float glove = fore * rbEdge( vLimb.y, RB_GLOVE ) * ( 1.0 - rbEdge( ax, uFit.y - 0.018 ) ) * ( 1.0 - thumb );
  float shoe = shank * rbEdge( vLimb.w, RB_SHOE );
  float sock = shank * rbEdge( vLimb.w, RB_SOCK ) * ( 1.0 - shoe );
  float shorts = ( 1.0 - shank ) * ( 1.0 - rbEdge( vLimb.z, RB_HEM_LEG ) ) * ( 1.0 - hemUp );
  // Towards the shoulders, the collar's line rises with them.
  float collar = vNeckHip.x - 0.6 * max( 0.0, ax - 0.045 );
  float neck = rbEdge( collar, 0.0 );
  float jersey = hemUp * ( 1.0 - neck );
  float arm = rbEdge( ax, 0.2 ) * rbEdge( rbC.y, 1.2 );
  vec3 cloth = arm * ( sleeve * rbSleeve( ax, vLimb.x ) + glove * mix( uKit[ 5 ], rbAccent, rbBand( vLimb.y, RB_VELCRO_A, RB_VELCRO_B, 0.0006 ) ) )
    + ( 1.0 - arm ) * ( shoe * uKit[ 7 ] + sock * mix( uKit[ 6 ], rbAccent, rbBand( vLimb.w, RB_SOCK + 0.014, RB_SOCK + 0.036, 0.0006 ) )
      + shorts * mix( uKit[ 3 ], uKit[ 4 ], rbBand( vLimb.z, RB_HEM_LEG - 0.036, RB_HEM_LEG - 0.012, 0.0006 ) )
      + jersey * rbBody( rbC, ax, vAtRest.w, collar ) );
  float covered = arm * ( sleeve + glove ) + ( 1.0 - arm ) * ( shoe + sock + shorts + jersey );
  cloth /= max( covered, 0.0001 );
  covered = clamp( covered, 0.0, 1.0 ) * ( 1.0 - rbEye ) * ( 1.0 - rbLash );
  // Even black cloth gives some light back, else it would be a hole.
  diffuseColor.rgb = mix( rbSkin, cloth * 0.96 + 0.012, covered );
  rbLycra = covered * ( 1.0 - shank );
  float lit = 1.0 - shorts * rbHollow( rbC, vNeckHip.y );
  float calf = ( 1.0 - arm ) * ( 1.0 - shorts ) * ( 1.0 - jersey ) * rbCalf( abs( vAtRest.x ) - RB_CALF, rbC.z, vLimb.w, vNeckHip.y );
  // Shade on skin is warm.
  diffuseColor.rgb *= lit * ( 1.0 - calf * vec3( 0.85, 1.0, 1.05 ) );
  rbLycra *= lit * ( 1.0 + 0.8 * shorts * ( 1.0 - vNeckHip.y ) );
  float relief = rbRelief( rbC, vAtRest.w, vNeckHip.y );
  rbSlope = ( 1.0 - arm ) * ( jersey + shorts ) * ( vec2(
    rbRelief( rbC + dFdx( rbC ), vAtRest.w + dFdx( vAtRest.w ), vNeckHip.y ), rbRelief( rbC + dFdy( rbC ), vAtRest.w + dFdy( vAtRest.w ), vNeckHip.y ) ) - relief );
  rbBare = ( 1.0 - covered ) * ( 1.0 - rbEye ) * ( 1.0 - rbLash );
}
// Leaves out the foot, which is in the shoe, and all of the lashes but their dark core.
if ( rbC.y < 0.075 || rbLash > 0.5 && dot( rbTexel, vec3( 1.0 / 3.0 ) ) > 0.35 ) discard;`;
}

/**
 * Changes the light on skin and tight cloth. Light that has been under bare skin comes back warmer. Where the light
 * from sunlit land is yellow by itself, arms and legs lose some of that colour, or they would be neon orange. Tight
 * cloth catches the light around it where it turns away, so that one sees the form of dark shorts.
 */
export const skinGlow = /* glsl */ `
vec3 rbAround = irradiance + iblIrradiance;
reflectedLight.indirectSpecular += 0.12 * rbLycra * pow( 1.0 - clamp( dot( normal, normalize( vViewPosition ) ), 0.0, 1.0 ), 2.5 ) * rbAround * RECIPROCAL_PI;
reflectedLight.indirectDiffuse *= mix( vec3( 1.0 ), vec3( 1.1, 0.95, 0.9 ), rbBare );
float rbYellow = clamp( 1.0 - rbAround.b / max( luminance( rbAround ), 0.0001 ), 0.0, 0.4 );
reflectedLight.indirectDiffuse = mix( reflectedLight.indirectDiffuse, vec3( luminance( reflectedLight.indirectDiffuse ) ), rbYellow * rbBare );
reflectedLight.directDiffuse *= mix( vec3( 1.0 ), vec3( 1.04, 0.99, 0.96 ), rbBare );`;

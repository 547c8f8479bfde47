import { roadHalfWidthM } from "../../routes/roadProfile";
import { roadImageLengthM } from "../bakes/roadImage";

/** Number of stretches of 72 m after which texture coordinates start again at 0. */
const stretches = 220;
/** Number of hollows after which their noise repeats. */
const hollows = 1021;
/**
 * Hollows per metre along the road. Their noise repeats a whole number of times until texture coordinates start again:
 * otherwise, puddles would be cut off there in a straight line.
 */
const hollowsPerM = (repeats: number) => ((repeats * hollows) / (stretches * roadImageLengthM)).toFixed(9);

/**
 * Shader code that adds wear, patches, cracks, tar, dust and water to the fine structure. Later steps read its
 * variables `roadWheel`, `roadTar`, `roadDust`, `roadWet`, `roadRain`, `roadPuddle` and `roadFilm`.
 */
export const asphaltColour = {
  declarations: /* glsl */ `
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
uniform float uRain;
uniform float uBesideM;
uniform float uRoute;

// Four numbers by chance for each 72 m of road. Routes longer than ${stretches} of them count anew.
vec4 stretchDraw( float stretch ) {
  vec4 p = fract( vec4( mod( stretch, ${stretches.toFixed(1)} ) + uRoute ) * vec4( 0.1031, 0.1030, 0.0973, 0.1099 ) );
  p += dot( p, p.wzxy + 33.33 );
  return fract( ( p.xxyz + p.yzzw ) * p.zywx );
}
// Smooth noise from 0 to 1, on a grid of size 1.
float hollowNoise( vec2 q ) {
  vec2 corner = mod( floor( q ), ${hollows.toFixed(1)} );
  vec2 f = fract( q );
  f = f * f * ( 3.0 - 2.0 * f );
  vec4 p = fract( ( corner.xxxx + vec4( 0.0, 1.0, 0.0, 1.0 ) ) * 0.1031 + uRoute );
  vec4 r = fract( ( corner.yyyy + vec4( 0.0, 0.0, 1.0, 1.0 ) ) * 0.1547 );
  vec4 h = fract( ( p + r ) * ( 43.0 * p + 57.0 * r + 33.33 ) );
  return mix( mix( h.x, h.y, f.x ), mix( h.z, h.w, f.x ), f.y );
}
vec4 stretchMacro( vec2 place, vec2 uv, vec2 dx, vec2 dy ) {
  return textureGrad( tMacro, vec2( place.x < 0.5 ? uv.x : 1.0 - uv.x, uv.y + place.y ), dx, dy );
}
// Light that a level mirror on the road shows, with the dark rows of trees or houses beside it. Each mirrored line of
// sight is followed to where it meets a row, which leaves a bright strip of sky ahead. 'view' leads to the eye.
vec3 mirrorLand( vec3 radiance, vec3 view, vec3 up, vec3 across, vec2 ripples ) {
  vec3 place = - ( vec4( view, 0.0 ) * viewMatrix ).xyz;
  vec2 ahead = place.xz / max( length( place.xz ), 0.1 );
  // Slope of the mirrored line of sight, measured from the road, however steep that is: land climbs with it.
  float rise = clamp( dot( normalize( view ), up ), 0.0, 1.0 );
  rise /= sqrt( 1.001 - rise * rise );
  float aside = dot( ahead, normalize( ( vec4( across, 0.0 ) * viewMatrix ).xz ) ) + 0.03 * ripples.x;
  float besideM = ( vRoadUv.x - 0.5 ) * ${(2 * roadHalfWidthM).toFixed(1)};
  float alongM = ( 11.0 - besideM * sign( aside ) ) / max( abs( aside ), 0.02 );
  vec2 met = cameraPosition.xz + place.xz + alongM * ahead;
  float ragged = mix( 0.65 * hollowNoise( 0.21 * met ) + 0.35 * hollowNoise( 0.6 * met ), 0.5, smoothstep( 60.0, 200.0, alongM ) );
  float highM = alongM * ( rise + 0.03 * ripples.y );
  float row = ( 1.0 - smoothstep( 0.4, 1.4, highM / ( uBesideM * ( 0.45 + 1.1 * ragged ) ) ) ) * exp( -0.006 * alongM );
  // Where one looks down steeply, water shows its ground and mirrors less.
  row *= 1.0 - 0.75 * smoothstep( 0.25, 0.9, rise );
  // Far ahead, too, land rises above the road's end. Where tall rows stand, hills or houses stand behind them.
  float land = 0.45 * ( 1.0 - smoothstep( 0.02, 0.09, rise ) );
  land = max( land, 0.5 * smoothstep( 4.0, 10.0, uBesideM ) * ( 1.0 - smoothstep( 0.15, 0.5, rise + 0.1 * ripples.y ) ) );
  return mix( radiance, dot( radiance, vec3( 0.2126, 0.7152, 0.0722 ) ) * vec3( 0.19, 0.22, 0.21 ), max( 0.82 * row, land ) );
}`,

  step: (mapPerM: string) => /* glsl */ `
// Wheels carry some rain into a tunnel.
float rain = uRain * ( 1.0 - smoothstep( 0.0, 25.0, insideTunnelM( besideTunnelWay( - vViewPosition ) ) ) );
vec3 roadDetail = smearTex( map, vMapUv, ${mapPerM} ).rgb / uDetailMean;
float fray = texture2D( tMacro, vec2( vRoadUv.x * 0.37 + 0.31, vRoadUv.y * 2.3 + uRoute ) ).g;

// Each stretch of 72 m shows the same image, moved at random and sometimes mirrored. Over its last metres, the next one
// takes over.
float stretch = floor( vRoadUv.y );
float toNext = smoothstep( 0.9, 1.0, vRoadUv.y - stretch );
vec4 draw = stretchDraw( stretch );
vec4 nextDraw = stretchDraw( stretch + 1.0 );
vec2 macroDx = dFdx( vRoadUv );
vec2 macroDy = dFdy( vRoadUv );
// Bends the edges of patches: nobody mends a road along a ruler.
vec2 macroUv = vRoadUv + vec2( 0.03, 0.004 ) * ( fray - 0.5 ) + vec2( 0.002, 0.0005 ) * ( roadDetail.g - 1.0 );
vec4 macro = stretchMacro( draw.xy, macroUv, macroDx, macroDy );
if ( toNext > 0.0 ) macro = mix( macro, stretchMacro( nextDraw.xy, macroUv, macroDx, macroDy ), toNext );
// Most stretches are hardly worn. Some have been mended often, and some are full of cracks.
vec2 age = smoothstep( vec2( 0.45, 0.2 ), vec2( 0.95, 1.0 ), mix( draw.zw, nextDraw.zw, toNext ) );
float mended = mix( 0.3, 1.0, age.x );
float cracked = mix( 0.25, 1.2, age.y ) * uCrack;

// In the image, young patches have half the traces of wheels. Where water covers a patch, or it can't be seen, the
// traces are made whole again: they must not end at its seam.
float rut = macro.r * ( 1.0 + ( 1.0 - smoothstep( 0.34, 0.4, macro.g ) ) * ( 1.0 - mended * ( 1.0 - rain ) ) );
float roadWheel = rut * uWear;
float tone = macro.g - 0.5;
tone *= mix( 1.0, uPatch * mended * ( 1.0 - 0.6 * rain ), smoothstep( 0.06, 0.12, abs( tone ) ) );
float fresh = 1.0 - smoothstep( -0.2, -0.1, tone );
float grain = 0.5 * uGrain * ( 1.0 - 0.45 * fresh ) * ( 1.0 - 0.35 * roadWheel );
vec3 road = uTint * mix( vec3( 1.0 ), roadDetail, grain );
// Tyres polish the stones: in places their tracks are a little paler than what lies between them, where oil drips.
float polished = rut * ( 0.35 + 0.65 * uWear ) * smoothstep( 0.46, 0.6, 0.7 * fray + 0.3 * macro.g );
road *= ( 1.0 + 1.8 * tone ) * mix( 1.12, 1.4, polished );
// In the sun, old asphalt is a pale and warm grey.
road *= mix( vec3( 1.45, 1.4, 1.3 ), vec3( 1.0 ), max( rain, fresh ) );

// The same cracks again, mirrored and stretched, so that the road repeats less.
float moreCracks = texture2D( tMacro, vec2( 1.0 - vRoadUv.x, vRoadUv.y * 0.4137 + 0.29 + uRoute ) ).b;
road *= 1.0 - 0.72 * max( macro.b, 0.6 * moreCracks ) * cracked;
// Wheels and frost have rubbed much of the tar off.
float tarLeft = clamp( 0.5 + 7.0 * ( fray - 0.5 ) + 0.8 * ( roadDetail.g - 1.0 ), 0.1, 1.0 );
float roadTar = macro.a * mix( uCrack, 1.0, 0.4 ) * mended * tarLeft;
road = mix( road, 0.16 * uTint, 0.7 * roadTar );

float roadDust = smoothstep( 0.8, 1.0, abs( vRoadUv.x - 0.5 ) * 2.0 + ( fray - 0.5 ) * 0.35 ) * uDustAmt;
road = mix( road, uDust * mix( vec3( 1.0 ), roadDetail, 0.6 ), roadDust );
// The edge has broken off in places, more where frost cracks the road, and earth lies there.
float broken = smoothstep( 0.0, 0.025, abs( vRoadUv.x - 0.5 ) * 2.0 - 0.975 + 0.04 * uCrack + 0.35 * ( fray - 0.5 ) + 0.035 * ( roadDetail.g - 1.0 ) );
road = mix( road, 0.55 * uDust * roadDetail, 0.85 * broken );
// A thin film of dust lies everywhere, pale where there is salt or sand.
road = mix( road, uDust * roadDetail, 0.14 * uDustAmt * ( 1.0 - 0.5 * roadWheel ) * ( 1.0 - rain ) );

float roadWet = max( uWet, rain ) * clamp( 1.5 * roadWheel + 0.12 - 2.0 * roadDust, 0.0, 1.0 );
float roadRain = rain * ( 1.0 - roadDust );
float roadPuddle = 0.0;
float roadFilm = 0.0;
if ( rain > 0.0 ) {
  // Hollows of all forms, more of them in the wheels' tracks and along the gutter. Far away they are finer than a pixel, and the road is evenly wet.
  vec2 roadM = vRoadUv * vec2( ${(2 * roadHalfWidthM).toFixed(1)}, ${roadImageLengthM.toFixed(1)} );
  float seen = 1.0 - smoothstep( 0.7, 4.0, ${roadImageLengthM.toFixed(1)} * ( abs( macroDx.y ) + abs( macroDy.y ) ) );
  float hollow = 0.62 * hollowNoise( roadM * vec2( 0.5, ${hollowsPerM(3)} ) ) + 0.38 * hollowNoise( roadM * vec2( 1.3, ${hollowsPerM(7)} ) + 0.5 ) + 0.35 * ( fray - 0.5 ) + 0.05 * ( roadDetail.g - 1.0 );
  float fromCrown = abs( vRoadUv.x - 0.5 ) * 2.0;
  float gutter = smoothstep( 0.72, 0.92, fromCrown );
  // Water runs off the crown, and off what lies between the wheels' tracks.
  float sinks = 0.36 * rut + 0.28 * gutter - 0.16 * ( 1.0 - smoothstep( 0.1, 0.3, fromCrown ) ) - 2.0 * roadDust - 0.1;
  roadPuddle = rain * mix( 0.12, smoothstep( 0.54, 0.86, hollow + sinks ), seen );
  // Around puddles the stones are soaked: darker, and their gaps full of water.
  roadFilm = rain * mix( 0.6, smoothstep( 0.2, 0.62, hollow + sinks ), seen );
}
road *= ( 1.0 - 0.38 * mix( roadWet, 0.3, roadRain ) ) * ( 1.0 - 0.3 * roadFilm );
diffuseColor.rgb *= road;`,
};

export const asphaltRoughness = /* glsl */ `
float roughnessFactor = roughness - 0.16 * roadWheel;
roughnessFactor = mix( roughnessFactor, 0.75, roadTar );
roughnessFactor = mix( roughnessFactor, 0.97, roadDust );
roughnessFactor = mix( roughnessFactor, 0.36, roadWet );
roughnessFactor = mix( roughnessFactor, 0.3, roadRain );
roughnessFactor = mix( roughnessFactor, 0.14, roadPuddle );`;

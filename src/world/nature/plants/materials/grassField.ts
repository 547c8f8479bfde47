import type { IUniform, Vector2, Vector3, Vector4 } from "three";
import { daisyMark, flowerMark } from "../shapes/flowers";
import { cutSoftly } from "./softEdges";

/**
 * Uniforms of the ground cover around the rider: how far it reaches and where it fades out, and the ground's colour
 * that it is made for.
 */
export interface GrassField {
  /**
   * In metres: radius of the ground cover, width of the zone at its end in which it fades out, and half the width in
   * which one form takes over from another.
   */
  uGrass: IUniform<Vector4>;
  /** Middle of the ground cover, from where distances count. */
  uMiddle: IUniform<Vector2>;
  /** The ground's colour that the tufts' own colours are made for. */
  uSoil: IUniform<Vector3>;
}

/**
 * `aFoot` holds the square roots of the ground's colour at a plant's foot and of its share of open sky. Instance
 * colours hold no colours: the first number decides when a plant is thinned out, and is below 0 for stones; the others
 * are the distances between which its form is shown.
 */
export const fieldDeclarations = /* glsl */ `
attribute vec4 aFoot;
uniform vec4 uGrass;
uniform vec2 uMiddle;
uniform vec3 uSoil;
uniform vec3 uCamMove;
varying float vCalm;
varying float vOpenSky;
varying vec4 vStone;`;

/**
 * Lets plants shrink, thin out and take the ground's colour with the distance, so that nobody finds the edge. What
 * passes beside the camera faster than an eye can follow takes the ground's colour, too. `ownHue` is how much of its
 * own colour a plant keeps.
 */
export const grassFieldChunk = /* glsl */ `
float ownHue = 1.0;
{
  float keep = instanceColor.x;
  vec2 bounds = instanceColor.yz;
  float away = distance( instanceMatrix[ 3 ].xz, uMiddle );
  float fade = clamp( 1.0 - away / uGrass.x, 0.0, 1.0 );
  float grown = 1.0 - smoothstep( uGrass.x - uGrass.y, uGrass.x, away );
  if ( bounds.x > 0.0 ) grown *= smoothstep( bounds.x - uGrass.z, bounds.x + uGrass.z, away );
  grown *= 1.0 - smoothstep( bounds.y - uGrass.z, bounds.y + uGrass.z, away );
  vec3 ground = aFoot.rgb * aFoot.rgb;
  vOpenSky = aFoot.a * aFoot.a;
  vCalm = 0.0;
  vStone = vec4( 0.0, 0.0, 0.0, -1.0 );
  if ( keep >= 0.0 ) {
    float left = 0.18 + 1.07 * fade * fade;
    grown *= 1.0 - smoothstep( left - 0.06, left, keep );
    float near = smoothstep( 0.0, 0.6, fade );
    float height = smoothstep( 0.0, 0.25, transformed.y );
    ownHue = height * mix( 0.35, 1.0, near );
    transformed.y *= 0.8 + 0.4 * fade;
    vec2 ahead = normalize( instanceMatrix[ 3 ].xz - cameraPosition.xz );
    vCalm = smoothstep( 0.02, 0.08, length( uCamMove.xz - dot( uCamMove.xz, ahead ) * ahead ) );
    ownHue *= 1.0 - 0.85 * vCalm;
    vec3 likeGround = clamp( ground / uSoil, 0.5, 1.6 );
    // Straw takes the colour of what stands around it: with the yellow of dry ground on top of its own, it would be orange.
    float yellow = vColor.g / max( vColor.r, 0.001 );
    ownHue *= 1.0 - 0.85 * smoothstep( 0.5, 0.62, yellow ) * ( 1.0 - smoothstep( 0.8, 1.0, yellow ) ) * smoothstep( 0.0, 0.15, likeGround.r - likeGround.g );
    // Between blades it is darker than on a lawn, and their tips catch the light that is missing there.
    vColor.rgb = mix( ground, vColor.rgb * likeGround, ownHue ) * mix( 1.0, mix( 0.62, 1.3, height ), near * ( 1.0 - vCalm ) );
    if ( aLeaf > 1.5 ) {
      // From a few metres on, flowers melt into the meadow.
      float own = ( 1.0 - 0.85 * vCalm ) * ( 1.0 - 0.6 * smoothstep( 10.0, 50.0, distance( instanceMatrix[ 3 ].xz, cameraPosition.xz ) ) );
      vColor.rgb = mix( 1.2 * ground, color, own );
      float corner = mod( aLeaf - ${flowerMark}.0, 3.0 );
      vStone = vec4( corner < 0.5 ? vec2( 0.0, 2.0 ) : vec2( corner < 1.5 ? -1.732 : 1.732, -1.0 ), own, aLeaf < ${daisyMark}.0 - 0.5 ? -5.0 : -13.0 );
      vLeaf = 0.0;
    }
  } else {
    grown *= 0.7 + 0.3 * fade;
    // Place in the pattern of stone, moved at random so that no two stones are alike.
    vStone.xyz = mat3( instanceMatrix ) * position + 3.0 * sin( instanceMatrix[ 3 ].xzx * vec3( 0.71, 0.83, 0.37 ) );
    vStone.w = smoothstep( 0.6, 0.8, 1.0 - color.b / max( color.r, 0.001 ) );
    vLeaf = 0.0;
    if ( max( color.r, color.b ) > 0.0 ) {
      // Little light gets to where a stone stands in the ground.
      vColor.rgb *= mix( 0.7, 1.0, smoothstep( 0.0, 0.05, position.y ) );
    } else {
      // Ground that has drifted against a stone runs out softly.
      vColor.rgb = ground * mix( 1.0, 0.6, smoothstep( 0.0, 0.06, position.y ) );
      vCalm = 1.42 * step( position.y, 0.0 );
      vStone.w = -1.25;
    }
  }
  transformed *= grown;
}`;

/**
 * Draws the head of a flower, soft petals around a heart, in a triangle that is twice as large. For flowers, `vStone`
 * holds the place on the head, how much of its own colour it shows, and the negative number of its petals.
 */
export const flowerChunk = /* glsl */ `
if ( vStone.w < -1.5 ) {
  float rimward = length( vStone.xy );
  float petal = sqrt( abs( cos( 0.5 * vStone.w * atan( vStone.x, vStone.y ) ) ) );
  float inside = 0.58 + 0.42 * petal - rimward;
  ${cutSoftly("inside", "fwidth( rimward )")}
  vec3 heart = diffuseColor.b < 0.4 * diffuseColor.g ? diffuseColor.rgb * vec3( 0.62, 0.42, 0.3 ) : vec3( 0.55, 0.33, 0.03 );
  diffuseColor.rgb *= mix( 0.7, 1.05, rimward ) * mix( 0.7, 1.0, petal );
  diffuseColor.rgb = mix( diffuseColor.rgb, heart, vStone.z * ( 1.0 - smoothstep( 0.16, 0.32, rimward ) ) );
}`;

/**
 * Drifted sand, marked by -1.25 in `vStone.w`. It can't be transparent where a pixel has one sample, and runs out grain
 * by grain there.
 */
export const driftChunk = /* glsl */ `
if ( uOneSample > 0.5 && vStone.w < -1.1 && vStone.w > -1.5 ) {
  if ( fract( sin( dot( floor( 50.0 * vStone.xz ), vec2( 12.9898, 78.233 ) ) ) * 43758.5453 ) > diffuseColor.a ) discard;
}`;

/**
 * Red stones have beds in two colours and joints across them, others cracks, stains and lichen. No noise: the grass
 * around them has the same shader, and would pay for it. `vStone` is a place on the stone and how red it is, below 0 on
 * all else.
 */
export const stoneChunk = /* glsl */ `
vec3 stoneDx = dFdx( vStone.xyz );
vec3 stoneDy = dFdy( vStone.xyz );
if ( vStone.w >= 0.0 ) {
  vec3 at = vStone.xyz;
  vec3 stonePixel = abs( stoneDx ) + abs( stoneDy );
  float pixelM = max( max( stonePixel.x, stonePixel.z ), stonePixel.y );
  // Faces that look up are bleached by dust and sun; each broken side has its own brightness.
  vec3 face = normalize( cross( stoneDx, stoneDy ) + vec3( 0.0, 1e-9, 0.0 ) );
  float top = smoothstep( 0.45, 0.85, face.y );
  float level = 17.0 * at.y + 1.6 * at.x + 0.7 * sin( 4.1 * at.x + 2.3 * at.z ) + 0.25 * sin( 19.0 * at.z + 13.0 * at.x );
  float beds = smoothstep( -0.35, 0.35, sin( level ) + 0.6 * sin( 2.7 * level + 1.0 ) );
  // Each bed has joints of its own.
  float bed = floor( level / 3.14159 );
  vec2 across = abs( fract( 1.7 * vec2( at.x + 0.35 * at.z, at.z - 0.35 * at.x ) + 0.06 * sin( 11.0 * at.zx ) + 0.618 * bed ) - 0.5 ) / 1.7;
  float gapM = min( min( across.x, across.y ), abs( fract( level / 3.14159 + 0.5 ) - 0.5 ) / 5.4 );
  float wideM = max( 0.012, pixelM );
  float joint = ( 1.0 - smoothstep( 0.3 * wideM, wideM, gapM ) ) * 0.012 / wideM;
  // Joints close here and there: unbroken, they would look like a tortoise's shell.
  joint *= smoothstep( -0.5, 0.4, sin( 5.3 * at.x + 2.1 * bed ) + 0.7 * sin( 7.9 * at.z + 3.7 * at.y ) );
  float grain = sin( 61.0 * at.x + 3.0 * sin( 37.0 * at.z ) ) * sin( 53.0 * at.y + 47.0 * at.z ) * ( 1.0 - smoothstep( 0.01, 0.04, pixelM ) );
  vec3 layer = mix( vec3( 0.78, 0.75, 0.8 ), vec3( 1.12, 1.18, 1.26 ), beds ) * ( 1.0 + 0.2 * grain ) * ( 1.0 - 0.55 * joint );
  layer *= mix( vec3( 0.78 + 0.16 * sin( 5.0 * face.x + 3.0 * face.z ) ), vec3( 1.12, 1.3, 1.5 ), top );
  vec3 bent = at + 0.07 * sin( 9.0 * at.yzx + 1.3 ) + 0.03 * sin( 23.0 * at.zxy );
  float stains = sin( 5.3 * bent.x + 3.1 * bent.y ) * sin( 4.7 * bent.z - 2.9 * bent.y );
  float spots = sin( 13.0 * bent.x + 7.0 * bent.y ) * sin( 12.0 * bent.z - 8.0 * bent.y );
  float lichen = smoothstep( 0.3, 0.55, 0.6 * spots + 0.5 * stains + 0.2 * grain );
  vec2 split = abs( fract( vec2( 1.5 * bent.x + 0.8 * bent.y, 1.1 * bent.z - 1.4 * bent.y + 0.5 * bent.x ) ) - 0.5 ) / 1.7;
  float crack = ( 1.0 - smoothstep( 0.2 * wideM, wideM, min( split.x, split.y ) ) ) * 0.012 / wideM * smoothstep( -0.3, 0.3, sin( 6.1 * at.x + 4.3 * at.z ) );
  vec3 weathered = mix( vec3( 0.84 + 0.2 * stains + 0.16 * grain ), vec3( 1.2, 1.22, 0.96 ), 0.65 * lichen ) * ( 1.0 - 0.65 * crack );
  diffuseColor.rgb *= mix( weathered, layer, vStone.w );
}`;

import type { IUniform } from "three";
import { clamp } from "../../../core/numbers";
import { declareWorldPlace } from "../../shaders/worldPlace";
import { bindCameraMove, smearCoreChunk } from "../../shaders/motionSmear";
import type { PatchedShader } from "../../shaders/shaderPatch";

/**
 * Greatest ratio of length to width of the ground that a pixel covers. For a longer piece, a texture filter with few
 * samples blurs both ways.
 */
const longestPixel: IUniform<number> = { value: 6 };

/** Fits the reads of photos to the renderer's greatest anisotropy. */
export const fitGroundTo = (anisotropy: number): void => {
  longestPixel.value = 0.75 * clamp(anisotropy, 2, 8);
};

/**
 * Declares functions that read photos by the place in the world, also on upright surfaces. Shader code calls
 * `startPhotos();` first, outside of every branch: all reads may then stand inside of them. Sizes are the metres that
 * one photo covers.
 */
export function declarePhotoReads(shader: PatchedShader): void {
  declareWorldPlace(shader);
  bindCameraMove(shader.uniforms);
  shader.fragment.declare(smearCoreChunk);
  shader.uniforms.uLongestPixel = longestPixel;
  shader.fragment.declare("uniform vec3 uCamMove;");
  shader.fragment.declare("uniform float uLongestPixel;");
  shader.fragment.declare(photoReads);
}

const photoReads = /* glsl */ `
vec3 photoDx;
vec3 photoDy;
vec3 photoMove;
void startPhotos() {
  photoDx = dFdx( vPlace );
  photoDy = dFdy( vPlace );
  // Shortens what a pixel covers where it is too long for the texture filter, which would blur it both ways: level
  // ground would be bald from 30 m on.
  float ratio = length( photoDy ) / max( length( photoDx ), 1e-6 );
  if ( ratio > uLongestPixel ) photoDy *= pow( uLongestPixel / ratio, 0.7 );
  photoMove = uCamMove;
}

vec4 readPlane( sampler2D tex, vec2 uv, vec2 gx, vec2 gy, vec2 move, float perM ) {
  gx *= perM;
  gy *= perM;
  smearGrads( move * perM, gx, gy );
  return textureGrad( tex, uv, gx, gy );
}
vec4 readGround( sampler2D tex, float sizeM, float shift ) {
  float perM = 1.0 / sizeM;
  return readPlane( tex, placeUv( vPlace.xz, placeOrigin.xz, perM ) + shift, photoDx.xz, photoDy.xz, photoMove.xz, perM );
}

// Weights of the three planes of triplanar mapping. Most surfaces face one way: planes that hardly count get 0, and are
// not read.
vec3 triWeights( vec3 n ) {
  vec3 w = n * n;
  w *= w;
  w = max( w - 0.04 * ( w.x + w.y + w.z ), 0.0 );
  return w / ( w.x + w.y + w.z );
}
vec4 readTri( sampler2D tex, vec3 w, float sizeM, float shift ) {
  float perM = 1.0 / sizeM;
  vec3 place = vPlace + shift;
  vec4 sum = vec4( 0.0 );
  if ( w.x > 0.0 ) sum += w.x * readPlane( tex, placeUv( place.zy, placeOrigin.zy, perM ), photoDx.zy, photoDy.zy, photoMove.zy, perM );
  if ( w.y > 0.0 ) sum += w.y * readPlane( tex, placeUv( place.xz, placeOrigin.xz, perM ), photoDx.xz, photoDy.xz, photoMove.xz, perM );
  if ( w.z > 0.0 ) sum += w.z * readPlane( tex, placeUv( place.xy, placeOrigin.xy, perM ), photoDx.xy, photoDy.xy, photoMove.xy, perM );
  return sum;
}
// Red and green of a normal map, as a change of the world's normal. Green points up the picture while v runs down it.
vec3 readTriNormal( sampler2D tex, vec3 w, float sizeM ) {
  float perM = 1.0 / sizeM;
  vec3 sum = vec3( 0.0 );
  if ( w.x > 0.0 ) {
    vec2 bump = readPlane( tex, placeUv( vPlace.zy, placeOrigin.zy, perM ), photoDx.zy, photoDy.zy, photoMove.zy, perM ).rg * 2.0 - 1.0;
    sum += w.x * vec3( 0.0, -bump.y, bump.x );
  }
  if ( w.y > 0.0 ) {
    vec2 bump = readPlane( tex, placeUv( vPlace.xz, placeOrigin.xz, perM ), photoDx.xz, photoDy.xz, photoMove.xz, perM ).rg * 2.0 - 1.0;
    sum += w.y * vec3( bump.x, 0.0, -bump.y );
  }
  if ( w.z > 0.0 ) {
    vec2 bump = readPlane( tex, placeUv( vPlace.xy, placeOrigin.xy, perM ), photoDx.xy, photoDy.xy, photoMove.xy, perM ).rg * 2.0 - 1.0;
    sum += w.z * vec3( bump.x, -bump.y, 0.0 );
  }
  return sum;
}

float photoDetail( float v, float strength ) {
  return clamp( 1.0 + ( v - 1.0 ) * strength, 0.35, 1.8 );
}
vec3 photoDetail( vec3 v, float strength ) {
  return clamp( 1.0 + ( v - 1.0 ) * strength, 0.35, 1.8 );
}`;

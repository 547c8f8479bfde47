import type { IUniform } from "three";
import { declarePhotoReads } from "../../terrain/surface/photoShader";
import type { PhotoTexturePacks } from "../../terrain/surface/photoTexturePacks";
import { masonryChunk } from "../../shaders/masonry";
import type { PatchedShader } from "../../shaders/shaderPatch";

let photos: PhotoTexturePacks | undefined;

/**
 * Sets the photos of the world that is shown, for all stone. Natural rock and rubble wear them in place of what is
 * painted, as soon as they have arrived.
 */
export function layStonePhotos(packs: PhotoTexturePacks | undefined): void {
  photos = packs;
}

const uniforms: Record<string, IUniform> = {
  tStonePhotos: {
    get value() {
      return photos?.tBuild2.value ?? null;
    },
  },
  mStonePhotos: {
    get value() {
      return photos?.mBuild2.value ?? [1, 1, 1, 1];
    },
  },
  tRockNormals: {
    get value() {
      return photos?.tTerrainNor.value ?? null;
    },
  },
  uHasStonePhotos: {
    get value() {
      return photos !== undefined && photos.tBuild2.value.image.width > 1;
    },
  },
};

const photoChunk = /* glsl */ `
uniform sampler2D tStonePhotos;
uniform vec4 mStonePhotos;
uniform sampler2D tRockNormals;
uniform bool uHasStonePhotos;
const float rockPhotoM = 4.0;
// Brightness of the photo of rock, 1 in the mean. It is laid by the place in the world, so that it runs on over all
// facets.
float rockPhoto( vec3 weights ) {
  return readTri( tStonePhotos, weights, rockPhotoM, 0.0 ).b / mStonePhotos.b;
}
// Adds the rock's grain to a normal, close by only: further away, it would glitter.
vec3 rockPhotoNormal( vec3 normal, vec3 weights ) {
  float near = 1.0 - smoothstep( 0.01, 0.06, length( abs( photoDx ) + abs( photoDy ) ) );
  return normalize( normal + 0.8 * near * ( viewMatrix * vec4( readTriNormal( tRockNormals, weights, rockPhotoM ), 0.0 ) ).xyz );
}
// Brightness of the photo of rubble, 1 in the mean. Its rows run down, so v is turned round.
float rubbleTone( vec2 uv, vec2 uvDx, vec2 uvDy ) {
  const vec2 down = vec2( 1.0, - 1.0 );
  return textureGrad( tStonePhotos, laidUv( uv * down ), uvDx * down, uvDy * down ).a / mStonePhotos.a;
}
// Brightness of the rubble, and what it rises by from one texel to the next, across and up.
vec3 rubblePhoto( vec2 uv, vec2 uvDx, vec2 uvDy ) {
  const vec2 texel = vec2( 1.0 / 512.0, 0.0 );
  float tone = rubbleTone( uv, uvDx, uvDy );
  return vec3( tone * weathering( uv ), rubbleTone( uv + texel, uvDx, uvDy ) - tone, rubbleTone( uv + texel.yx, uvDx, uvDy ) - tone );
}`;

/** Adds functions that read the photos of rock and rubble, for use once `uHasStonePhotos` is true. */
export function declareStonePhotos(shader: PatchedShader): void {
  Object.assign(shader.uniforms, uniforms);
  declarePhotoReads(shader);
  shader.fragment.declare(masonryChunk);
  shader.fragment.declare(photoChunk);
}

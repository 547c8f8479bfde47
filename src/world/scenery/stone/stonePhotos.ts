import type { IUniform } from "three";
import type { PhotoTexturePacks } from "../../terrain/surface/photoTexturePacks";
import type { PatchedShader } from "../../shaders/shaderPatch";

let photos: PhotoTexturePacks | undefined;

/** Of the world that is shown, for all stone: grown rock and rubble wear them in place of what is painted, as soon as they have arrived. */
export function layStonePhotos(packs: PhotoTexturePacks | undefined): void {
  photos = packs;
}

const uniforms: Record<string, IUniform> = {
  tStonePhotos: { get value() { return photos?.tBuild2.value ?? null; } },
  mStonePhotos: { get value() { return photos?.mBuild2.value ?? [1, 1, 1, 1]; } },
  uHasStonePhotos: { get value() { return photos !== undefined && photos.tBuild2.value.image.width > 1; } },
};

const photoChunk = /* glsl */`
uniform sampler2D tStonePhotos;
uniform vec4 mStonePhotos;
uniform bool uHasStonePhotos;
// Rock and masonry are its last two channels, and their rows run down.
float stonePhoto( vec2 uv, vec2 uvDx, vec2 uvDy ) {
  const vec2 down = vec2( 1.0, - 1.0 );
  vec2 tone = ( textureGrad( tStonePhotos, uv * down, uvDx * down, uvDy * down ) / mStonePhotos ).ba;
  return vStoneCell < 16.5 ? tone.x : tone.y;
}
// How bright the photo is, and in which directions it rises.
vec3 readStonePhoto( vec2 uv, vec2 uvDx, vec2 uvDy ) {
  const vec2 texel = vec2( 1.0 / 512.0, 0.0 );
  float tone = stonePhoto( uv, uvDx, uvDy );
  return vec3( tone, stonePhoto( uv + texel, uvDx, uvDy ) - tone, stonePhoto( uv + texel.yx, uvDx, uvDy ) - tone );
}`;

/** Adds `readStonePhoto` for those cells that have a photo, once `uHasStonePhotos`. */
export function declareStonePhotos(shader: PatchedShader): void {
  Object.assign(shader.uniforms, uniforms);
  shader.fragment.declare(photoChunk);
}

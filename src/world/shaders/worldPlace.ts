import type { PatchedShader } from "./shaderPatch";

/**
 * Tells a shader where in the world it draws. `vPlace` counts from the mesh's own origin, `placeOrigin` is where that
 * lies: far from the world's middle their sum errs by millimetres, enough for fine textures to tremble. `placeUv` adds
 * them without that loss. `vPlaceNormal` is the surface's normal along the world's axes.
 */
export function declareWorldPlace({ vertex, fragment }: PatchedShader): void {
  vertex.declare(varyings);
  vertex.after("#include <project_vertex>", placeVertex);
  fragment.declare(varyings);
  fragment.declare(placeChunk);
}

const varyings = /* glsl */ `
varying vec3 vPlace;
varying vec3 vPlaceNormal;`;

const placeVertex = /* glsl */ `
{
  vec4 place = vec4( transformed, 1.0 );
  #ifdef USE_BATCHING
    place = batchingMatrix * place;
  #endif
  #ifdef USE_INSTANCING
    place = instanceMatrix * place;
  #endif
  vPlace = mat3( modelMatrix ) * place.xyz;
  vPlaceNormal = inverseTransformDirection( transformedNormal, viewMatrix );
}`;

const placeChunk = /* glsl */ `
uniform mat4 modelMatrix;
#define placeOrigin ( modelMatrix[ 3 ].xyz )
vec2 placeUv( vec2 place, vec2 origin, float perM ) {
  return place * perM + fract( origin * perM );
}`;

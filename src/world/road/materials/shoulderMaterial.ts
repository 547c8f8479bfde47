import {
  CustomBlending,
  DataTexture,
  type IUniform,
  MeshStandardMaterial,
  OneFactor,
  OneMinusSrcAlphaFactor,
  SrcAlphaFactor,
  type Texture,
} from "three";
import { declareSurfaceSmear } from "../../shaders/motionSmear";
import { materialPatch } from "../../shaders/shaderPatch";
import { declareWorldPlace } from "../../shaders/worldPlace";

export interface ShoulderUniforms {
  /** Mean brightness of the map. */
  uMean: IUniform<number>;
}

const declarations = /* glsl */ `
varying float vEdge;
uniform float uMean;
float spotHash( vec2 corner ) {
  return fract( sin( dot( corner, vec2( 127.1, 311.7 ) ) ) * 43758.5453 );
}
float spots( vec2 q ) {
  vec2 corner = floor( q );
  vec2 f = fract( q );
  f = f * f * ( 3.0 - 2.0 * f );
  return mix( mix( spotHash( corner ), spotHash( corner + vec2( 1.0, 0.0 ) ), f.x ),
    mix( spotHash( corner + vec2( 0.0, 1.0 ) ), spotHash( corner + vec2( 1.0, 1.0 ) ), f.x ), f.y );
}`;

const edges = /* glsl */ `
#ifdef USE_MAP
{
  vec2 place = vPlace.xz;
  vec2 origin = placeOrigin.xz;
  vec2 moved = uCamMove.xz;

  // A second read of the map in other places and another direction, so that it repeats less.
  vec2 turned = placeUv( vec2( place.y, -place.x ), vec2( origin.y, -origin.x ), 0.61 ) + 0.37;
  vec3 other = smearTex2( map, turned, vec2( moved.y, -moved.x ) * 0.61 ).rgb;
  float otherShare = smoothstep( 0.3, 0.7, spots( ( place + origin ) / 9.0 ) );
  diffuseColor.rgb *= mix( vec3( 1.0 ), other / max( sampledDiffuseColor.rgb, 0.02 ), otherShare );

  float coarse = smearTex2( map, placeUv( place, origin, 0.53 ), moved * 0.53 ).g;
  float fine = smearTex2( map, placeUv( place, origin, 1.9 ) + 0.37, moved * 1.9 ).r;
  float blades = clamp( ( ( 0.55 * coarse + 0.45 * fine ) / ( 2.0 * uMean ) - 0.5 ) * 3.0 + 0.5, 0.0, 1.0 );
  // The ground below shows through between tufts, and alone at the outer edge.
  diffuseColor.a *= 1.0 - smoothstep( 0.3, 0.8, vEdge + ( blades - 0.5 ) * 2.4 * vEdge * ( 1.0 - vEdge ) );
}
#endif`;

const addShoulder = materialPatch<ShoulderUniforms>("road shoulder", {
  key: "tw-shoulder",
  edit(shader, uniforms) {
    const { vertex, fragment } = shader;
    Object.assign(shader.uniforms, uniforms);
    declareSurfaceSmear(shader);
    declareWorldPlace(shader);
    vertex.declare("attribute float aEdge;\nvarying float vEdge;");
    vertex.after("#include <uv_vertex>", "vEdge = aEdge;");
    fragment.declare(declarations);
    fragment.replace("texture2D( map, vMapUv )", "smearSurf( map, vMapUv )");
    fragment.replace("texture2D( normalMap, vNormalMapUv )", "smearSurf( normalMap, vNormalMapUv )");
    fragment.after("#include <map_fragment>", edges);
  },
  samples: () => [shoulderMaterial(new DataTexture(new Uint8Array(4)), { uMean: { value: 0.2 } })],
});

/**
 * Makes the material of the strip beside the asphalt, which fades out over the ground below it. The vertex attribute
 * `aEdge` grows from 0 at the asphalt to 1 at the outer edge. Though it blends, it is drawn among the opaque things,
 * which are sorted by the age of their materials: those of the ground must be made first.
 */
export function shoulderMaterial(map: Texture, uniforms: ShoulderUniforms): MeshStandardMaterial {
  return addShoulder(
    new MeshStandardMaterial({
      map,
      roughness: 1,
      polygonOffset: true,
      polygonOffsetFactor: -1,
      polygonOffsetUnits: -1,
      blending: CustomBlending,
      blendSrc: SrcAlphaFactor,
      blendDst: OneMinusSrcAlphaFactor,
      blendSrcAlpha: OneFactor,
      blendDstAlpha: OneMinusSrcAlphaFactor,
    }),
    uniforms,
  );
}

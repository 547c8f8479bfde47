import { Color, DataTexture, type IUniform, MeshStandardMaterial, type Texture } from "three";
import { declareSurfaceSmear, smearFrames } from "../../motionSmear";
import { materialPatch } from "../../shaderPatch";
import { declareWorldPlace } from "../../worldPlace";

/** What grows and lies at the outer edge. */
export interface ShoulderUniforms {
  uGrass: IUniform<Color>;
  uEdgeRock: IUniform<Color>;
  uEdgeSand: IUniform<Color>;
  uEdgeSnow: IUniform<Color>;
  /** Mean brightness of the map. */
  uMean: IUniform<number>;
}

export function shoulderUniforms(): ShoulderUniforms {
  return {
    uGrass: { value: new Color(0x6EA24C) },
    uEdgeRock: { value: new Color(0x8A8780) },
    uEdgeSand: { value: new Color(0xC8B48A) },
    uEdgeSnow: { value: new Color(0xDFE4EA) },
    uMean: { value: 0.2 },
  };
}

const declarations = /* glsl */`
varying float vEdge;
varying vec3 vEdgeMix;
uniform vec3 uGrass;
uniform vec3 uEdgeRock;
uniform vec3 uEdgeSand;
uniform vec3 uEdgeSnow;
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

const edges = /* glsl */`
#ifdef USE_MAP
{
  vec2 place = vPlace.xz;
  vec2 origin = placeOrigin.xz;
  vec2 moved = uCamMove.xz * ${smearFrames.toFixed(1)};

  // A second read of the map in other places and another direction, so that it repeats less.
  vec2 turned = placeUv( vec2( place.y, -place.x ), vec2( origin.y, -origin.x ), 0.61 ) + 0.37;
  vec3 other = smearTex2( map, turned, vec2( moved.y, -moved.x ) * 0.61 ).rgb;
  float otherShare = smoothstep( 0.3, 0.7, spots( ( place + origin ) / 9.0 ) );
  diffuseColor.rgb *= mix( vec3( 1.0 ), other / max( sampledDiffuseColor.rgb, 0.02 ), otherShare );

  float coarse = smearTex2( map, placeUv( place, origin, 0.53 ), moved * 0.53 ).g;
  float fine = smearTex2( map, placeUv( place, origin, 1.9 ) + 0.37, moved * 1.9 ).r;
  float blades = clamp( ( ( 0.55 * coarse + 0.45 * fine ) / ( 2.0 * uMean ) - 0.5 ) * 3.0 + 0.5, 0.0, 1.0 );
  vec3 edge = mix( mix( mix( uGrass, uEdgeSand, vEdgeMix.y ), uEdgeRock, vEdgeMix.x ), uEdgeSnow, vEdgeMix.z );
  diffuseColor.rgb = mix( diffuseColor.rgb, edge * ( 0.45 + 0.75 * blades ), smoothstep( 0.55, 0.72, vEdge + ( blades - 0.5 ) * 0.55 ) );
}
#endif`;

const addShoulder = materialPatch<ShoulderUniforms>("road shoulder", {
  key: "tw-shoulder",
  edit(shader, uniforms) {
    const { vertex, fragment } = shader;
    Object.assign(shader.uniforms, uniforms);
    declareSurfaceSmear(shader);
    declareWorldPlace(shader);
    vertex.declare("attribute float aEdge;\nattribute vec3 aEdgeMix;\nvarying float vEdge;\nvarying vec3 vEdgeMix;");
    vertex.after("#include <uv_vertex>", "vEdge = aEdge;\nvEdgeMix = aEdgeMix;");
    fragment.declare(declarations);
    fragment.replace("texture2D( map, vMapUv )", "smearSurf( map, vMapUv )");
    fragment.replace("texture2D( normalMap, vNormalMapUv )", "smearSurf( normalMap, vNormalMapUv )");
    fragment.after("#include <map_fragment>", edges);
  },
  samples: () => [shoulderMaterial(new DataTexture(new Uint8Array(4)), shoulderUniforms())],
});

/**
 * The strip beside the asphalt. Its vertices tell how far out they lie (`aEdge`, from 0 at the asphalt to 1) and how much rock, sand and
 * snow lies beside them (`aEdgeMix`).
 */
export function shoulderMaterial(map: Texture, uniforms: ShoulderUniforms): MeshStandardMaterial {
  return addShoulder(new MeshStandardMaterial({ map, roughness: 1, polygonOffset: true, polygonOffsetFactor: -1, polygonOffsetUnits: -1 }), uniforms);
}

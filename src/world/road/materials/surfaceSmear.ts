import { DataTexture, type IUniform, MeshStandardMaterial, type Texture } from "three";
import { declareRoadSmear, declareSurfaceSmear } from "../../shaders/motionSmear";
import { masonryChunk } from "../../shaders/masonry";
import { materialPatch } from "../../shaders/shaderPatch";

export const bothMaps = () =>
  new MeshStandardMaterial({ map: new DataTexture(new Uint8Array(4)), normalMap: new DataTexture(new Uint8Array(4)) });

interface SurfaceSmear {
  key: string;
  /**
   * Whether the maps are photos of masonry, whose pieces are laid in a random order. Drawn maps have no such pieces.
   */
  isLaid: IUniform<boolean>;
}

const layMasonry = /* glsl */ `
uniform bool uIsLaid;
vec4 readWall( sampler2D tex, vec2 uv ) {
  vec2 gx = dFdx( uv );
  vec2 gy = dFdy( uv );
  smearGrads( smearUv( gx, gy ), gx, gy );
  return textureGrad( tex, uIsLaid ? laidUv( uv ) : uv, gx, gy );
}`;

const blurByCamera = materialPatch<SurfaceSmear>("surface smear", {
  key: ({ key }) => `tw-surface-${key}`,
  edit(shader, { isLaid }) {
    declareSurfaceSmear(shader);
    shader.uniforms.uIsLaid = isLaid;
    shader.fragment.declare(masonryChunk);
    shader.fragment.declare(layMasonry);
    shader.fragment.replace("texture2D( map, vMapUv )", "readWall( map, vMapUv )");
    shader.fragment.replace("texture2D( normalMap, vNormalMapUv )", "readWall( normalMap, vNormalMapUv )");
    shader.vertex.declare("attribute vec3 aStain;\nvarying vec3 vStain;");
    shader.vertex.after("#include <uv_vertex>", "vStain = aStain;");
    shader.fragment.declare("varying vec3 vStain;");
    shader.fragment.after("#include <map_fragment>", "diffuseColor.rgb *= ( 1.0 + vStain ) * weathering( vMapUv );");
  },
  samples: (apply) => [apply(bothMaps(), { key: "stone", isLaid: { value: true } })],
});

/**
 * Shows stones on a thing that the camera passes, blurred by the camera's motion whichever way the thing stands. The
 * vertex attribute `aStain`, if there is one, makes its colour brighter by that share, or darker where it is negative.
 */
export function addSurfaceSmear<M extends MeshStandardMaterial>(material: M, key: string): M {
  // Photos are known by their normal maps, whose green points the other way.
  return blurByCamera(material, {
    key,
    isLaid: {
      get value() {
        return material.normalScale.y < 0;
      },
    },
  });
}

interface StoneSmear {
  smear: IUniform<number>;
  mapPerM: number;
  normalPerM: number;
  isAlongU: boolean;
}

const blurAlongRoad = materialPatch<StoneSmear>("stone smear", {
  key: ({ mapPerM, normalPerM, isAlongU }) =>
    `tw-stone-${mapPerM.toFixed(6)}-${normalPerM.toFixed(6)}-${isAlongU ? "u" : "v"}`,
  edit(shader, { smear, mapPerM, normalPerM, isAlongU }) {
    declareRoadSmear(shader, smear);
    const along = (perM: number) =>
      isAlongU ? `vec2( uSmearM * ${perM.toFixed(6)}, 0.0 )` : `vec2( 0.0, uSmearM * ${perM.toFixed(6)} )`;
    shader.fragment.replace("texture2D( map, vMapUv )", `smearTex2( map, vMapUv, ${along(mapPerM)} )`);
    shader.fragment.replace(
      "texture2D( normalMap, vNormalMapUv )",
      `smearTex2( normalMap, vNormalMapUv, ${along(normalPerM)} )`,
    );
  },
  samples: () => [false, true].map((isAlongU) => addStoneSmear(bothMaps(), { value: 0 }, 2.4, isAlongU)),
});

/**
 * Blurs paving along the road, where v, or u, grows by 1 in `unitM` metres. Has to be applied again after the textures
 * were replaced.
 */
export function addStoneSmear<M extends MeshStandardMaterial>(
  material: M,
  smear: IUniform<number>,
  unitM: number,
  isAlongU = false,
): M {
  const perM = (texture: Texture | null) => (texture?.repeat[isAlongU ? "x" : "y"] ?? 1) / unitM;
  return blurAlongRoad(material, {
    smear,
    mapPerM: perM(material.map),
    normalPerM: perM(material.normalMap),
    isAlongU,
  });
}

import { DataTexture, type IUniform, MeshStandardMaterial } from "three";
import { declareRoadSmear, declareSurfaceSmear } from "../../shaders/motionSmear";
import { masonryChunk } from "../../shaders/masonry";
import { materialPatch } from "../../shaders/shaderPatch";

export const bothMaps = () => new MeshStandardMaterial({ map: new DataTexture(new Uint8Array(4)), normalMap: new DataTexture(new Uint8Array(4)) });

interface SurfaceSmear {
  key: string;
  /** Whether the maps are photos of masonry: the drawn ones are no pieces to lay. */
  isLaid: IUniform<boolean>;
}

const layMasonry = /* glsl */`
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

/** Lays stones on a thing that the camera passes, and blurs them, whichever way it stands. Where it has `aStain`, its colour changes by so much of itself. */
export function addSurfaceSmear<M extends MeshStandardMaterial>(material: M, key: string): M {
  // Photos bring normals whose green points the other way.
  return blurByCamera(material, { key, isLaid: { get value() { return material.normalScale.y < 0; } } });
}

interface StoneSmear {
  smear: IUniform<number>;
  mapPerM: number;
  normalPerM: number;
}

const blurAlongRoad = materialPatch<StoneSmear>("stone smear", {
  key: ({ mapPerM, normalPerM }) => `tw-stone-${mapPerM.toFixed(6)}-${normalPerM.toFixed(6)}`,
  edit(shader, { smear, mapPerM, normalPerM }) {
    declareRoadSmear(shader, smear);
    shader.fragment.replace("texture2D( map, vMapUv )", `smearTex( map, vMapUv, ${mapPerM.toFixed(6)} )`);
    shader.fragment.replace("texture2D( normalMap, vNormalMapUv )", `smearTex( normalMap, vNormalMapUv, ${normalPerM.toFixed(6)} )`);
  },
  samples: () => [addStoneSmear(bothMaps(), { value: 0 }, 2.4)],
});

/** Blurs paving along the road, where v grows by 1 in `unitM` metres. Again after its textures were replaced by others. */
export function addStoneSmear<M extends MeshStandardMaterial>(material: M, smear: IUniform<number>, unitM: number): M {
  return blurAlongRoad(material, { smear, mapPerM: (material.map?.repeat.y ?? 1) / unitM, normalPerM: (material.normalMap?.repeat.y ?? 1) / unitM });
}

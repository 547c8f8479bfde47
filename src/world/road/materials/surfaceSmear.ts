import { DataTexture, type IUniform, MeshStandardMaterial } from "three";
import { declareRoadSmear, declareSurfaceSmear } from "../../shaders/motionSmear";
import { materialPatch } from "../../shaders/shaderPatch";

export const bothMaps = () => new MeshStandardMaterial({ map: new DataTexture(new Uint8Array(4)), normalMap: new DataTexture(new Uint8Array(4)) });

const blurByCamera = materialPatch<string>("surface smear", {
  key: (key) => `tw-surface-${key}`,
  edit(shader) {
    declareSurfaceSmear(shader);
    shader.fragment.replace("texture2D( map, vMapUv )", "smearSurf( map, vMapUv )");
    shader.fragment.replace("texture2D( normalMap, vNormalMapUv )", "smearSurf( normalMap, vNormalMapUv )");
    shader.vertex.declare("attribute vec3 aStain;\nvarying vec3 vStain;");
    shader.vertex.after("#include <uv_vertex>", "vStain = aStain;");
    shader.fragment.declare("varying vec3 vStain;");
    shader.fragment.after("#include <map_fragment>", "diffuseColor.rgb *= 1.0 + vStain;");
  },
  samples: (apply) => [apply(bothMaps(), "stone")],
});

/** Blurs the textures of a thing that the camera passes, whichever way it stands. Where it has `aStain`, its colour changes by so much of itself. */
export function addSurfaceSmear<M extends MeshStandardMaterial>(material: M, key: string): M {
  return blurByCamera(material, key);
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

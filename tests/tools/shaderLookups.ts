import type { Material, Mesh, Object3D } from "three";

/**
 * Counts how often three.js looks for the shader programs of the materials in a scene, including those for shadows.
 * Once all has been drawn, it shouldn't any more: each time it builds a list of a hundred properties, and a material
 * that two kinds of meshes share would cause that in every frame.
 */
export function shaderLookups(scene: Object3D): () => number {
  const materials = new Set<Material>();
  scene.traverse((object) => {
    const { material, customDepthMaterial } = object as Partial<Mesh>;
    for (const each of [material, customDepthMaterial].flat()) if (each) materials.add(each);
  });
  let lookups = 0;
  for (const material of materials) {
    const keyOf = material.customProgramCacheKey.bind(material);
    material.customProgramCacheKey = () => {
      lookups++;
      return keyOf();
    };
  }
  return () => lookups;
}

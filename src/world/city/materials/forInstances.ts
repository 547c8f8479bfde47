import type { Material } from "three";
import { clonePatched } from "../../shaders/shaderPatch";

const copies = new WeakMap<Material, Material>();

/**
 * Returns a copy of a material for instanced meshes, freed together with it. One material that draws both kinds of
 * meshes would change its shader several times in each frame, and leave kilobytes of garbage each time.
 */
export function forInstances<M extends Material>(material: M): M {
  const known = copies.get(material) as M | undefined;
  if (known) return known;
  const copy = clonePatched(material);
  copies.set(material, copy);
  material.addEventListener("dispose", () => {
    copies.delete(material);
    copy.dispose();
  });
  return copy;
}

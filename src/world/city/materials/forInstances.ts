import type { Material } from "three";
import { clonePatched } from "../../shaders/shaderPatch";

const copies = new WeakMap<Material, Material>();

/**
 * The same material for instanced meshes, freed together with it. One that draws both kinds changes its shader several times in each frame, and leaves
 * kilobytes of garbage each time.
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

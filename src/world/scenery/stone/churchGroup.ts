import { Group, Mesh, type MeshStandardMaterial } from "three";
import type { Steps } from "../../../core/steps";
import { churchMaterialSet } from "./churchMaterials";
import type { StoneMeshBuilder } from "./stoneMeshBuilder";

/**
 * Makes one mesh of the masonry and, if there is any, one of the tracery. `stone` replaces the churches' own material.
 */
export function* churchGroup(
  name: string,
  masonry: StoneMeshBuilder,
  tracery?: StoneMeshBuilder,
  stone?: MeshStandardMaterial,
): Steps<Group> {
  const group = new Group();
  group.name = name;
  const add = function* (
    part: string,
    builder: StoneMeshBuilder | undefined,
    material: () => MeshStandardMaterial,
  ): Steps {
    if (!builder?.triangles) return;
    const mesh = new Mesh(yield* builder.geometrySteps(), material());
    group.add(Object.assign(mesh, { name: `${name}-${part}`, castShadow: true, receiveShadow: true }));
  };
  yield* add("stein", masonry, () => stone ?? churchMaterialSet().stone);
  yield* add("masswerk", tracery, () => churchMaterialSet().openwork);
  return group;
}

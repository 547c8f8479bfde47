import { Group, Mesh, type MeshStandardMaterial } from "three";
import { churchMaterialSet } from "./churchMaterials";
import type { StoneMeshBuilder } from "./stoneMeshBuilder";

/** What was built, as one mesh for each material. `stone` may be another than that of churches. */
export function churchGroup(name: string, masonry: StoneMeshBuilder, tracery?: StoneMeshBuilder, stone?: MeshStandardMaterial): Group {
  const group = new Group();
  group.name = name;
  const add = (part: string, builder: StoneMeshBuilder | undefined, material: () => MeshStandardMaterial) => {
    if (!builder?.triangles) return;
    const mesh = new Mesh(builder.toGeometry(), material());
    group.add(Object.assign(mesh, { name: `${name}-${part}`, castShadow: true, receiveShadow: true }));
  };
  add("stein", masonry, () => stone ?? churchMaterialSet().stone);
  add("masswerk", tracery, () => churchMaterialSet().openwork);
  return group;
}

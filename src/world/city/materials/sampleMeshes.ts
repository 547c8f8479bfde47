import { BoxGeometry, BufferAttribute, Color, Group, InstancedMesh, type Material, Matrix4, Mesh } from "three";
import type { Disposer } from "../../../core/disposer";
import { forInstances } from "./forInstances";

interface Samples {
  single: readonly Material[];
  /** Materials of instanced meshes: those in `coloured` have a colour for each instance, those in `many` don't. */
  many: readonly Material[];
  coloured: readonly Material[];
}

/**
 * Makes hidden meshes with all materials, so that their shaders are compiled with the world's: no frame waits when the
 * first tram or the first bridge comes along.
 */
export function sampleMeshes({ single, many, coloured }: Samples, owned: Disposer): Group {
  const group = new Group();
  group.name = "city-sample";
  group.visible = false;
  const box = owned.own(new BoxGeometry().toNonIndexed());
  const { count } = box.attributes.position;
  box.setAttribute("color", new BufferAttribute(new Float32Array(3 * count), 3));
  for (const name of ["aCell", "aTile"]) box.setAttribute(name, new BufferAttribute(new Float32Array(2 * count), 2));
  group.add(...single.map((material) => new Mesh(box, material)));
  for (const material of [...many, ...coloured]) {
    const mesh = owned.own(new InstancedMesh(box, forInstances(material), 1));
    mesh.setMatrixAt(0, new Matrix4());
    if (coloured.includes(material)) mesh.setColorAt(0, new Color());
    group.add(mesh);
  }
  for (const mesh of group.children) Object.assign(mesh, { castShadow: true, receiveShadow: true });
  return group;
}

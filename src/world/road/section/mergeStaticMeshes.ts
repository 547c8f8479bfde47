import { type BufferGeometry, type Group, InstancedMesh, type Material, Mesh } from "three";
import type { Steps } from "../../../core/steps";
import { joinSteps } from "../../mesh/joinGeometries";

/**
 * Joins the group's own meshes that look alike and never move, so that each look is drawn in one call. `geometries` are
 * those that the caller will dispose of; it is kept up to date.
 */
export function* mergeStaticMeshes(group: Group, geometries: Set<BufferGeometry>): Steps {
  const looks = new Map<string, Mesh<BufferGeometry, Material>[]>();
  for (const mesh of group.children.filter(isStatic)) {
    const look = lookOf(mesh);
    const alike = looks.get(look);
    if (alike) alike.push(mesh);
    else looks.set(look, [mesh]);
  }
  for (const alike of looks.values()) {
    if (alike.length < 2) continue;
    const merged = yield* joinSteps(alike.map(({ geometry }) => geometry));
    if (!merged) continue;
    geometries.add(merged);
    const mesh = fixedMesh(merged, alike[0].material);
    mesh.castShadow = alike[0].castShadow;
    mesh.receiveShadow = alike[0].receiveShadow;
    for (const part of alike) {
      group.remove(part);
      part.geometry.dispose();
      geometries.delete(part.geometry);
    }
    group.add(mesh);
    yield;
  }
}

export function fixedMesh(geometry: BufferGeometry, material: Material): Mesh<BufferGeometry, Material> {
  const mesh = new Mesh(geometry, material);
  mesh.matrixAutoUpdate = false;
  return mesh;
}

function isStatic(object: object): object is Mesh<BufferGeometry, Material> {
  return (
    object instanceof Mesh &&
    !(object instanceof InstancedMesh) &&
    !Array.isArray(object.material) &&
    !object.matrixAutoUpdate
  );
}

function lookOf({ geometry, material, castShadow }: Mesh<BufferGeometry, Material>): string {
  return [material.uuid, ...Object.keys(geometry.attributes).sort(), geometry.index !== null, castShadow].join();
}

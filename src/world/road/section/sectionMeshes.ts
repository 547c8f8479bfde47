import { type BufferGeometry, Group, InstancedMesh, type Material, type Matrix4 } from "three";
import type { Steps } from "../../../core/steps";
import { fixedMesh, mergeStaticMeshes } from "./mergeStaticMeshes";
import type { SectionStart } from "./extrude";

/** What stands of a section's road. Its materials belong to the kit. */
export interface RoadPiece {
  group: Group;
  dispose(): void;
}

/** Gathers the meshes of one section while it is built. */
export class SectionMeshes implements RoadPiece {
  readonly group = new Group();
  readonly #geometries = new Set<BufferGeometry>();
  readonly #instanced: InstancedMesh[] = [];

  constructor({ x, z }: SectionStart) {
    this.group.name = "road";
    this.group.position.set(x, 0, z);
    this.group.updateMatrix();
    this.group.matrixAutoUpdate = false;
  }

  /** Takes the geometry over. Its vertices count from the section's start. */
  add(geometry: BufferGeometry, material: Material, castShadow = true): void {
    this.#geometries.add(geometry);
    const mesh = fixedMesh(geometry, material);
    mesh.castShadow = castShadow;
    mesh.receiveShadow = true;
    this.group.add(mesh);
  }

  /** Many of one shape, which stays the kit's. */
  addMany(shape: BufferGeometry, material: Material, places: readonly Matrix4[], castShadow = true): InstancedMesh | undefined {
    if (places.length === 0) return undefined;
    const mesh = new InstancedMesh(shape, material, places.length);
    places.forEach((place, i) => mesh.setMatrixAt(i, place));
    mesh.matrixAutoUpdate = false;
    mesh.castShadow = castShadow;
    mesh.receiveShadow = true;
    mesh.computeBoundingSphere();
    this.#instanced.push(mesh);
    this.group.add(mesh);
    return mesh;
  }

  merge(): Steps {
    return mergeStaticMeshes(this.group, this.#geometries);
  }

  dispose(): void {
    for (const geometry of this.#geometries) geometry.dispose();
    for (const mesh of this.#instanced) mesh.dispose();
    this.#geometries.clear();
    this.#instanced.length = 0;
    this.group.clear();
  }
}

import {
  type BufferGeometry,
  FrontSide,
  Group,
  InstancedMesh,
  type Material,
  type Matrix4,
  type Mesh,
  type Object3D,
} from "three";
import type { Steps } from "../../../core/steps";
import { unmirroredLayer } from "../../shaders/mirrors";
import { fixedMesh, mergeStaticMeshes } from "./mergeStaticMeshes";
import type { SectionStart } from "./extrude";

/** Least upward part of the normals of a mesh that counts as flat: that of a verge. */
const steepestY = 0.8;

/** The road of a section, as far as it has been built. Its materials belong to the kit. */
export interface RoadPiece {
  group: Group;
  /** Parts that nobody sees from afar. */
  small: readonly Object3D[];
  dispose(): void;
}

/** Gathers the meshes of one section while it is built. */
export class SectionMeshes implements RoadPiece {
  readonly group = new Group();
  small: readonly Object3D[] = [];
  readonly #geometries = new Set<BufferGeometry>();
  readonly #instanced: InstancedMesh[] = [];

  constructor({ x, z }: SectionStart) {
    this.group.name = "road";
    this.group.position.set(x, 0, z);
    this.group.updateMatrix();
    this.group.matrixAutoUpdate = false;
  }

  /** Adds a mesh, and takes over its geometry. The vertices count from the section's start. */
  add(geometry: BufferGeometry, material: Material, castShadow = true): void {
    this.#geometries.add(geometry);
    const mesh = fixedMesh(geometry, material);
    mesh.castShadow = castShadow;
    mesh.receiveShadow = true;
    this.group.add(mesh);
  }

  /** Adds many things of one shape, which still belongs to the kit. */
  addMany(
    shape: BufferGeometry,
    material: Material,
    places: readonly Matrix4[],
    castShadow = true,
  ): InstancedMesh | undefined {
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

  /** Joins the meshes that look alike. `small` are the materials of parts that are only seen near by. */
  *merge(small: readonly Material[] = []): Steps {
    yield* mergeStaticMeshes(this.group, this.#geometries);
    this.small = this.group.children.filter((mesh) => small.includes((mesh as Mesh).material as Material));
    for (const mesh of this.group.children) {
      if (this.#geometries.has((mesh as Mesh).geometry) && isFlat(mesh as Mesh)) mesh.layers.set(unmirroredLayer);
    }
  }

  dispose(): void {
    for (const geometry of this.#geometries) geometry.dispose();
    for (const mesh of this.#instanced) mesh.dispose();
    this.#geometries.clear();
    this.#instanced.length = 0;
    this.group.clear();
    this.small = [];
  }
}

/** Whether all faces of a mesh look up. From below, nobody sees them, so water doesn't mirror them. */
function isFlat({
  geometry: {
    attributes: { normal },
  },
  material,
}: Mesh): boolean {
  if (!normal || (material as Material).side !== FrontSide) return false;
  for (let i = 0; i < normal.count; i++) if (normal.getY(i) < steepestY) return false;
  return true;
}

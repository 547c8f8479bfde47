import { type Color, Group, InstancedMesh, type Material, Matrix4, Mesh, Quaternion, Vector3 } from "three";
import { Disposer } from "../../../core/disposer";
import { type Steps, whole } from "../../../core/steps";
import { forInstances } from "../materials/forInstances";
import type { ColorMeshBuilder } from "./colorMeshBuilder";
import type { FacetMeshBuilder } from "./facetMeshBuilder";

/** A finished model. Disposing of it frees its geometries; materials belong to whoever gave them. */
export interface FacetModel {
  group: Group;
  triangles: number;
  dispose: () => void;
}

interface MeshOptions {
  /** Whether it has places on the material's texture. */
  uv?: boolean;
  /** Whether it throws shadows. */
  schatten?: boolean;
  /** Whether it shows shadows of other things. */
  empfang?: boolean;
}

/** Collects what was built as one group of meshes. */
export class FacetModelAssembler {
  readonly group = new Group();
  triangles = 0;
  readonly #owned = new Disposer();

  constructor(name: string) {
    this.group.name = name;
  }

  /** Adds a mesh of what was built. Undefined when nothing was. */
  netz(name: string, builder: FacetMeshBuilder, material: Material, options?: MeshOptions): Mesh | undefined {
    return whole(this.netSteps(name, builder, material, options));
  }

  /** Does the work of `netz` a little at a time, for long bridges. */
  *netSteps(
    name: string,
    builder: FacetMeshBuilder,
    material: Material,
    { uv = false, schatten = true, empfang = true }: MeshOptions = {},
  ): Steps<Mesh | undefined> {
    if (builder.leer) return undefined;
    this.triangles += builder.dreiecke;
    const mesh = new Mesh(this.#owned.own(yield* builder.geometrySteps(uv)), material);
    this.group.add(Object.assign(mesh, { name, castShadow: schatten, receiveShadow: empfang }));
    return mesh;
  }

  /** Adds paving, as streets have it. */
  boden(name: string, builder: ColorMeshBuilder, material: Material): void {
    this.triangles += builder.triangles;
    this.group.add(
      Object.assign(new Mesh(this.#owned.own(builder.toGeometry(true)), material), { name, receiveShadow: true }),
    );
  }

  /** Adds a mesh with one instance for each matrix. Undefined when nothing was built, or when there are no matrices. */
  instanzen(
    name: string,
    builder: FacetMeshBuilder,
    material: Material,
    matrices: readonly Matrix4[],
    colours?: readonly Color[] | null,
  ): InstancedMesh | undefined {
    if (builder.leer || matrices.length === 0) return undefined;
    this.triangles += builder.dreiecke * matrices.length;
    const mesh = this.#owned.own(
      new InstancedMesh(this.#owned.own(builder.geometrie()), forInstances(material), matrices.length),
    );
    matrices.forEach((matrix, i) => mesh.setMatrixAt(i, matrix));
    colours?.forEach((colour, i) => mesh.setColorAt(i, colour));
    mesh.computeBoundingBox();
    mesh.computeBoundingSphere();
    this.group.add(Object.assign(mesh, { name, castShadow: true, receiveShadow: true }));
    return mesh;
  }

  fertig(): FacetModel {
    return { group: this.group, triangles: this.triangles, dispose: () => this.#owned.dispose() };
  }
}

const upright = new Vector3(0, 1, 0);

export function yawMatrix(x: number, y: number, z: number, yaw = 0, scale = 1, scaleY = scale): Matrix4 {
  return new Matrix4().compose(
    new Vector3(x, y, z),
    new Quaternion().setFromAxisAngle(upright, yaw),
    new Vector3(scale, scaleY, scale),
  );
}

import { Group, InstancedMesh, LOD, type Material, Matrix4, Mesh, type Object3D, Quaternion, Vector3 } from "three";
import type { Steps } from "../../../core/steps";
import type { SightData } from "../../landscape/buildSite";
import { forInstances } from "../materials/forInstances";
import { modernMaterials } from "../materials/modernMaterials";
import type { AtlasMeshBuilder } from "./atlasMeshBuilder";

export type DetailLevel = "high" | "low";

const upright = new Vector3(0, 1, 0);

/** Makes a mesh of what was built. Undefined when nothing was. */
export function builderMesh(
  name: string,
  builder: AtlasMeshBuilder,
  material: Material = modernMaterials().haut,
  castShadow = true,
): Mesh | undefined {
  if (builder.empty) return undefined;
  return Object.assign(new Mesh(builder.toGeometry(), material), { name, castShadow, receiveShadow: true });
}

/** Makes a mesh with one instance for each matrix. Undefined when nothing was built, or when there are no matrices. */
export function builderInstances(
  name: string,
  builder: AtlasMeshBuilder,
  matrices: readonly Matrix4[],
  material: Material = modernMaterials().haut,
  castShadow = true,
): InstancedMesh | undefined {
  if (builder.empty || matrices.length === 0) return undefined;
  const mesh = new InstancedMesh(builder.toGeometry(), forInstances(material), matrices.length);
  matrices.forEach((matrix, i) => mesh.setMatrixAt(i, matrix));
  mesh.computeBoundingSphere();
  mesh.computeBoundingBox();
  return Object.assign(mesh, { name, castShadow, receiveShadow: true });
}

/** Matrix of a place, turned by `yaw` as the builder's frame is. */
export function poseMatrix(x: number, y: number, z: number, yaw = 0, sx = 1, sy = 1, sz = 1): Matrix4 {
  return new Matrix4().compose(
    new Vector3(x, y, z),
    new Quaternion().setFromAxisAngle(upright, yaw),
    new Vector3(sx, sy, sz),
  );
}

/** Puts objects into a group, and leaves out what wasn't built. */
export function namedGroup(name: string, objects: readonly (Object3D | undefined)[]): Group {
  const group = new Group();
  group.name = name;
  for (const object of objects) if (object) group.add(object);
  return group;
}

/**
 * Builds a model with two levels of detail. The simple one stays until the camera is a tenth closer than `farM`. Its
 * first mesh also tells the camera what hides a rider: it has to lie where the model does.
 */
export function* twoLevelLod(name: string, build: (level: DetailLevel) => Steps<Group>, farM: number): Steps<LOD> {
  const lod = new LOD();
  lod.name = name;
  lod.addLevel(yield* build("high"), 0);
  yield;
  const low = yield* build("low");
  const solid = low.children.find((part): part is Mesh => part instanceof Mesh);
  Object.assign(lod.userData as SightData, { sight: solid?.geometry ?? null });
  return lod.addLevel(low, farM, 0.1);
}

import {
  BufferAttribute,
  type BufferGeometry,
  Matrix4,
  type Mesh,
  Object3D,
  type SkinnedMesh,
  type Vector3,
} from "three";
import type { GLTF } from "three/addons/loaders/GLTFLoader.js";
import { bakedParts } from "../../files/models/bakedModel";
import { loadModelFile } from "../../files/models/modelFile";
import { modelGeometry } from "../../files/models/modelGeometry";
import { SharedFiles } from "../../files/sharedFiles";
import { type Joint, Rig } from "./rig";

/** An animal that can move. It looks like its still form, down to the last triangle. */
export interface ModelTemplate {
  name: string;
  /** One shape for the whole animal, as large as in its file. Its vertices hang on the joints of `rig`. */
  geometry: BufferGeometry;
  /** Its bones, and what it can do. */
  rig: Rig;
  size: Vector3;
}

/** Number of joints, each with its weight, on which a vertex hangs. */
const perVertex = 4;

/** Undefined when the file shows nothing. */
export function modelTemplate(
  name: string,
  { scene, animations }: Pick<GLTF, "scene" | "animations">,
): ModelTemplate | undefined {
  scene.updateMatrixWorld(true);
  const places = new Map<Object3D, number>();
  scene.traverse((object) => places.set(object, places.size));
  const bones = bonesOf(scene);
  const joints: Joint[] = [];
  const firstJoints = new Map<object, number>();
  const firstJointOf = (mesh: Mesh) => {
    const { skeleton, bindMatrix } = mesh as Partial<SkinnedMesh>;
    const known = firstJoints.get(skeleton ?? mesh);
    if (known !== undefined) return known;
    const first = joints.length;
    const back = mesh.matrixWorld.clone().invert();
    if (skeleton)
      skeleton.bones.forEach((bone, i) =>
        joints.push({
          bone: places.get(bone) ?? 0,
          inverse: skeleton.boneInverses[i].clone().multiply(bindMatrix!).multiply(back),
        }),
      );
    else joints.push({ bone: places.get(mesh)!, inverse: back });
    firstJoints.set(skeleton ?? mesh, first);
    return first;
  };
  const baked = bakedParts(scene, (piece, mesh, vertices) => {
    const first = firstJointOf(mesh);
    const { skinIndex, skinWeight } = mesh.geometry.attributes;
    const numbers = new Uint16Array(perVertex * vertices.length);
    const weights = new Float32Array(perVertex * vertices.length);
    vertices.forEach((vertex, i) => {
      for (let k = 0; k < perVertex; k++) {
        numbers[perVertex * i + k] =
          first + ((skinIndex as typeof skinIndex | undefined) ? skinIndex.getComponent(vertex, k) : 0);
        weights[perVertex * i + k] = (skinWeight as typeof skinWeight | undefined)
          ? skinWeight.getComponent(vertex, k)
          : Number(k === 0);
      }
    });
    piece
      .setAttribute("skinIndex", new BufferAttribute(numbers, perVertex))
      .setAttribute("skinWeight", new BufferAttribute(weights, perVertex));
  });
  if (!baked) return undefined;
  const { parts, size, foot } = baked;
  const toFoot = new Matrix4().makeTranslation(foot);
  for (const { inverse } of joints) inverse.multiply(toFoot);
  const geometry = modelGeometry({ name, parts, size }, { leaf: () => false })
    .deleteAttribute("aWind")
    .deleteAttribute("aLeaf");
  for (const part of parts) part.geometry.dispose();
  return { name, geometry, rig: new Rig(bones, joints, animations, foot), size };
}

/** Copies a tree of objects without its meshes: the copy moves, and nobody draws it. */
function bonesOf({ name, position, quaternion, scale, children }: Object3D): Object3D {
  const bone = new Object3D();
  bone.name = name;
  bone.position.copy(position);
  bone.quaternion.copy(quaternion);
  bone.scale.copy(scale);
  return children.length > 0 ? bone.add(...children.map(bonesOf)) : bone;
}

const templates = new SharedFiles<ModelTemplate>(loadModel);

/** Undefined when the file is missing, broken or empty. */
export async function loadModel(name: string): Promise<ModelTemplate | undefined> {
  try {
    return modelTemplate(name, await loadModelFile(name));
  } catch {
    return undefined;
  }
}

/** Like `loadModel`, but each file is loaded once for as long as the program runs. */
export function cachedModel(name: string): Promise<ModelTemplate | undefined> {
  return templates.get(name);
}

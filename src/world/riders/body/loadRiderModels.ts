import { type BufferGeometry, type MeshStandardMaterial, type Object3D, SkinnedMesh } from "three";
import { loadModelFile } from "../../files/models/modelFile";
import { SharedFiles } from "../../files/sharedFiles";
import { bodyFrame } from "./bodyFrame";
import { bodyMesh, numbersOf } from "./bodyMesh";
import { readFaceAtlas } from "./faceAtlas";
import { headBackOf } from "./headBack";
import { kitEdges } from "./kitEdges";
import type { RiderBodyModel, RiderBodyModels } from "./riderBodyModel";
import { smallSkin } from "./skinTextures";

const models = new SharedFiles<RiderBodyModel>(async (name) => {
  const { scene } = await loadModelFile(name);
  const model = riderBodyOf(scene, name.endsWith("w"));
  const skin = model?.material.map;
  return model && { ...model, smallSkin: skin ? await smallSkin(skin) : undefined };
});

/** Loads one body; undefined when its file is missing, or holds none. */
export const loadRiderGlb = (name: string): Promise<RiderBodyModel | undefined> => models.get(name);

/**
 * Loads the riders' bodies, once for all rides. Undefined without the man's body; without the woman's, women get his.
 */
export async function loadRiderModels(): Promise<RiderBodyModels | undefined> {
  const [man, female] = await Promise.all([loadRiderGlb("rider_mh_m"), loadRiderGlb("rider_mh_w")]);
  return man && { ...man, female };
}

/** Reads a body from a model. Undefined when the file holds none that could ride. */
export function riderBodyOf(scene: Object3D, female: boolean): RiderBodyModel | undefined {
  scene.updateMatrixWorld(true);
  const meshes = new Map<string, SkinnedMesh<BufferGeometry, MeshStandardMaterial>>();
  scene.traverse((part) => {
    if (part instanceof SkinnedMesh) meshes.set(part.name, part);
  });
  const near = meshes.get("Fahrer");
  const face = readFaceAtlas(scene.userData);
  const measured = near && bodyFrame(scene, near.geometry, female);
  if (!measured) return undefined;
  const frame = { ...measured, texSkin: face?.skins.get(face.standard)?.mean ?? measured.texSkin };
  const { bones, boneInverses } = near.skeleton;
  const toBind = bones.map((bone, i) => bone.matrixWorld.clone().multiply(boneInverses[i]).invert());
  const edges = kitEdges(scene, near.skeleton, frame, toBind);
  const hd = bodyMesh(near, frame);
  if (!edges || !hd) return undefined;

  const [reduced, distant] = [meshes.get("Fahrer_schlicht"), meshes.get("Fahrer_fern")];
  const low = (reduced && bodyMesh(reduced, frame)) || hd;
  const head = Math.max(
    0,
    bones.findIndex(({ name }) => name === "Head"),
  );
  const carried = near.geometry.attributes.position.clone().applyMatrix4(toBind[head].clone().invert());
  return {
    scene,
    frame,
    material: near.material,
    smallSkin: undefined,
    hd,
    low,
    far: (distant && bodyMesh(distant, frame)) || low,
    face,
    toBind,
    leg: frame.ys[2],
    back: headBackOf(numbersOf(carried), near.geometry.index?.array ?? [], frame.head),
    edges,
  };
}

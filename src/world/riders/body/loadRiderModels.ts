import { type BufferGeometry, type MeshStandardMaterial, type Object3D, SkinnedMesh } from "three";
import { MeshoptDecoder } from "three/addons/libs/meshopt_decoder.module.js";
import { GLTFLoader } from "three/addons/loaders/GLTFLoader.js";
import { assetUrl } from "../../files/assetUrl";
import { SharedFiles } from "../../files/sharedFiles";
import { bodyFrame } from "./bodyFrame";
import type { BodyMesh, RiderBodyModel, RiderBodyModels } from "./riderBodyModel";

const models = new SharedFiles<RiderBodyModel>(async (name) => {
  const { scene } = await new GLTFLoader().setMeshoptDecoder(MeshoptDecoder).loadAsync(assetUrl(`models/${name}.glb`));
  return riderBodyOf(scene, name.endsWith("w"));
});

/** Loaded for the first ride and kept for all. Without the man's body there is none; without the woman's, women ride on his. */
export async function loadRiderModels(): Promise<RiderBodyModels | undefined> {
  const [man, female] = await Promise.all([models.get("rider_mh_m"), models.get("rider_mh_w")]);
  return man && { ...man, female };
}

/** Undefined when the file holds no body that could ride. */
export function riderBodyOf(scene: Object3D, female: boolean): RiderBodyModel | undefined {
  scene.updateMatrixWorld(true);
  const meshes = new Map<string, SkinnedMesh<BufferGeometry, MeshStandardMaterial>>();
  scene.traverse((part) => { if (part instanceof SkinnedMesh) meshes.set(part.name, part); });
  const near = meshes.get("Fahrer");
  const atRest = near?.geometry.getAttribute("_tpose");
  const frame = near && atRest && bodyFrame(scene, near.geometry, female);
  if (!frame) return undefined;
  const hd = bodyMesh(near);
  const reduced = meshes.get("Fahrer_schlicht");
  const low = reduced ? bodyMesh(reduced) : hd;
  const distant = meshes.get("Fahrer_fern");
  const { bones, boneInverses } = near.skeleton;
  return {
    scene, frame, material: near.material, hd, low, far: distant ? bodyMesh(distant) : low, face: undefined,
    toBind: bones.map((bone, i) => bone.matrixWorld.clone().multiply(boneInverses[i]).invert()),
    leg: frame.ys[2], back: new Float32Array(81).fill(-0.1),
  };
}

function bodyMesh({ name, geometry, morphTargetDictionary = {} }: SkinnedMesh): BodyMesh {
  geometry.setAttribute("tpose", geometry.getAttribute("_tpose")).deleteAttribute("_tpose");
  return { name, geos: [geometry, geometry], canon: new Float32Array(geometry.getAttribute("tpose").array), morphs: Object.keys(morphTargetDictionary) };
}

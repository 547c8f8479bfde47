import { type GLTF, GLTFLoader } from "three/addons/loaders/GLTFLoader.js";
import { MeshoptDecoder } from "three/addons/libs/meshopt_decoder.module.js";
import { assetUrl } from "../assetUrl";

let loader: GLTFLoader | undefined;

/** A model as it was made, a new one for each call. Rejects when it is missing or broken. */
export function loadModelFile(name: string): Promise<GLTF> {
  loader ??= new GLTFLoader().setMeshoptDecoder(MeshoptDecoder);
  return loader.loadAsync(assetUrl(`models/${name}.glb`));
}

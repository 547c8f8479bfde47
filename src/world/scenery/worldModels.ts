import { GLTFLoader } from "three/addons/loaders/GLTFLoader.js";
import { MeshoptDecoder } from "three/addons/libs/meshopt_decoder.module.js";
import { assetUrl } from "../assetUrl";
import { bakedModel } from "./bakedModel";
import type { WorldModel } from "./worldModel";

let loader: GLTFLoader | undefined;

/** Reads a prop's file and bakes it. Undefined when it is missing or can't be read: worlds go on without it. */
export async function readWorldModel(name: string): Promise<WorldModel | undefined> {
  try {
    loader ??= new GLTFLoader().setMeshoptDecoder(MeshoptDecoder);
    return bakedModel(name, (await loader.loadAsync(assetUrl(`models/${name}.glb`))).scene);
  } catch {
    return undefined;
  }
}

// Bodies of riders for tests in Node. They have no textures, as only browsers can decode these.
import { readFile } from "node:fs/promises";
import { Texture } from "three";
import { GLTFLoader } from "three/addons/loaders/GLTFLoader.js";
import { MeshoptDecoder } from "three/addons/libs/meshopt_decoder.module.js";
import { riderBodyOf } from "../../src/world/riders/body/loadRiderModels";
import type { RiderBodyModels } from "../../src/world/riders/body/riderBodyModel";

const loader = new GLTFLoader()
  .setMeshoptDecoder(MeshoptDecoder)
  .register(() => ({ name: "no pictures", loadTexture: async () => new Texture() }));

async function read(file: string, female: boolean) {
  const { buffer } = new Uint8Array(await readFile(new URL(`../../assets/world/models/${file}.glb`, import.meta.url)));
  const model = riderBodyOf((await loader.parseAsync(buffer, "")).scene, female);
  if (!model) throw new Error(`${file} holds no body.`);
  return model;
}

export async function riderBodies(): Promise<RiderBodyModels> {
  return { ...(await read("rider_mh_m", false)), female: await read("rider_mh_w", true) };
}

// Models of people beside the road for tests in Node. They have no textures, as only browsers can decode these.
import { readFile } from "node:fs/promises";
import { Texture } from "three";
import { GLTFLoader } from "three/addons/loaders/GLTFLoader.js";
import { MeshoptDecoder } from "three/addons/libs/meshopt_decoder.module.js";
import { BakedStyles } from "../../src/world/riders/crowd/bake/bakedStyles";

const loader = new GLTFLoader()
  .setMeshoptDecoder(MeshoptDecoder)
  .register(() => ({ name: "no pictures", loadTexture: async () => new Texture() }));

export async function readPerson(file: string) {
  const { buffer } = new Uint8Array(await readFile(new URL(`../../assets/world/models/${file}.glb`, import.meta.url)));
  return loader.parseAsync(buffer, "");
}

export const people = new BakedStyles(readPerson);

import { BoxGeometry, type Object3D } from "three";
import { MeshoptDecoder } from "three/addons/libs/meshopt_decoder.module.js";
import { GLTFLoader } from "three/addons/loaders/GLTFLoader.js";
import { glb } from "../../tools/assets/kit/glb";
import { meshOf } from "../../tools/assets/kit/mesh";
import type { Model, ModelMesh, ModelNode } from "../../tools/assets/kit/model";

export type { Model, ModelNode };

/** A small box, painted half as bright as its material. Its name begins with that of the material. */
export function smallBox(material: string, at: readonly [x: number, y: number, z: number], below: string): ModelMesh {
  const mesh = meshOf(new BoxGeometry(0.02, 0.02, 0.02).translate(...at));
  return {
    name: `${material} ${at.join(" ")}`,
    below,
    parts: [{ material, mesh, paint: { colours: mesh.positions.map(() => 0.5) } }],
  };
}

/**
 * Reads a model as the program does. `file` is a model that is first written into a file, or the text of such a file.
 */
export async function readScene(file: Model | string): Promise<Object3D> {
  const bytes = typeof file === "string" ? new TextEncoder().encode(file) : await glb(file);
  return (await new GLTFLoader().setMeshoptDecoder(MeshoptDecoder).parseAsync(new Uint8Array(bytes).buffer, "")).scene;
}

import { BoxGeometry, type Object3D } from "three";
import { MeshoptDecoder } from "three/addons/libs/meshopt_decoder.module.js";
import { GLTFLoader } from "three/addons/loaders/GLTFLoader.js";
import { glb } from "../../tools/assets/kit/glb";
import { meshOf } from "../../tools/assets/kit/mesh";
import type { Model, ModelMesh, ModelNode } from "../../tools/assets/kit/model";

export type { Model, ModelNode };

/** A small box in half light. Its name begins with its material's. */
export function smallBox(material: string, at: readonly [x: number, y: number, z: number], below: string): ModelMesh {
  const mesh = meshOf(new BoxGeometry(0.02, 0.02, 0.02).translate(...at));
  return {
    name: `${material} ${at.join(" ")}`,
    below,
    parts: [{ material, mesh, paint: { colours: mesh.positions.map(() => 0.5) } }],
  };
}

/** What the program finds in the file of a model, or in a file with this text. */
export async function readScene(file: Model | string): Promise<Object3D> {
  const bytes = typeof file === "string" ? new TextEncoder().encode(file) : await glb(file);
  return (await new GLTFLoader().setMeshoptDecoder(MeshoptDecoder).parseAsync(new Uint8Array(bytes).buffer, "")).scene;
}

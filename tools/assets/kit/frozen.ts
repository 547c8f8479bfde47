import { Matrix4, Quaternion, Vector3 } from "three";
import { addVertex, emptyMesh, pointOf } from "./mesh";
import type { Model, Part } from "./model";
import { Puppet } from "./puppet";
import { type Bone, restMatrix } from "./skeleton";
import type { Point } from "./vectors";

/**
 * Returns the same figure with a moment of a clip as its rest pose, since programs show still figures as they are
 * stored. Its clips still fit.
 */
export function frozen(model: Model, clipName: string, share: number): Model {
  const bones = model.skeleton ?? [];
  const clip = model.clips?.find(({ name }) => name === clipName);
  if (!clip) throw new Error(`There is no clip ${clipName}.`);
  const body = Puppet.of(bones);
  const frame = Math.round(share * (clip.timesS.length - 1));
  for (const [name, { rotation, translation }] of Object.entries(clip.bones)) {
    if (rotation) body.bone(name).quaternion.fromArray(rotation, 4 * frame);
    if (translation) body.bone(name).position.fromArray(translation, 3 * frame);
  }
  body.bone(bones[0].name).updateWorldMatrix(true, true);
  const skeleton = bones.map((bone): Bone => {
    const { position, quaternion } = decomposed(body.bone(bone.name).matrixWorld);
    return { ...bone, at: position, turned: quaternion };
  });
  const moves = bones.map((bone) => body.bone(bone.name).matrixWorld.clone().multiply(restMatrix(bone).invert()));
  return {
    ...model,
    skeleton,
    meshes: model.meshes.map((mesh) => ({ ...mesh, parts: mesh.parts.map((part) => moved(part, moves)) })),
  };
}

function decomposed(matrix: Matrix4): { position: Point; quaternion: Required<Bone>["turned"] } {
  const [place, turn, scale] = [new Vector3(), new Quaternion(), new Vector3()];
  matrix.decompose(place, turn, scale);
  return { position: place.toArray(), quaternion: turn.toArray() as [number, number, number, number] };
}

function moved(part: Part, moves: readonly Matrix4[]): Part {
  const { mesh, skin } = part;
  if (!skin) return part;
  const result = emptyMesh();
  mesh.shades.forEach((shade, vertex) => {
    const [place, normal] = [new Vector3(), new Vector3()];
    for (let slot = 4 * vertex; slot < 4 * vertex + 4; slot++) {
      const move = moves[skin.joints[slot]];
      place.addScaledVector(new Vector3(...pointOf(mesh.positions, vertex)).applyMatrix4(move), skin.weights[slot]);
      normal.addScaledVector(
        new Vector3(...pointOf(mesh.normals, vertex)).transformDirection(move),
        skin.weights[slot],
      );
    }
    addVertex(result, place.toArray(), normal.normalize().toArray(), shade);
  });
  return { ...part, mesh: { ...result, indices: mesh.indices } };
}

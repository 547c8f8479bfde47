import { type BufferGeometry, Matrix3, Matrix4, Vector3 } from "three";
import type { ModelTemplate } from "./modelTemplate";

const perVertex = 4;

/** The shape of an animal in one of its poses, for those that stand still. */
export function posedGeometry({ geometry, rig }: ModelTemplate, pose: Float32Array): BufferGeometry {
  const matrices = new Float32Array(16 * rig.joints.length);
  rig.pose(pose, matrices);
  const moves = rig.joints.map((_, i) => new Matrix4().fromArray(matrices, 16 * i));
  const turns = moves.map((move) => new Matrix3().setFromMatrix4(move));
  const { skinIndex, skinWeight } = geometry.attributes;
  const posed = geometry.clone().deleteAttribute("skinIndex").deleteAttribute("skinWeight");
  const { position, normal } = posed.attributes;
  const [from, moved, place, look] = [new Vector3(), new Vector3(), new Vector3(), new Vector3()];
  for (let i = 0; i < position.count; i++) {
    place.set(0, 0, 0);
    look.set(0, 0, 0);
    for (let k = 0; k < perVertex; k++) {
      const weight = skinWeight.getComponent(i, k);
      if (weight === 0) continue;
      const joint = skinIndex.getComponent(i, k);
      place.addScaledVector(moved.copy(from.fromBufferAttribute(position, i)).applyMatrix4(moves[joint]), weight);
      look.addScaledVector(moved.copy(from.fromBufferAttribute(normal, i)).applyMatrix3(turns[joint]), weight);
    }
    position.setXYZ(i, place.x, place.y, place.z);
    look.normalize();
    normal.setXYZ(i, look.x, look.y, look.z);
  }
  posed.computeBoundingSphere();
  return posed;
}

import { Vector3 } from "three";
import { hatShape } from "../clothesCut";
import { tintSlots } from "../styles";
import type { PersonMesh } from "./personMesh";

/** Value for vertices that belong to no arm, leg or hair: far above any cuff or hem. */
const farAbove = -1;

/**
 * Finds two numbers for each vertex, in metres on the resting body: first, how far it lies past the elbow, past the
 * knee or, on the hair, above the rim of a hat; second, how far below the shoulders. Cuts and patterns of clothes count
 * from there.
 */
export function clothPlaces({ count, positions, slots, joints, weights, bones }: PersonMesh): Float32Array {
  const places = new Map(
    bones.map(({ bone, inverse }) => [bone.name, new Vector3().setFromMatrixPosition(inverse.clone().invert())]),
  );
  const [shoulder, knee] = ["upperarm_l", "calf_l"].map((name) => places.get(name));
  const arms = ["l", "r"].map((side) => [places.get(`lowerarm_${side}`), places.get(`hand_${side}`)]);
  const isArm = bones.map(({ bone }) => /^(upperarm|lowerarm|hand)/.test(bone.name));
  let hairTop = -Infinity;
  for (let i = 0; i < count; i++)
    if (slots[i] % 8 === tintSlots.hair) hairTop = Math.max(hairTop, positions[3 * i + 1]);
  const result = new Float32Array(2 * count);
  const place = new Vector3();
  const way = new Vector3();
  for (let i = 0; i < count; i++) {
    place.fromArray(positions, 3 * i);
    let past = farAbove;
    if (slots[i] % 8 === tintSlots.bottom) {
      past = knee ? knee.y - place.y : farAbove;
    } else if (slots[i] % 8 === tintSlots.hair) {
      past = place.y - (hairTop - hatShape.downM + hatShape.tilt * place.z);
    } else {
      let share = 0;
      for (let k = 4 * i; k < 4 * i + 4; k++) if (isArm[joints[k]]) share += weights[k];
      const [elbow, wrist] = arms[place.x > 0 ? 0 : 1];
      if (share > 0.5 && elbow && wrist) past = place.sub(elbow).dot(way.subVectors(wrist, elbow).normalize());
    }
    result[2 * i] = past;
    result[2 * i + 1] = shoulder ? shoulder.y - positions[3 * i + 1] : 0;
  }
  return result;
}

import { type BufferGeometry, type Object3D, Vector3 } from "three";
import type { BodyFrame } from "./riderBodyModel";

const ym = [0, 0.542, 0.971, 1.311, 1.52, 1.6, 1.81];
const xm = [0, 0.114, 0.212, 0.463, 0.706];
/** The fixed figure's head. */
const headZ = -0.006;

const isRising = (values: readonly number[]) => values.every((value, i) => i === 0 || value > values[i - 1]);

/** Measures a model that stands in its T-pose. Undefined without the joints of a body. */
export function bodyFrame(scene: Object3D, { attributes: { _tpose: atRest }, index }: BufferGeometry, female: boolean): BodyFrame | undefined {
  const places = (names: readonly string[]) => names.map((name) => scene.getObjectByName(name)?.getWorldPosition(new Vector3()) ?? new Vector3(NaN, NaN, NaN));
  let top = -Infinity;
  for (let i = 0; i < atRest.count; i++) top = Math.max(top, atRest.getY(i));
  const ys = [0, ...places(["calf_l", "thigh_l", "spine_03", "neck_01", "Head"]).map(({ y }) => y), top];
  const xs = [0, ...places(["thigh_l", "upperarm_l", "lowerarm_l", "hand_l"]).map(({ x }) => Math.abs(x))];
  if (!isRising(ys) || !isRising(xs)) return undefined;

  // Halfway between brow and nape.
  const cutY = top - 0.085;
  let [back, front] = [Infinity, -Infinity];
  for (let k = 0; k < (index?.count ?? 0); k++) {
    const [a, b] = [index!.getX(k), index!.getX(k % 3 === 2 ? k - 2 : k + 1)];
    const [ay, by] = [atRest.getY(a) - cutY, atRest.getY(b) - cutY];
    if (ay * by >= 0) continue;
    const share = ay / (ay - by);
    if (Math.abs(atRest.getX(a) + share * (atRest.getX(b) - atRest.getX(a))) > 0.03) continue;
    const z = atRest.getZ(a) + share * (atRest.getZ(b) - atRest.getZ(a));
    back = Math.min(back, z);
    front = Math.max(front, z);
  }
  const head = new Vector3(0, top - 0.105, back < front ? (back + front) / 2 : 0);
  return { ys, ym, xs, xm, dz: head.z - headZ, head, texSkin: female ? [0.6219, 0.3601, 0.2388] : [0.7611, 0.4194, 0.2695], female };
}

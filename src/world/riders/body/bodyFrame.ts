import { type BufferAttribute, type BufferGeometry, type Object3D, Vector3 } from "three";
import { numbersOf } from "./bodyMesh";
import { headMiddleZ } from "./headBack";
import type { BodyFrame } from "./riderBodyModel";

const ym = [0, 0.542, 0.971, 1.311, 1.52, 1.6, 1.81];
const xm = [0, 0.114, 0.212, 0.463, 0.706];
/** How far ahead the middle of the fixed figure's head lies. */
const headZ = -0.006;

const isRising = (values: readonly number[]) => values.every((value, i) => i === 0 || value > values[i - 1]);

/**
 * Measures a model that stands in its T-pose. Undefined without the joints of a body, or when its mesh doesn't say how
 * it stands there.
 */
export function bodyFrame(
  scene: Object3D,
  { attributes: { _tpose: places }, index }: BufferGeometry,
  female: boolean,
): BodyFrame | undefined {
  if (!(places as BufferAttribute | undefined)) return undefined;
  const atRest = numbersOf(places);
  const joints = (names: readonly string[]) =>
    names.map((name) => scene.getObjectByName(name)?.getWorldPosition(new Vector3()) ?? new Vector3(NaN, NaN, NaN));
  let top = -Infinity;
  for (let i = 0; i < places.count; i++) top = Math.max(top, places.getY(i));
  const ys = [0, ...joints(["calf_l", "thigh_l", "spine_03", "neck_01", "Head"]).map(({ y }) => y), top];
  const xs = [0, ...joints(["thigh_l", "upperarm_l", "lowerarm_l", "hand_l"]).map(({ x }) => Math.abs(x))];
  if (!isRising(ys) || !isRising(xs)) return undefined;

  const head = new Vector3(0, top - 0.105, headMiddleZ(atRest, index?.array ?? [], top));
  return {
    ys,
    ym,
    xs,
    xm,
    dz: head.z - headZ,
    head,
    texSkin: female ? [0.6219, 0.3601, 0.2388] : [0.7611, 0.4194, 0.2695],
    female,
  };
}

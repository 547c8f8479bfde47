import { type Matrix4, type Object3D, type Skeleton, Vector3 } from "three";
import { mapCanonical } from "./canonical";
import { kitCut } from "./kitCut";
import type { BodyFrame, BoneLine, KitEdges, LimbLines } from "./riderBodyModel";

/** Finds where a kit ends on a model. Undefined when a bone is missing. */
export function kitEdges(
  scene: Object3D,
  { bones, boneInverses }: Skeleton,
  frame: BodyFrame,
  toBind: readonly Matrix4[],
): KitEdges | undefined {
  const numberOf = (name: string) => bones.findIndex((bone) => bone.name === name);
  const names = ["l", "r"].flatMap((side) =>
    ["upperarm", "lowerarm", "hand", "thigh", "calf", "foot"].map((name) => `${name}_${side}`),
  );
  if ([...names, "pelvis", "neck_01"].some((name) => numberOf(name) < 0)) return undefined;

  const start = (name: string) => new Vector3().setFromMatrixPosition(boneInverses[numberOf(name)].clone().invert());
  const limb = (name: string, end: string): BoneLine => ({
    bone: numberOf(name),
    from: start(name),
    along: start(end).sub(start(name)).normalize(),
  });
  const limbs = (side: "l" | "r"): LimbLines => ({
    upperArm: limb(`upperarm_${side}`, `lowerarm_${side}`),
    forearm: limb(`lowerarm_${side}`, `hand_${side}`),
    thigh: limb(`thigh_${side}`, `calf_${side}`),
    shank: limb(`calf_${side}`, `foot_${side}`),
  });
  const level = (name: string, from: Vector3, up: Vector3): BoneLine => {
    const bone = numberOf(name);
    return { bone, from: from.clone().applyMatrix4(toBind[bone]), along: up.clone().transformDirection(toBind[bone]) };
  };
  const onModel = (x: number, y: number, z: number) => new Vector3().fromArray(mapCanonical(frame, [x, y, z], false));
  const [nape, throat] = [onModel(0, 1.55, -0.05), onModel(0, 1.52, 0.06)];
  const collarUp = new Vector3(0, throat.z - nape.z, nape.y - throat.y);
  if (collarUp.y < 0) collarUp.negate();

  const { sleeveEnd, shortsHem, hemFront, sockTop } = kitCut[frame.female ? "w" : "m"];
  const joint = (name: string) => scene.getObjectByName(name)!.getWorldPosition(new Vector3());
  const [shoulder, elbow, hip, knee] = [
    joint("upperarm_l").x,
    joint("lowerarm_l").x,
    joint("thigh_l").y,
    joint("calf_l").y,
  ];
  const out = (x: number) => onModel(x, 1.4, 0).x;
  const up = (y: number) => onModel(0.1, y, 0).y;
  return {
    l: limbs("l"),
    r: limbs("r"),
    hem: level("pelvis", new Vector3(0, onModel(0, hemFront, 0).y, 0), new Vector3(0, 1, 0)),
    collar: { from: nape.setX(0), along: collarUp.normalize() },
    ends: {
      RB_SLEEVE: out(sleeveEnd) - shoulder,
      RB_GLOVE: out(0.67) - elbow,
      RB_VELCRO_A: out(0.685) - elbow,
      RB_VELCRO_B: out(0.71) - elbow,
      RB_HEM_LEG: hip - up(shortsHem),
      RB_SOCK: knee - up(sockTop),
      RB_SHOE: knee - up(0.115),
    },
  };
}

import type { Point } from "../../kit/vectors";
import { type Bone, turnBy } from "../../kit/skeleton";
import { fingers, knuckles, palmM, thumb } from "./limbs";
import { joints } from "./form";

const middle = {
  root: undefined,
  pelvis: "root",
  spine_01: "pelvis",
  spine_02: "spine_01",
  spine_03: "spine_02",
  neck_01: "spine_03",
  Head: "neck_01",
} as const;
const sides = {
  clavicle: "spine_03",
  upperarm: "clavicle_",
  lowerarm: "upperarm_",
  hand: "lowerarm_",
  thigh: "pelvis",
  calf: "thigh_",
  foot: "calf_",
  ball: "foot_",
} as const;

/** The skeleton in a T-pose. Fingers bend around their own X axis. */
export function bodyBones(): Bone[] {
  const bones = Object.entries(middle).map(([name, parent]): Bone => ({
    name,
    parent,
    at: joints[name as keyof typeof middle],
  }));
  for (const [side, way] of [
    ["l", 1],
    ["r", -1],
  ] as const) {
    const there = ([x, y, z]: Point): Point => [way * x, y, z];
    for (const [name, parent] of Object.entries(sides)) {
      bones.push({
        name: `${name}_${side}`,
        parent: parent.endsWith("_") ? parent + side : parent,
        at: there(joints[name as keyof typeof sides]),
      });
    }
    for (const [finger, places] of Object.entries(fingerJoints())) {
      places.forEach((at, i) =>
        bones.push({
          name: `${finger}_0${i + 1}_${side}`,
          parent: i === 0 ? `hand_${side}` : `${finger}_0${i}_${side}`,
          at: there(at),
          turned: turnBy(0, (way * Math.PI) / 2),
        }),
      );
    }
  }
  return bones;
}

function fingerJoints(): Record<string, Point[]> {
  const [x, y, z] = joints.hand;
  const straight = Object.entries(fingers).map(
    ([name, finger]) =>
      [name, knuckles.map((share): Point => [x + palmM + share * finger.lengthM, y, z + finger.z])] as const,
  );
  return Object.fromEntries([
    ...straight,
    ["thumb", thumb.slice(0, 3).map((at): Point => [x + at[0], y + at[1], z + at[2]])],
  ]);
}

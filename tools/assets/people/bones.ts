import { lerp, smoothStep } from "../../../src/core/easing";
import { type Bone, type Reach, type Weights, weightsByDistance } from "../kit/skeleton";
import type { Point } from "../kit/vectors";
import { bodyBones } from "../riders/body/bones";
import { type Form, legAside } from "../riders/body/form";

/** The riders' skeleton with hanging arms, closed legs and no fingers but the one that hands point with. */
export function personBones({ armsDown = 0, sunkM = 0, ...form }: Form): Bone[] {
  const bones = bodyBones().filter(({ name }) => !/_0\d_[lr]$/.test(name) || /^(spine|neck|middle_01)/.test(name));
  const [shoulderX, shoulderY] = bones.find(({ name }) => name === "upperarm_l")!.at;
  return bones.map(({ name, parent, at: [x, y, z] }): Bone => {
    const side = Math.sign(x);
    if (/^(lowerarm|hand|middle)/.test(name)) {
      const out = Math.abs(x) - shoulderX;
      return {
        name,
        parent,
        at: [side * (shoulderX - sunkM + Math.cos(armsDown) * out), shoulderY - sunkM - Math.sin(armsDown) * out, z],
      };
    }
    if (name.startsWith("upperarm")) return { name, parent, at: [x - side * sunkM, y - sunkM, z] };
    return {
      name,
      parent,
      at: /^(calf|foot|ball)/.test(name) ? [x - side * (legAside(y) - legAside(y, form)), y, z] : [x, y, z],
    };
  });
}

/** Half the thickness of the body around each bone. */
const thickness: Record<string, number> = {
  pelvis: 0.1,
  spine_01: 0.09,
  spine_02: 0.1,
  spine_03: 0.11,
  neck_01: 0.05,
  Head: 0.08,
  thigh: 0.05,
  calf: 0.03,
  upperarm: 0.03,
};
const next: Record<string, string> = {
  spine_01: "spine_02",
  spine_02: "spine_03",
  neck_01: "Head",
  upperarm: "lowerarm",
  lowerarm: "hand",
  hand: "middle_01",
  thigh: "calf",
  calf: "foot",
  foot: "ball",
};

export function personWeights(positions: readonly number[], bones: readonly Bone[]): Weights {
  return withoutWings(positions, bones, byDistance(positions, bones));
}

/**
 * Frees the body's sides from the arms, which hang close to them: otherwise the sides would rise with the arms like
 * wings.
 */
function withoutWings(positions: readonly number[], bones: readonly Bone[], result: Weights): Weights {
  const isArm = bones.map(({ name }) => /^(upperarm|lowerarm|hand|middle)/.test(name));
  const at = (name: string) => bones.find((bone) => bone.name === name)!.at;
  const chest = bones.findIndex(({ name }) => name === "spine_03");
  const arms = ["l", "r"].map((side) =>
    [at(`upperarm_${side}`), at(`lowerarm_${side}`)].map(([x, y]) => [Math.abs(x), y]),
  );
  for (let i = 0; i < positions.length / 3; i++) {
    const height = positions[3 * i + 1];
    const [[x, y], [elbowX, elbowY]] = arms[positions[3 * i] > 0 ? 0 : 1];
    if (elbowY > y - 0.1) continue;
    const armX = x + ((y - height) * (elbowX - x)) / (y - elbowY);
    const share = Math.max(
      smoothStep(armX - 0.11, armX - 0.075, Math.abs(positions[3 * i])),
      smoothStep(y - 0.09, y - 0.02, height),
    );
    if (share === 1) continue;
    let sum = 0;
    for (let slot = 4 * i; slot < 4 * i + 4; slot++) {
      if (isArm[result.joints[slot]]) result.weights[slot] *= share;
      sum += result.weights[slot];
    }
    if (sum > 0.02) for (let slot = 4 * i; slot < 4 * i + 4; slot++) result.weights[slot] /= sum;
    else [result.joints[4 * i], result.weights[4 * i]] = [chest, 1];
  }
  return result;
}

function byDistance(positions: readonly number[], bones: readonly Bone[]): Weights {
  const places = new Map(bones.map(({ name, at }) => [name, at]));
  const reaches = bones
    .filter(({ name }) => name !== "root")
    .map(({ name, at }): Reach => {
      const side = /_[lr]$/.exec(name)?.[0] ?? "";
      const bone = side ? name.slice(0, -2) : name;
      const ends: Record<string, Point> = {
        pelvis: [0, 1.02, 0],
        spine_03: [0, 1.42, -0.01],
        Head: [0, 1.75, 0.02],
        clavicle: [at[0] * 4.5, at[1], at[2]],
        ball: [at[0], 0.02, 0.16],
      };
      return { bone: name, to: next[bone] ? places.get(next[bone] + side) : ends[bone], thickness: thickness[bone] };
    });
  return weightsByDistance(positions, bones, reaches, 0.03);
}

/**
 * Weights for clothes around the hips. Trousers and what falls over them move as one, or one would come through the
 * other. In front, the thigh begins at the groin; behind, the seat stays below somebody who sits. The middle of a skirt
 * or a hem follows both legs equally.
 */
export function hipWeights(
  positions: readonly number[],
  bones: readonly Bone[],
  hangs: "skirt" | "hem" | "not",
): Weights {
  const joints = ["pelvis", "thigh_l", "thigh_r", "spine_01"].map((name) =>
    bones.findIndex((bone) => bone.name === name),
  );
  const result = personWeights(positions, bones);
  const hemM = positions.reduce((lowest, value, i) => (i % 3 === 1 ? Math.min(lowest, value) : lowest), Infinity);
  for (let i = 0; i < positions.length / 3; i++) {
    const [x, y, z] = [positions[i * 3], positions[i * 3 + 1], positions[i * 3 + 2]];
    if (y > 1.05 || Math.abs(x) > 0.26 || (hangs === "not" && y < 0.78)) continue;
    const between = hangs === "not" ? lerp(0.012, 0.08, smoothStep(0.84, 0.95, y)) : 0.1;
    const left = smoothStep(-between, between, x);
    const behind = smoothStep(0.06, -0.08, z);
    const trousers =
      (hangs === "hem" ? 1 - 0.7 * behind : 1) * smoothStep(lerp(1.01, 0.98, behind), lerp(0.88, 0.78, behind), y);
    const legs = hangs === "skirt" ? 0.9 * smoothStep(1.01, Math.max(hemM, 0.68), y) : trousers;
    const waist = 0.5 * smoothStep(0.97, 1.05, y);
    [(1 - legs) * (1 - waist), legs * left, legs * (1 - left), (1 - legs) * waist].forEach((share, slot) => {
      result.joints[i * 4 + slot] = joints[slot];
      result.weights[i * 4 + slot] = share;
    });
  }
  return result;
}

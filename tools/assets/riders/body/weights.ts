import { smoothStep } from "../../../../src/core/easing";
import type { Bone, Weights } from "../../kit/skeleton";
import { fingers, knuckles, palmM } from "./limbs";
import { joints } from "./form";

type Shares = Record<string, number>;

/**
 * How much each bone moves each vertex of the body. Around a joint the shares change over a few centimetres, so that
 * nothing jumps from one bone to another.
 */
export function bodyWeights(positions: readonly number[], bones: readonly Bone[]): Weights {
  const places = new Map(bones.map(({ name }, i) => [name, i]));
  const result: Weights = { joints: [], weights: [] };
  for (let i = 0; i < positions.length; i += 3) {
    const strongest = Object.entries(sharesAt(positions[i], positions[i + 1], positions[i + 2]))
      .sort((a, b) => b[1] - a[1])
      .slice(0, 4);
    const total = strongest.reduce((sum, [, share]) => sum + share, 0);
    for (let slot = 0; slot < 4; slot++) {
      const [bone, share] = strongest[slot] ?? ["root", 0];
      result.joints.push(places.get(bone)!);
      result.weights.push(share / total);
    }
  }
  return result;
}

function sharesAt(x: number, y: number, z: number): Shares {
  const side = x >= 0 ? "l" : "r";
  const out = Math.abs(x);
  // The armpit belongs to the chest, so the border of the arm leans outwards below.
  const arm = y < 1.2 ? 0 : smoothStep(0.165, 0.262, out + 0.4 * Math.min(0, y - 1.43));
  if (arm > 0) return joined([chest(out, y, z, side), 1 - arm], [armShares(out, y, z, side), arm]);
  // Height of the fold between thigh and pelvis: higher in front than below the seat, on which riders rest whatever
  // their legs do.
  const fold = 0.925 + 0.45 * z - 1.1 * Math.max(0, -0.02 - z);
  const pad = smoothStep(0.765, 0.825, y);
  const leg = smoothStep(fold + 0.075, fold - 0.075, y) * smoothStep(-0.012 + 0.03 * pad, 0.035 + 0.045 * pad, out);
  if (leg > 0) return joined([{ pelvis: 1 }, 1 - leg], [legShares(y, z, side), leg]);
  return chest(out, y, z, side);
}

function chest(out: number, y: number, z: number, side: string): Shares {
  // Jaw and throat move with the head, the nape stays: else the throat would hang below the chin of whoever looks up
  // the road.
  const up = y + 0.4 * z + 0.5 * Math.max(0, z + 0.01);
  const spine = along(
    y,
    [
      ["pelvis", 1.05],
      ["spine_01", 1.145],
      ["spine_02", 1.265],
      ["spine_03", 0],
    ],
    0.06,
  );
  const clavicle = smoothStep(0.058, 0.21, out) * smoothStep(1.2, 1.46, y) * smoothStep(1.56, 1.5, y);
  const neck = smoothStep(1.475, 1.55, y + 0.25 * z) * smoothStep(0.13, 0.06, out);
  const head = smoothStep(1.575, 1.632, up);
  return joined(
    [spine, (1 - clavicle) * (1 - neck)],
    [{ [`clavicle_${side}`]: 1 }, clavicle * (1 - neck)],
    [{ neck_01: 1 }, neck * (1 - head)],
    [{ Head: 1 }, neck * head],
  );
}

function armShares(out: number, y: number, z: number, side: string): Shares {
  const [elbow, wrist] = [joints.lowerarm[0], joints.hand[0]];
  const hand = smoothStep(wrist - 0.03, wrist + 0.018, out);
  const arm = along(
    out,
    [
      [`upperarm_${side}`, elbow],
      [`lowerarm_${side}`, 0],
    ],
    0.05,
  );
  return hand > 0 ? joined([arm, 1 - hand], [handShares(out - wrist, z - joints.hand[2], side), hand]) : arm;
}

/** Shares of the hand's bones. Distances count from the wrist. */
function handShares(out: number, z: number, side: string): Shares {
  const edge = 0.039 + 0.11 * (out - 0.058);
  const thumb = smoothStep(edge - 0.009, edge + 0.005, z) * smoothStep(0.028, 0.05, out + 0.4 * (z - 0.03));
  const bent = Object.entries(fingers).map(([name, finger]) => {
    const segments = knuckles.map((share, i): [string, number] => [
      `${name}_0${i + 1}_${side}`,
      palmM + (knuckles[i + 1] ?? 0) * finger.lengthM,
    ]);
    return [along(out, segments, 0.007), Math.exp(-(((z - finger.z * 1.05) / 0.006) ** 2))] as const;
  });
  const total = bent.reduce((sum, [, near]) => sum + near, 1e-9);
  const finger = smoothStep(palmM - 0.014, palmM + 0.009, out) * (1 - thumb);
  const thumbBones = along(
    out,
    [
      [`thumb_01_${side}`, 0.058],
      [`thumb_02_${side}`, 0.083],
      [`thumb_03_${side}`, 0],
    ],
    0.008,
  );
  return joined(
    [{ [`hand_${side}`]: 1 }, (1 - thumb) * (1 - finger)],
    [thumbBones, thumb],
    ...bent.map(([shares, near]) => [shares, (finger * near) / total] as const),
  );
}

function legShares(y: number, z: number, side: string): Shares {
  const [knee, ankle] = [joints.calf[1], joints.foot[1]];
  const upToDown = along(
    -y,
    [
      [`thigh_${side}`, -knee],
      [`calf_${side}`, -ankle - 0.012],
      [`foot_${side}`, 0],
    ],
    0.045,
  );
  const toes = smoothStep(0.075, 0.12, z) * smoothStep(0.1, 0.07, y);
  return joined([upToDown, 1 - toes], [{ [`ball_${side}`]: 1 }, toes]);
}

/** Shares of bones that follow each other, each up to its border `until`. */
function along(place: number, bones: readonly (readonly [name: string, until: number])[], softness: number): Shares {
  const shares: Shares = {};
  let rest = 1;
  bones.forEach(([name, until], i) => {
    const beyond = i === bones.length - 1 ? 0 : smoothStep(until - softness, until + softness, place);
    shares[name] = rest * (1 - beyond);
    rest *= beyond;
  });
  return shares;
}

function joined(...parts: readonly (readonly [Shares, number])[]): Shares {
  const all: Shares = {};
  for (const [shares, factor] of parts) {
    for (const [bone, share] of Object.entries(shares))
      if (share * factor > 0.004) all[bone] = (all[bone] ?? 0) + share * factor;
  }
  return all;
}

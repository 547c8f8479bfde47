import { lerp } from "../../../../src/core/easing";
import { ball, blended, limb, mirrored, type Shape, turned, union } from "../../kit/shapes";
import type { Point } from "../../kit/vectors";
import { type Form, joints, legAside } from "./form";

export function legs(form: Form): Shape {
  const { isFemale, isRider = false, girth = 0 } = form;
  const slimmer = !isRider ? 0 : isFemale ? 0.006 : 0.01;
  const soft = 0.008 * girth + (isFemale ? 0.002 : 0);
  const [, , kneeZ] = joints.calf;
  /** How far a rider's thighs are moved inwards, so that the hips are no wider than the back above them. */
  const inM = isRider ? 0.006 : 0;
  return mirrored(
    apart(
      form,
      blended(
        0.04,
        limb(
          [0.099 - 2.6 * inM, 0.9, -0.004],
          [0.11, 0.56, kneeZ],
          0.084 - 1.5 * slimmer + soft,
          (isRider ? 0.041 : 0.047) + 0.3 * soft,
        ),
        // Front and back of the thigh, the bulge above the inner knee, the kneecap.
        ball([0.112 - inM, 0.735 - inM, 0.026], [0.058 - 0.5 * inM + 0.5 * soft, 0.17 - 2 * inM, 0.056]),
        ball([0.104 - inM, 0.74 - inM, -0.034], [0.052 - 0.5 * inM + 0.5 * soft, 0.16 - 2 * inM, 0.05]),
        ball([0.09 + 0.6 * inM, 0.605 + 2 * inM, 0.022], [0.029, 0.05, 0.032]),
        ball([0.112, 0.545, 0.034], [0.03, 0.036, 0.026]),
        ...(isRider
          ? riderCalf(soft)
          : [
              limb([0.112, 0.53, 0], [0.108, 0.115, -0.03], 0.045 + 0.3 * soft, 0.031),
              ball([0.094, 0.395, -0.03], [0.033 + 0.3 * soft, 0.105, 0.04]),
              ball([0.126, 0.41, -0.028], [0.03 + 0.3 * soft, 0.1, 0.038]),
            ]),
      ),
    ),
  );
}

/**
 * A trained calf: widest in its upper third, the inner muscle lower than the outer one, and slim above the ankle.
 * Whoever rides behind somebody looks at it.
 */
const riderCalf = (soft: number): readonly Shape[] => [
  limb([0.112, 0.53, 0], [0.109, 0.26, -0.022], 0.0385 + 0.3 * soft, 0.029),
  limb([0.109, 0.26, -0.022], [0.108, 0.115, -0.03], 0.029, 0.0245),
  ball([0.086, 0.385, -0.036], [0.037 + 0.3 * soft, 0.078, 0.043]),
  ball([0.134, 0.418, -0.032], [0.034 + 0.3 * soft, 0.07, 0.041]),
];

const apart =
  (form: Form, leg: Shape): Shape =>
  (x, y, z) =>
    leg(x - legAside(y, form), y, z);

export const feet = (form: Form): Shape =>
  mirrored(
    apart(
      form,
      blended(
        0.03,
        limb([0.108, 0.13, -0.03], [0.108, 0.07, -0.03], 0.033, 0.034),
        limb([0.107, 0.036, -0.05], [0.112, 0.031, 0.08], 0.034, 0.027),
        limb([0.112, 0.029, 0.08], [0.113, 0.023, 0.155], 0.027, 0.02),
      ),
    ),
  );

const [shoulder, elbow, wrist]: Point[] = [joints.upperarm, joints.lowerarm, joints.hand];

export function arms({ isFemale, isRider = false, girth = 0, armsDown = 0, sunkM = 0 }: Form): Shape {
  const slim = isFemale ? 0.006 : 0;
  const soft = 0.005 * girth;
  const r = isRider ? 1 : 0;
  /** Radius of the arm at the elbow. */
  const narrow = 0.035 - 0.6 * slim - 0.006 * r;
  const arm = blended(
    0.035,
    ball(
      [shoulder[0] - 0.008 + 0.004 * r, 1.449 + 0.005 * r, -0.016],
      [0.056 - slim + 0.003 * r, 0.05 - slim + 0.003 * r, 0.054 - slim],
    ),
    limb([0.2, 1.45, -0.016], elbow, 0.044 - slim + soft, narrow + 0.001 * r),
    ball([0.335, 1.452, -0.004], [0.085, 0.036 - slim + soft, 0.034 - slim]),
    ball([0.335, 1.449, -0.032], [0.1, 0.034 - slim + soft, 0.03 - slim]),
    limb(elbow, wrist, narrow, 0.0235 - 0.3 * slim - 0.0015 * r),
    // A rider's bent elbow has a tip.
    ...(isRider ? [ball([elbow[0] + 0.004, elbow[1] + 0.002, elbow[2] - 0.022], [0.02, 0.016, 0.014])] : []),
    ball([0.53, 1.452, -0.014], [0.075, 0.038 - slim + soft, 0.04 - slim]),
  );
  return hung(arm, armsDown, sunkM);
}

function hung(arm: Shape, armsDown: number, sunkM: number): Shape {
  const lowered = turned(arm, shoulder, [0, 0, -armsDown]);
  return mirrored((x, y, z) => lowered(x + sunkM, y + sunkM, z));
}

/** Each finger's root beside the middle of the hand, its length and its thickness. */
export const fingers = {
  index: { z: 0.0305, lengthM: 0.079, radius: 0.0092 },
  middle: { z: 0.0095, lengthM: 0.088, radius: 0.0094 },
  ring: { z: -0.0115, lengthM: 0.081, radius: 0.009 },
  pinky: { z: -0.0315, lengthM: 0.064, radius: 0.0081 },
} as const;
/** Joints of a finger, as shares of its length. */
export const knuckles = [0, 0.46, 0.74] as const;
/**
 * Distance from the wrist to the first joints of the fingers, and places of the thumb's joints, counted from the wrist.
 */
export const palmM = 0.09;
export const thumb: readonly Point[] = [
  [0.028, -0.008, 0.024],
  [0.058, -0.012, 0.046],
  [0.083, -0.014, 0.06],
  [0.103, -0.015, 0.068],
];

const beyond = ([x, y, z]: Point): Point => [wrist[0] + x, wrist[1] + y, wrist[2] + z];

/** How much the fingers of a hanging hand curl. */
const curl = 0.27;

export function hands({ isFemale, armsDown = 0, sunkM = 0, openHands }: Form): Shape {
  const slim = isFemale ? 0.93 : 1;
  const open = openHands ?? 0;
  const palm = blended(
    0.02,
    limb([wrist[0] - 0.03, wrist[1], wrist[2]], beyond([0.02, 0, 0]), 0.0245 * slim, 0.022 * slim),
    ...[0.026, 0.009, -0.009, -0.026].map((z) =>
      limb(beyond([0.02, 0, z * 0.7]), beyond([palmM - 0.004, 0.001, z]), 0.0145 * slim, 0.0118 * slim),
    ),
    ball(beyond([0.04, -0.008, 0.022]), [0.03, 0.015, 0.017]),
  );
  const digits = Object.values(fingers).map(({ z, lengthM, radius }) => {
    const straight = (share: number, drop: number) =>
      beyond([palmM + lengthM * share - radius * share, drop, z * (1 + 0.1 * share)]);
    // Hands that hang are never flat.
    const bent = curl * (1 - open);
    const curled = (share: number, drop: number) =>
      beyond([
        palmM + (lengthM - radius) * share * (1 - 0.5 * bent * share),
        drop - lengthM * bent * share * share * 1.3,
        z * (1 + lerp(-0.2, 0.75, open) * share),
      ]);
    const end = openHands === undefined ? straight : curled;
    const middle = end(0.5, 0.0005);
    return blended(
      0.006,
      limb(end(-0.1, 0.001), middle, radius * slim, radius * 0.95 * slim),
      limb(middle, end(1, -0.003), radius * 0.95 * slim, radius * 0.78 * slim),
    );
  });
  const thumbAt = ([x, y, z]: Point) => beyond([x, y, openHands === undefined ? z : z * lerp(0.78, 1.2, open)]);
  const thumbs = blended(
    0.008,
    ...thumb
      .slice(1)
      .map((to, i) => limb(thumbAt(thumb[i]), thumbAt(to), (0.0138 - 0.0014 * i) * slim, (0.0124 - 0.0014 * i) * slim)),
  );
  const allFingers = openHands === undefined ? union(...digits) : blended(lerp(0.013, 0.003, open), ...digits);
  return hung(blended(0.007, blended(0.018, palm, thumbs), allFingers), armsDown, sunkM);
}

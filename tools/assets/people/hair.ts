import { lerp, smoothStep } from "../../../src/core/easing";
import { ball, blended, common, grown, limb, mirrored, type Shape, union, without } from "../kit/shapes";
import { noise3 } from "../kit/noise";
import { braincase } from "../riders/body/head";
import type { PersonLook } from "./looks";

/** Hair on the head of somebody 1.81 m tall. */
export function hairShape(look: PersonLook, isLow = false): Shape {
  const all = freeHair(look, isLow);
  // Only what hangs out from below a cap's rim: with few triangles the rest would come through it.
  return look.cap ? common(isLow ? grown(all, -0.01) : all, (_, y, z) => y - capRim(z) - (isLow ? 0.016 : 0.006)) : all;
}

function freeHair({ hair, isFemale }: PersonLook, isLow: boolean): Shape {
  const skull = braincase(isFemale);
  if (isLow) return simpleHair(skull, hair);
  const strands: Shape = (x, y, z) => 0.008 + 0.006 * noise3(x * 60, y * 18, z * 60) + 0.012 * smoothStep(1.73, 1.81, y);
  if (hair === "bob" || hair === "long") {
    const fall = hair === "long" ? limb([0, 1.7, -0.03], [0, 1.5, -0.078], 0.079, 0.056) : limb([0, 1.7, -0.022], [0, 1.635, -0.024], 0.083, 0.079);
    // Its ends are of different length.
    const endM = hair === "long" ? 1.475 : 1.597;
    const ends: Shape = (x, y, z) => endM + 0.012 * Math.sin(x * 75 + z * 40) + 0.008 * Math.sin(x * 170) + 0.12 * Math.max(0, z) - y;
    return without(0.012, common(grown(blended(0.03, skull, fall), strands), ends), faceWindow);
  }
  const curls: Shape = (x, y, z) => 0.024 + 0.008 * noise3(x * 45, y * 45, z * 45) + 0.01 * smoothStep(1.7, 1.76, y);
  const cropped = without(0.008, common(grown(skull, hair === "curls" ? curls : strands), hairline(isFemale)), ears);
  return styled(cropped, hair, ball([0, 1.772, -0.122], [0.04, 0.036, 0.036]));
}

/** What else short hair can be: tied up behind, or only left around the head. */
function styled(cropped: Shape, hair: PersonLook["hair"], bun: Shape): Shape {
  if (hair === "hat") return common(cropped, (_, y) => y - 1.752);
  if (hair === "bald") return common(cropped, (_, y, z) => y - 1.742 + 0.7 * Math.max(0, z));
  if (hair === "ponytail") return union(cropped, blended(0.012, ball([0, 1.768, -0.118], 0.027), limb([0, 1.755, -0.138], [0, 1.585, -0.142], 0.03, 0.016)));
  return hair === "bun" ? union(cropped, bun) : cropped;
}

/** With few triangles one slanted cut has to do: from the forehead to the jaw, or to the nape. */
function simpleHair(skull: Shape, hair: PersonLook["hair"]): Shape {
  const isLong = hair === "bob" || hair === "long";
  if (!isLong) {
    const cropped = common(grown(skull, hair === "curls" ? 0.034 : 0.024), (_, y, z) => 1.762 - 0.8 * (0.08 - z) - y);
    return styled(cropped, hair, ball([0, 1.772, -0.122], 0.038));
  }
  const fall = hair === "long" ? limb([0, 1.7, -0.03], [0, 1.52, -0.075], 0.079, 0.06) : limb([0, 1.7, -0.022], [0, 1.65, -0.024], 0.083, 0.08);
  return common(common(grown(blended(0.03, skull, fall), 0.012), (_, y, z) => z - 0.46 * (y - 1.605)), (_, y) => (hair === "long" ? 1.48 : 1.6) - y);
}

/** What long hair leaves free: an oval from the forehead to the chin, and all that lies before it. */
const faceWindow: Shape = (x, y, z) => {
  const fromMiddle = Math.hypot(x / 0.06, (y - 1.672) / 0.094) - 1;
  return Math.max(0.06 * fromMiddle, 0.022 - z);
};
const ears = mirrored(ball([0.09, 1.676, -0.01], [0.03, 0.036, 0.021]));

/** Over the forehead, back at the temples, down before the ears, and low in the nape. */
function hairline(isFemale: boolean): Shape {
  const nape = isFemale ? 1.65 : 1.632;
  return (x, y, z) => {
    const temple = (isFemale ? 0.006 : 0.014) * smoothStep(0.02, 0.05, Math.abs(x)) * smoothStep(0.03, 0.05, z);
    const front = 1.766 + temple + 0.003 * Math.sin(x * 110);
    return lerp(front, lerp(1.69, nape + 0.22 * Math.abs(x) + 0.003 * Math.sin(x * 160), smoothStep(0.005, -0.05, z)), smoothStep(0.05, 0.022, z)) - y;
  };
}

/** A flat cap, pulled down to the forehead, with a short peak. */
export function hatShape(): Shape {
  const crown = without(0.012, blended(0.03, grown(braincase(false), 0.016), ball([0, 1.788, 0.018], [0.094, 0.03, 0.108])), (_, y, z) => y - 1.752 - 0.16 * Math.min(0, z));
  return blended(0.008, crown, ball([0, 1.752, 0.094], [0.064, 0.0085, 0.05]));
}

/** It sits lower at the back. */
export const capRim = (z: number): number => 1.748 + 0.12 * Math.min(0, z);

/** Its peak shades the eyes. */
export function capShape(isFemale: boolean): Shape {
  const crown = common(grown(braincase(isFemale), 0.025), (_, y, z) => capRim(z) - y);
  return blended(0.006, crown, ball([0, 1.748, 0.1], [0.072, 0.008, 0.085]));
}

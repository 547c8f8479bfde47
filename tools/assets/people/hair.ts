import { lerp, smoothStep } from "../../../src/core/easing";
import { ball, blended, common, grown, limb, type Shape, union, without } from "../kit/shapes";
import { noise3 } from "../kit/noise";
import { braincase } from "../riders/body/head";
import type { PersonLook } from "./looks";

/** Hair on the head of somebody 1.81 m tall. */
export function hairShape({ hair, isFemale }: PersonLook): Shape {
  const skull = braincase(isFemale);
  const strands: Shape = (x, y, z) => 0.009 + 0.005 * noise3(x * 60, y * 18, z * 60) + 0.008 * smoothStep(1.75, 1.81, y);
  // From the forehead over the ears down to the nape.
  const above = (front: number, back: number): Shape => (x, y, z) => lerp(front, back, smoothStep(0.052, -0.03, z)) + 0.004 * Math.sin(x * 90) - y;
  if (hair === "bob" || hair === "long") {
    const fall = hair === "long" ? limb([0, 1.7, -0.045], [0, 1.48, -0.07], 0.07, 0.05) : limb([0, 1.7, -0.03], [0, 1.625, -0.032], 0.074, 0.07);
    const open: Shape = (x, y, z) => z - 0.03 - 0.5 * Math.max(0, y - 1.74) - (y > 1.768 ? 0.2 : 0);
    return common(common(grown(blended(0.03, skull, fall), strands), above(1.7, hair === "long" ? 1.45 : 1.6)), open);
  }
  const cropped = common(grown(skull, strands), above(1.766, isFemale ? 1.655 : 1.64));
  if (hair === "hat") return common(cropped, (_, y) => y - 1.752);
  return hair === "bun" ? union(cropped, ball([0, 1.765, -0.125], 0.037)) : cropped;
}

/** A felt hat with a flat crown. */
export function hatShape(): Shape {
  const crown = without(0.03, ball([0, 1.765, -0.008], [0.09, 0.115, 0.109]), (_, y) => 1.838 - y, (_, y) => y - 1.75);
  return blended(0.01, crown, ball([0, 1.757, 0], [0.113, 0.007, 0.137]));
}

/** It sits lower at the back, and its peak shades the eyes. */
export function capShape(isFemale: boolean): Shape {
  const crown = common(grown(braincase(isFemale), 0.025), (_, y, z) => 1.748 + 0.12 * Math.min(0, z) - y);
  return blended(0.006, crown, ball([0, 1.748, 0.1], [0.072, 0.008, 0.085]));
}

import { smoothStep } from "../../../src/core/easing";
import { ball, blended, common, grown, limb, type Shape, without } from "../kit/shapes";
import { type Form, joints } from "../riders/body/form";
import { arms, feet, legs } from "../riders/body/limbs";
import { trunk } from "../riders/body/trunk";
import type { PersonLook } from "./looks";

const below = (height: number): Shape => (_, y) => y - height;
const above = (height: number): Shape => (_, y) => height - y;
const folds = (strength: number): Shape => (x, y, z) => strength * Math.sin(y * 48 + 4 * Math.sin(x * 15 + z * 12));

/** Clothes are the body itself, grown outwards and cut at hems, so they always fit. */
export function clothes(form: Form, { jacket, jacketHemM = 0, opensAtM = 1.2, legs: cut, isFemale }: PersonLook, isLow = false) {
  const [torso, limbs, sleeves] = [trunk(form), legs(form), arms(form)];
  const { armsDown = 0, sunkM = 0 } = form;
  const [shoulderX, shoulderY] = joints.upperarm;
  const [sin, cos] = [Math.sin(armsDown), Math.cos(armsDown)];
  /** The arm, so many metres from the shoulder and further. */
  const beyond = (metres: number): Shape => (x, y) => {
    const [out, up] = [Math.abs(x) - shoulderX + sunkM, y - shoulderY + sunkM];
    return Math.max(metres - out * cos + up * sin, -0.085 - out * sin - up * cos);
  };
  const collar = limb([0, 1.492, -0.008], [0, 1.66, 0.012], 0.063, 0.08);
  const upper = blended(0.03, torso, sleeves);

  const wide = cut === "tight" ? 0.005 : 0.011;
  const trouserWidth: Shape = (x, y, z) => wide + (cut === "tight" ? 0 : 0.018 * smoothStep(0.5, 0.15, y)) + folds(cut === "tight" ? 0.0006 : 0.0016)(x, y, z);
  const skirt = blended(0.05, grown(torso, 0.022), limb([0, 0.94, -0.004], [0, 0.52, 0], 0.15, 0.192));
  // What hangs over the trousers must clear them, also where the hips move.
  const hips = ball([0, 0.875, -0.01], [0.178, 0.2, 0.124]);
  // It falls from the chest and doesn't follow the waist.
  const waist = ball([0, 1.12, 0], isFemale ? [0.136, 0.2, 0.1] : [0.158, 0.24, 0.112]);
  const covered = blended(0.05, upper, hips, waist, limbs);
  const shirtWidth: Shape = (x, y, z) => (cut === "skirt" ? 0.007 : 0.01 + 0.004 * smoothStep(1.1, 0.95, y)) + folds(0.002)(x, y, z);
  const shirtHem = cut === "skirt" ? 1.0 : isFemale ? 0.9 : 0.89;
  const shirt = without(0.01, grown(cut === "skirt" ? upper : covered, shirtWidth), below(shirtHem), collar, beyond(0.486));

  const hem = joints.thigh[1] - jacketHemM - 0.03;
  // Down the front runs a seam, and from there up it widens towards the collar. With few triangles, a seam would tear the jacket.
  const seamM = isLow ? -0.008 : 0.007;
  const opening: Shape = (x, y, z) => z < 0.02 ? 1 : Math.abs(x) - seamM - 0.16 * Math.max(0, y - opensAtM);
  const jacketWidth: Shape = (x, y, z) => 0.02 + 0.006 * smoothStep(1.1, 0.9, y) - 0.004 * smoothStep(0.18, 0.24, Math.abs(x)) + folds(0.0022)(x, y, z);
  const coat = without(0.008, grown(covered, jacketWidth), below(hem), limb([0, 1.497, -0.008], [0, 1.66, 0.012], 0.068, 0.085), beyond(0.482), opening);

  return {
    trousers: cut === "skirt" ? without(0.008, skirt, below(0.55), above(1.035)) : without(0.008, grown(blended(0.05, torso, limbs), trouserWidth), below(0.05), above(1)),
    shirt: jacket ? common(shirt, (x, y, z) => Math.max(Math.abs(x) - 0.1, 0.99 - y, 0.01 - z)) : shirt,
    jacket: jacket ? coat : undefined,
    bareLegs: cut === "skirt" ? without(0.005, limbs, below(0.06), above(0.6)) : undefined,
    shoes: without(0.005, grown(feet(form), 0.007), below(0), above(0.115)),
  };
}

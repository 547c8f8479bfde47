import { lerp, smoothStep } from "../../../src/core/easing";
import { ball, blended, common, grown, limb, mirrored, type Shape, without } from "../kit/shapes";
import { type Form, joints, legAside } from "../riders/body/form";
import { neck } from "../riders/body/head";
import { arms, feet, legs } from "../riders/body/limbs";
import { trunk } from "../riders/body/trunk";
import type { PersonLook } from "./looks";

const below =
  (height: number): Shape =>
  (_, y) =>
    y - height;
const above =
  (height: number): Shape =>
  (_, y) =>
    height - y;
/** Folds of cloth that hangs: few, and slanted. */
const folds =
  (strength: number): Shape =>
  (x, y, z) =>
    strength * Math.sin(y * 42 + 5 * Math.sin(x * 13 + z * 10)) * (0.6 + 0.4 * Math.sin(x * 31 - y * 9));

/** Loose trouser legs are a little too long, so that their cloth piles up above the shoes. */
const rumpled: Shape = (x, y, z) => 0.007 * smoothStep(0.27, 0.12, y) * Math.sin(y * 95 + 9 * z + 6 * x);

const looseFolds: Shape = (x, y, z) =>
  0.0054 * smoothStep(0.5, 0.15, y) + folds(0.004 + 0.002 * smoothStep(0.3, 0.12, y))(x, y, z);
const trouserFolds: Record<PersonLook["legs"], Shape> = {
  tight: folds(0.0008),
  loose: (x, y, z) => looseFolds(x, y, z) + rumpled(x, y, z),
  skirt: looseFolds,
};

/** The lower half of a trouser leg. */
const pipe = limb([0.111, 0.56, -0.002], [0.109, 0.02, -0.02], 0.05, 0.058);

/**
 * Cloth falls straight from chest and shoulder blades: it follows neither the waist nor the seat, and clears the
 * trousers, also where the hips move.
 */
function drape({ isFemale, girth = 0 }: Form): Shape {
  const softM = 0.012 * girth;
  const [chest, hem] = isFemale
    ? [
        [0.134, 0.106],
        [0.184, 0.134],
      ]
    : [
        [0.156, 0.11],
        [0.186, 0.132],
      ];
  return (x, y, z) => {
    const fallen = smoothStep(1.36, 0.9, y);
    const [halfWidth, halfDepth] = [0, 1].map((axis) => lerp(chest[axis], hem[axis], fallen) + softM);
    const out = Math.hypot(x / halfWidth, (z + 0.01 + 0.006 * fallen) / halfDepth);
    return Math.max((out - 1) * halfDepth, y - 1.34);
  };
}

/** Clothes are the body itself, grown outwards and cut at hems, so they always fit. */
export function clothes(
  form: Form,
  { jacket, jacketHemM = 0, opensAtM = 1.2, legs: cut, isFemale, belly = 0 }: PersonLook,
  isLow = false,
) {
  const [torso, limbs, sleeves] = [trunk(form), legs(form), arms(form)];
  const { armsDown = 0, sunkM = 0 } = form;
  const [shoulderX, shoulderY] = joints.upperarm;
  const [sin, cos] = [Math.sin(armsDown), Math.cos(armsDown)];
  /** The part of an arm that is further from the shoulder than so many metres. */
  const beyond =
    (metres: number): Shape =>
    (x, y) => {
      const [out, up] = [Math.abs(x) - shoulderX + sunkM, y - shoulderY + sunkM];
      return Math.max(metres - out * cos + up * sin, -0.085 - out * sin - up * cos);
    };
  const collar = limb([0, 1.492, -0.008], [0, 1.66, 0.012], 0.063, 0.08);
  const paunch: readonly Shape[] =
    belly > 0 ? [ball([0, 1.075, 0.035 + 0.03 * belly], [0.145 + 0.02 * belly, 0.135, 0.085 + 0.035 * belly])] : [];
  // Necks stand out behind the trunk: cloth goes around them there.
  const bareNeck = neck(form);
  const nape: Shape = (x, y, z) => Math.max(bareNeck(x, y, z), y - 1.512, z + 0.035);
  const upper = blended(0.03, torso, sleeves, nape);

  const wide = cut === "tight" ? 0.005 : 0.011;
  // How far trousers stand off the legs. They lie close where a shirt or a jacket falls over them.
  const trouserWidth: Shape = (x, y, z) => (1 - 0.85 * smoothStep(0.8, 0.9, y)) * (wide + trouserFolds[cut](x, y, z));
  const skirt = blended(
    0.05,
    grown(torso, (_, y) => 0.014 + 0.008 * smoothStep(1.03, 0.93, y)),
    limb([0, 0.84, -0.004], [0, 0.52, 0.014], 0.15, 0.196),
  );
  const covered = blended(0.03, upper, drape(form), ...paunch);
  // Loose trousers fall straight from the knees, and their hems rest on the shoes, higher in front than behind.
  const tube = mirrored((x, y, z) => pipe(x - legAside(y, form), y, z));
  const trouserLegs = cut === "loose" ? blended(0.04, limbs, tube) : limbs;
  const trouserHem: Shape = cut === "loose" ? (_, y, z) => y - 0.034 - 0.42 * Math.max(0, z + 0.02) : below(0.05);
  // How much further in a shirt lies below a jacket in the simple form: with few triangles it would come through.
  const sunkenM = jacket && isLow ? 0.014 : 0;
  const wideM = (y: number) =>
    cut === "skirt" ? 0.007 - 0.008 * smoothStep(1.06, 1.03, y) : 0.01 + 0.004 * smoothStep(1.1, 0.95, y);
  const shirtWidth: Shape = (x, y, z) => -sunkenM + wideM(y) + folds(0.0045)(x, y, z);
  const shirtHem = cut === "skirt" ? 1.0 : isFemale ? 0.915 : 0.9;
  const shirt = without(
    0.01,
    grown(cut === "skirt" ? upper : covered, shirtWidth),
    below(shirtHem),
    collar,
    beyond(0.486),
  );

  const hem = joints.thigh[1] - jacketHemM - 0.03;
  // The jacket's opening: a seam down the front, which widens towards the collar from `opensAtM` up. With few
  // triangles, a seam would tear the jacket, so there is none.
  const seamM = isLow ? -0.008 : 0.007;
  const opening: Shape = (x, y, z) => (z < 0.02 ? 1 : Math.abs(x) - seamM - 0.16 * Math.max(0, y - opensAtM));
  const jacketWidth: Shape = (x, y, z) =>
    0.02 + 0.006 * smoothStep(1.1, 0.9, y) - 0.004 * smoothStep(0.18, 0.24, Math.abs(x)) + folds(0.0045)(x, y, z);
  const coat = without(
    0.008,
    grown(covered, jacketWidth),
    below(hem),
    limb([0, 1.497, -0.008], [0, 1.66, 0.012], 0.068, 0.085),
    beyond(0.482),
    opening,
  );

  return {
    shirtHem,
    hem,
    trousers:
      cut === "skirt"
        ? without(0.008, skirt, below(0.55), above(1.035))
        : without(0.008, grown(blended(0.05, torso, trouserLegs), trouserWidth), trouserHem, above(1)),
    shirt: jacket ? common(shirt, (x, y, z) => Math.max(Math.abs(x) - 0.1, 0.99 - y, 0.01 - z)) : shirt,
    jacket: jacket ? coat : undefined,
    bareLegs: cut === "skirt" ? without(0.005, limbs, below(0.06), above(0.6)) : undefined,
    shoes: without(0.005, grown(feet(form), 0.007), below(0), above(0.115)),
  };
}

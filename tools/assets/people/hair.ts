import { lerp, smoothStep } from "../../../src/core/easing";
import { ball, blended, common, grown, limb, mirrored, type Shape, without } from "../kit/shapes";
import type { Mesh } from "../kit/mesh";
import { noise3 } from "../kit/noise";
import { braincase } from "../riders/body/head";
import { locksOf } from "./locks";
import type { PersonLook } from "./looks";

/** Bulges over the ears, which push long hair out. */
const earCover = mirrored(ball([0.07, 1.675, -0.014], [0.0225, 0.045, 0.034]));

/** Builds hair that is combed from a parting. `skin` is that of head and neck. */
export function combedHair(
  { hair, isFemale, cap }: PersonLook,
  skin: Shape,
  isLow: boolean,
  simpleLocks: number,
): Mesh | undefined {
  if (cap || hair === "hat" || hair === "bald") return undefined;
  const skull = braincase(isFemale);
  const parting = isFemale ? 0.014 : 0.03;
  const [thickM, topM] = isLow ? [0.016, 0.002] : [0.0075, 0.014];
  if (hair === "bob" || hair === "long") {
    const isLong = hair === "long";
    const fall = isLong
      ? limb([0, 1.7, -0.03], [0, 1.5, -0.078], 0.084, 0.062)
      : limb([0, 1.7, -0.022], [0, 1.62, -0.024], 0.088, 0.083);
    return locksOf({
      hair: grown(blended(0.03, skull, fall, earCover), (_, y) => thickM + topM * smoothStep(1.74, 1.8, y)),
      skin,
      locks: isLow ? simpleLocks : isLong ? 8 : 7,
      rows: isLow ? 3 : 6,
      partingM: parting,
      face: 1.05,
      forehead: 0.2,
      endM: (direction) => (isLong ? 1.49 : 1.6) + 0.03 * smoothStep(1.6, 1, direction),
      hangs: true,
      isLow,
    });
  }
  const isCurly = hair === "curls";
  return locksOf({
    hair: grown(skull, isCurly ? 0.026 : (_, y) => thickM + topM * smoothStep(1.73, 1.8, y)),
    skin,
    locks: isLow ? simpleLocks : 8,
    rows: isLow ? 2 : isCurly ? 6 : 4,
    partingM: isCurly ? 0 : parting,
    curlM: isCurly ? (isLow ? 0.003 : 0.009) : 0,
    face: 1.12,
    forehead: isFemale ? 0.28 : 0.42,
    // Short hair ends low in front of the ears, higher over them, and lowest in the nape.
    endM: (direction) =>
      lerp(
        lerp(1.685, 1.716, smoothStep(1.15, 1.4, direction)),
        isLow ? 1.66 : isFemale ? 1.65 : 1.635,
        smoothStep(1.75, 2.3, direction),
      ),
    hangs: false,
    isLow,
  });
}

/** Hair that is tied up behind. */
export function tiedHair({ hair }: PersonLook): Shape | undefined {
  if (hair === "ponytail")
    return blended(0.012, ball([0, 1.768, -0.118], 0.027), limb([0, 1.755, -0.138], [0, 1.585, -0.142], 0.03, 0.016));
  return hair === "bun" ? ball([0, 1.772, -0.122], [0.04, 0.036, 0.036]) : undefined;
}

/** The part of a head that is left below combed hair, for simple forms. */
export function belowHair({ hair }: PersonLook): Shape {
  const sidesM = hair === "long" || hair === "bob" ? 1.5 : 1.69;
  return (x, y, z) =>
    Math.max(
      y - 1.75 - Math.max(0, z) - 0.3 * Math.min(0, z),
      Math.min(Math.abs(x) - 0.06, y - sidesM),
      Math.min(-0.08 - z, y - 1.67),
    );
}

/** Hair as it is seen below hats and caps, and around a bald head. */
export function hairShape({ hair, isFemale, cap }: PersonLook, isLow = false): Shape {
  const skull = braincase(isFemale);
  const strands: Shape = (x, y, z) =>
    0.008 + 0.006 * noise3(x * 60, y * 18, z * 60) + 0.012 * smoothStep(1.73, 1.81, y);
  const cropped = isLow
    ? common(grown(skull, 0.024), (_, y, z) => 1.762 - 0.8 * (0.08 - z) - y)
    : without(0.008, common(grown(skull, strands), hairline(isFemale)), ears);
  // Below a cap there is only the hair that hangs out from its rim: with few triangles the rest would come through it.
  if (cap) return common(isLow ? grown(cropped, -0.01) : cropped, (_, y, z) => y - capRim(z) - (isLow ? 0.016 : 0.006));
  return common(cropped, hair === "hat" ? (_, y) => y - 1.752 : (_, y, z) => y - 1.742 + 0.7 * Math.max(0, z));
}

const ears = mirrored(ball([0.09, 1.676, -0.01], [0.03, 0.036, 0.021]));

/** The hairline: over the forehead, back at the temples, down in front of the ears, and low in the nape. */
function hairline(isFemale: boolean): Shape {
  const nape = isFemale ? 1.65 : 1.632;
  return (x, y, z) => {
    const temple = (isFemale ? 0.006 : 0.014) * smoothStep(0.02, 0.05, Math.abs(x)) * smoothStep(0.03, 0.05, z);
    const front = 1.766 + temple + 0.003 * Math.sin(x * 110);
    return (
      lerp(
        front,
        lerp(1.69, nape + 0.22 * Math.abs(x) + 0.003 * Math.sin(x * 160), smoothStep(0.005, -0.05, z)),
        smoothStep(0.05, 0.022, z),
      ) - y
    );
  };
}

/** A flat cap, pulled down to the forehead, with a short peak. */
export function hatShape(): Shape {
  const crown = without(
    0.012,
    blended(0.03, grown(braincase(false), 0.016), ball([0, 1.788, 0.018], [0.094, 0.03, 0.108])),
    (_, y, z) => y - 1.752 - 0.16 * Math.min(0, z),
  );
  return blended(0.008, crown, ball([0, 1.752, 0.094], [0.064, 0.0085, 0.05]));
}

/** Height of a cap's rim, which sits lower at the back. */
export const capRim = (z: number): number => 1.748 + 0.12 * Math.min(0, z);

/** A cap whose peak shades the eyes. */
export function capShape(isFemale: boolean): Shape {
  const crown = common(grown(braincase(isFemale), 0.025), (_, y, z) => capRim(z) - y);
  return blended(0.006, crown, ball([0, 1.748, 0.1], [0.072, 0.008, 0.085]));
}

import { ball, blended, without, limb, mirrored, type Shape } from "../../kit/shapes";
import type { Form } from "./form";

/** Shape of the skull, on which hair and hats lie. */
export const braincase = (isFemale: boolean): Shape =>
  isFemale
    ? ball([0, 1.7215, -0.0093], [0.0745, 0.0885, 0.0975])
    : ball([0, 1.7215, -0.0105], [0.0765, 0.0885, 0.0975]);

/** Bare skull, face and ears, down to the middle of the neck. */
export function head({ isFemale, isRider = false, girth = 0, age = 0, africanFace = 0, asianFace = 0 }: Form): Shape {
  const f = isFemale ? 1 : 0;
  const full = 0.006 * girth;
  /** Trained people have little fat below their jaws. */
  const lean = isRider ? 1 : 0;
  const skull = blended(
    0.05,
    braincase(isFemale),
    ball([0, 1.668, 0.022], [0.0575 - 0.004 * f + 0.003 * asianFace, 0.078, 0.058 + 0.002 * asianFace]),
  );
  const jaw = blended(
    0.04,
    mirrored(
      limb(
        [0.0355 - 0.007 * f + full, 1.634, -0.004],
        [0.012 - 0.005 * f, 1.594 + 0.003 * f, 0.056],
        0.0175 - 0.002 * lean,
        0.0155 - 0.002 * f + 0.5 * full - 0.002 * lean,
      ),
    ),
    mirrored(
      ball(
        [0.021, 1.638, 0.036],
        [0.0275 - 0.0045 * f + full - 0.003 * lean, 0.036 - 0.003 * age - 0.003 * lean, 0.034 + 0.5 * full],
      ),
    ),
    ball([0, 1.637, 0.053], [0.027, 0.021, 0.025]),
    ball([0, 1.594 + 0.004 * f, 0.067 - 0.001 * f], [0.0175 - 0.005 * f, 0.0165, 0.017 - 0.002 * f]),
  );
  const cheekbones = mirrored(ball([0.044, 1.676, 0.05 + 0.003 * asianFace], [0.022, 0.015, 0.0225 + 0.001 * f]));
  const brow = mirrored(limb([0.01, 1.713, 0.0795 - 0.0025 * f], [0.042, 1.7155, 0.0635], 0.0115 - 0.0012 * f, 0.0095));
  const sockets = mirrored(ball([0.0325, 1.696, 0.0955], [0.02, 0.0125, 0.0195]));
  const face = without(0.014, blended(0.022, blended(0.045, skull, jaw), cheekbones, brow), sockets);
  const eyeballs = mirrored(ball([0.0318, 1.6965, 0.0665], 0.0128));

  const tip = 0.104 - 0.003 * f - 0.004 * asianFace - 0.002 * africanFace;
  const wide = 1 + 0.3 * africanFace + 0.1 * asianFace - 0.08 * f;
  const nose = blended(
    0.011,
    limb([0, 1.7035, 0.083 - 0.003 * asianFace], [0, 1.6685 + 0.002 * f, tip], 0.0055, 0.0085 - 0.0016 * f),
    mirrored(ball([0.0098 * wide, 1.6635, 0.0925], [0.0072 * wide, 0.0065, 0.0095])),
  );
  const thick = 1 + 0.12 * f + 0.4 * africanFace - 0.25 * age;
  const lips = blended(
    0.005,
    ball([0, 1.6408, 0.0885], [0.022 - 0.002 * f, 0.0052 * thick, 0.0075 * thick]),
    ball([0, 1.6312, 0.087], [0.0185 - 0.001 * f, 0.0058 * thick, 0.008 * thick]),
  );
  const ears = mirrored(
    without(
      0.006,
      ball([0.0785, 1.675, -0.014], [0.0095, 0.0315, 0.0175]),
      ball([0.0885, 1.678, -0.009], [0.0075, 0.021, 0.0105]),
    ),
  );
  return blended(0.008, blended(0.014, blended(0.005, face, eyeballs), nose), lips, ears);
}

export function neck({ isFemale, isRider = false, girth = 0 }: Form): Shape {
  const r = isRider ? 1 : 0;
  const radius = (isFemale ? 0.047 : 0.059) + 0.006 * girth - 0.004 * r;
  return blended(
    0.03,
    limb([0, 1.45, -0.032], [0, 1.64, -0.014 - 0.008 * r], radius + 0.004, radius - 0.002),
    // The muscles from behind the ears to the collarbones.
    mirrored(limb([0.052, 1.63, -0.022], [0.022, 1.478, 0.018], 0.014, 0.012)),
  );
}

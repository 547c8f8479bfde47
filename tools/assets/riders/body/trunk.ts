import { ball, blended, limb, mirrored, type Shape } from "../../kit/shapes";
import { type Form, joints } from "./form";

/** The body from the crotch to the shoulders, smooth as under lycra. */
export function trunk({ isFemale, isRider = false, girth = 0, age = 0, sunkM = 0 }: Form): Shape {
  const f = isFemale ? 1 : 0;
  const r = isRider ? 1 : 0;
  /** Strength of a rider's features that men have more than women. */
  const broad = r * (1 - 0.7 * f);
  const soft = 0.012 * girth;
  const shoulder = joints.upperarm[0] - 0.012 * f - sunkM;
  const core = blended(
    0.1,
    ball([0, 0.985, -0.008 + 0.008 * r], [0.158 + 0.014 * f - 0.014 * broad + soft, 0.115, 0.108 - 0.008 * r + soft]),
    ball(
      [0, 1.125, 0.002 - 0.008 * r + soft],
      [0.136 - 0.014 * f + 1.6 * soft, 0.13, 0.096 - 0.008 * f + 1.8 * soft + 0.006 * age],
    ),
    ball([0, 1.3, -0.012], [0.158 - 0.012 * f + soft, 0.17, 0.11 - 0.008 * f + 0.6 * soft]),
  );
  const girdle = blended(
    0.05,
    limb([-0.13, 1.432 - sunkM, -0.022], [0.13, 1.432 - sunkM, -0.022], 0.056 - 0.006 * f),
    mirrored(
      limb(
        [0.02, 1.515, -0.04],
        [shoulder - 0.035 + 0.006 * r, 1.458 - sunkM + 0.008 * r, -0.022],
        0.04 - 0.006 * f,
        0.036 - 0.004 * f,
      ),
    ),
  );
  const back = mirrored(
    blended(
      0.05,
      ball([0.085 + 0.007 * broad, 1.365 + 0.012 * r, -0.083 - 0.012 * r], [0.062, 0.085, 0.034]),
      ball([0.112 + 0.009 * r, 1.27 + 0.03 * r, -0.045], [0.05 - 0.006 * f, 0.13, 0.062]),
    ),
  );
  const seat = mirrored(
    ball(
      [0.077 - 0.011 * r, 0.945 - 0.006 * age - 0.012 * r, -0.066 + 0.012 * r],
      [0.083 - 0.017 * r + 0.5 * soft, 0.098 - 0.006 * r, 0.073 + 0.004 * f - 0.002 * r + 0.5 * soft],
    ),
  );
  const chest = isFemale
    ? mirrored(ball([0.07, 1.31 - 0.012 * age, 0.072], [0.06, 0.064, 0.048 + 0.5 * soft]))
    : mirrored(ball([0.078, 1.345, 0.05], [0.09, 0.085, 0.046]));
  const body = blended(0.045 - 0.015 * r, blended(0.07, core, girdle, chest), back, seat);
  // Tight cloth spans the spine, and softens the cleft.
  return isRider
    ? blended(0.05, body, ball([0, 1.4, -0.066], [0.06, 0.12, 0.036]), ball([0, 0.95, -0.05], [0.03, 0.08, 0.04]))
    : body;
}

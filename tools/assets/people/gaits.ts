import { lerp, smoothStep } from "../../../src/core/easing";

/** A way to walk or run, for somebody 1.81 m tall; angles in radians. */
export interface Gait {
  durationS: number;
  /** Metres covered by two steps. */
  cycleM: number;
  /** Share of the time that a foot is on the ground, and how far ahead of the hip it lands. */
  planted: number;
  aheadM: number;
  liftM: number;
  /** How far the toes are up when the foot lands, and the heel when it leaves. */
  landing: number;
  leaving: number;
  /** Each foot's distance from the middle. */
  apart: number;
  /** Distance from hip to ankle while the leg bears the weight. */
  legM: number;
  lean: number;
  twist: number;
  armSwing: number;
  elbow: number;
  armsIn: number;
}

export const gaits = {
  walk: {
    durationS: 1.08,
    cycleM: 1.42,
    planted: 0.61,
    aheadM: 0.335,
    liftM: 0.055,
    landing: 0.3,
    leaving: 0.75,
    apart: 0.085,
    legM: 0.885,
    lean: 0.04,
    twist: 0.07,
    armSwing: 0.42,
    elbow: 0.2,
    armsIn: 0,
  },
  run: {
    durationS: 0.7,
    cycleM: 2.65,
    planted: 0.3,
    aheadM: 0.28,
    liftM: 0.3,
    landing: 0.05,
    leaving: 0.95,
    apart: 0.06,
    legM: 0.87,
    lean: 0.16,
    twist: 0.1,
    armSwing: 0.62,
    elbow: 1.45,
    armsIn: 0.8,
  },
} satisfies Record<string, Gait>;

/** Height of the ankle above the sole; then how far heel and ball, on which a foot rolls, lie ahead of the ankle. */
const ankleM = 0.085;
const [heelM, ballM] = [-0.045, 0.13];
const hipM = 0.971;

/** Height and depth of the ankle, and how far the heel is up, at a share of the cycle; the foot lands at 0. */
export function footAt(
  { cycleM, planted, aheadM, liftM, landing, leaving }: Gait,
  time: number,
): { ankle: [y: number, z: number]; tilt: number } {
  const share = time - Math.floor(time);
  const behindM = aheadM - planted * cycleM;
  if (share < planted) {
    const done = share / planted;
    const tilt =
      -landing * smoothStep(0.16, 0, done) + (leaving * smoothStep(0.55, 1.08, done)) / smoothStep(0.55, 1.08, 1);
    return rolled(aheadM - share * cycleM, 0, tilt);
  }
  const done = (share - planted) / (1 - planted);
  // Speed of the foot just after it leaves and just before it lands: the ground still takes it along a little.
  const speedM = -0.45 * cycleM * (1 - planted);
  const [square, cube] = [done * done, done ** 3];
  const z =
    (2 * cube - 3 * square + 1) * behindM +
    (cube - 2 * square + done) * speedM +
    (3 * square - 2 * cube) * aheadM +
    (cube - square) * speedM;
  const tilt = lerp(leaving, -landing, smoothStep(0, 0.85, done));
  return rolled(z, liftM * Math.sin(Math.PI * Math.min(1, done) ** 0.75) ** 2, tilt);
}

/** Places a tilted foot, which stands on its heel or on its ball. */
function rolled(footprintM: number, liftM: number, tilt: number): { ankle: [number, number]; tilt: number } {
  const pivot = tilt > 0 ? ballM : heelM;
  const [sin, cos] = [Math.sin(tilt), Math.cos(tilt)];
  return { ankle: [liftM + ankleM * cos + pivot * sin, footprintM + pivot + ankleM * sin - pivot * cos], tilt };
}

/** How far the hips sink, so that both feet reach their places without a jerk. */
export function pelvisDrops(gait: Gait): (share: number) => number {
  const count = 48;
  const needed = Array.from({ length: count }, (_, i) =>
    Math.max(
      ...[0, 0.5].map((later) => {
        const share = i / count + later;
        const {
          ankle: [y, z],
        } = footAt(gait, share);
        return share % 1 < gait.planted ? hipM - y - Math.sqrt(gait.legM ** 2 - z * z) : 0;
      }),
      0.012,
    ),
  );
  const around = (values: readonly number[], i: number, width: number) =>
    Array.from({ length: 2 * width + 1 }, (_, k) => values[(i + k - width + count) % count]);
  const highest = needed.map((_, i) => Math.max(...around(needed, i, 3)));
  const smooth = highest.map((_, i) => around(highest, i, 3).reduce((sum, value) => sum + value, 0) / 7);
  return (share) => smooth[Math.round(share * count) % count];
}

import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";
import type { Coat, QuadrupedForm } from "./form";

const crest = { from: [1.56, 0.62], to: [1.92, 1.08] } as const;

/** Mane, tail and lower legs have a colour of their own. */
function hairAt([x, y, z]: Point): number {
  const [alongY, alongZ] = [crest.to[0] - crest.from[0], crest.to[1] - crest.from[1]];
  const share = Math.min(1, Math.max(0, ((y - crest.from[0]) * alongY + (z - crest.from[1]) * alongZ) / (alongY ** 2 + alongZ ** 2)));
  const fromCrest = Math.hypot(y - crest.from[0] - share * alongY, z - crest.from[1] - share * alongZ);
  return Math.max(0.085 - fromCrest - (x < 0 ? 0.05 : 0), -0.79 - z, 0.5 * (0.42 - y));
}

const coat = (main: Ramp, hair: Ramp, muzzle: Ramp): Coat => ({ main, muzzle, horn: [0x1f1a17, 0x4a4038, 0x7a6c5e], patches: { ramp: hair, at: hairAt } });
const dark = [0x100d0c, 0x26201d, 0x4a413b] as const;

const horse: QuadrupedForm = {
  trunk: [
    [-0.8, 1.4, 1.1, 0.1], [-0.69, 1.52, 0.96, 0.22], [-0.45, 1.57, 0.87, 0.275], [-0.15, 1.51, 0.81, 0.275], [0.15, 1.495, 0.77, 0.285], [0.42, 1.55, 0.79, 0.25], [0.6, 1.57, 0.86, 0.2],
    [0.78, 1.38, 0.98, 0.13],
  ],
  neck: { from: [1.16, 0.6], to: [1.82, 1.16], radii: [0.27, 0.125], deep: 1.8 },
  head: { length: 0.56, pitch: 0.9, radii: [0.118, 0.066], deep: 1.3 },
  ears: { length: 0.13, up: 1.25, width: 0.032 },
  mane: { ...crest, radius: 0.06 },
  tail: { from: [1.45, -0.74], length: 0.86, radius: 0.05, tuft: 0.34 },
  fore: { x: 0.14, top: [1, 0.52], knee: [0.5, 0.54], ankle: [0.15, 0.52], radii: [0.088, 0.05, 0.036] },
  hind: { x: 0.15, top: [1, -0.44], knee: [0.58, -0.7], ankle: [0.16, -0.63], radii: [0.105, 0.054, 0.038] },
  hoof: 0.06, coat: coat([0x33190e, 0x74401f, 0x9c6236], dark, dark),
};

export const horses: Record<string, QuadrupedForm> = {
  an_horse: horse,
  an_horse_white: { ...horse, coat: coat([0x85807a, 0xcfcac2, 0xefebe4], [0x8f8a82, 0xd9d5cc, 0xf6f3ec], [0x4a4442, 0x7d7370, 0xa79d98]) },
  an_horse_black: { ...horse, coat: coat([0x0d0b0b, 0x272222, 0x504847], [0x090808, 0x171414, 0x332e2d], dark) },
};

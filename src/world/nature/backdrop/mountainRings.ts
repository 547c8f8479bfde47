import { lerp } from "../../../core/easing";
import { clamp } from "../../../core/numbers";
import type { ThemePreset } from "../../records";
import { fbmNoise, ridgedNoise } from "../../space/valueNoise";

/**
 * A ring of mountains around the world. `r` and `depth` are metres, `height` is a factor on the theme's heights, and
 * both hazes go from 0 to 1.
 */
export interface MountainRing {
  r: number;
  depth: number;
  height: number;
  crestHaze: number;
  footHaze: number;
  seed: number;
}

/** From near to far. */
export const mountainRings: readonly MountainRing[] = [
  { r: 2500, depth: 700, height: 0.62, crestHaze: 0.16, footHaze: 0.48, seed: 11 },
  { r: 3300, depth: 800, height: 0.86, crestHaze: 0.3, footHaze: 0.6, seed: 23 },
  { r: 4300, depth: 900, height: 1, crestHaze: 0.46, footHaze: 0.72, seed: 37 },
];

const turn = 2 * Math.PI;

/**
 * Whether hills are hardly higher than the trees on them. Trees are their outline then: without any, a plain would end
 * in a ruled line, as the sea does.
 */
export const isLowland = ({
  mountains: {
    height: [, high],
  },
}: ThemePreset): boolean => high <= 100;
export const crestTreesM = 26;

/** Makes what depends on an angle end where it began: over the last 12° it leads back to its start. */
export function closeRing(angle: number, valueAt: (angle: number) => number): number {
  const back = clamp((angle - turn) / 0.2 + 1, 0, 1);
  return back > 0 ? lerp(valueAt(angle), valueAt(angle - turn), back) : valueAt(angle);
}

export function crestHeight(
  [low, high]: ThemePreset["mountains"]["height"],
  snowy: boolean,
  { seed, height }: MountainRing,
  angle: number,
): number {
  const [x, z] = [3.2 * Math.cos(angle), 3.2 * Math.sin(angle)];
  const ridge = ridgedNoise(x + seed, z - seed, 900 + seed, snowy ? 6 : 4);
  const spread = 0.55 + 0.45 * (0.5 * fbmNoise(0.45 * x, 0.45 * z, 77 + seed, 2) + 0.5);
  return (low + (high - low) * ridge ** (snowy ? 1.5 : 1.1) * spread) * height;
}

/**
 * Heights of a whole ring's crests in `steps` steps. A single high one would stand there like a needle: to both sides
 * it falls off no more steeply than rock does, in shoulders and notches.
 */
export function ringCrests(
  height: ThemePreset["mountains"]["height"],
  snowy: boolean,
  ring: MountainRing,
  steps: number,
): Float32Array {
  const { r, seed } = ring;
  const own = Float32Array.from({ length: steps + 1 }, (_, k) => crestHeight(height, snowy, ring, (k / steps) * turn));
  const stepM = (turn * r) / steps;
  const reach = Math.ceil(Math.max(...own) / 0.75 / stepM);
  return own.map((crest, k) => {
    const rough = closeRing((k / steps) * turn, (a) => ridgedNoise(26 * a, seed, 950 + seed, 3));
    for (let away = -reach; away <= reach; away++) {
      const other = own[(((k + away) % steps) + steps) % steps];
      const awayM = Math.abs(away) * stepM;
      crest = Math.max(crest, other - awayM * (0.8 + 0.55 * rough * Math.min(1, awayM / 150)));
    }
    return crest;
  });
}

/** How far the rock at a height, 0 to 1, stands out of its circle. */
export function ringSway({ seed }: MountainRing, angle: number, height: number): number {
  return 90 * closeRing(angle, (a) => fbmNoise(20 * a, 3 * height, 500 + seed, 2));
}

/** Height of a crest above the base, and its distance from the ring's middle. */
export function mountainRingAt(
  height: ThemePreset["mountains"]["height"],
  snowy: boolean,
  ring: number,
  angle: number,
): { y: number; r: number } {
  const mountains = mountainRings[clamp(ring, 0, mountainRings.length - 1)];
  return { y: crestHeight(height, snowy, mountains, angle), r: mountains.r + ringSway(mountains, angle, 1) };
}

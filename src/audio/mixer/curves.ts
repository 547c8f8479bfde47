import { clamp, finiteOr } from "../../core/numbers";

/** Groups with a volume of their own. Every sound of a ride belongs to one. */
export const mixerGroups = ["fx", "ambient", "music"] as const;
export type MixerGroup = (typeof mixerGroups)[number];
/** From 0 to 1 each. */
export type MixerVolumes = Record<MixerGroup, number>;

export const clamp01 = (x: number): number => clamp(finiteOr(x, 0), 0, 1);
export const dbToGain = (db: number): number => 10 ** (finiteOr(db, 0) / 20);

export const groupTrim: Readonly<MixerVolumes> = { fx: 1, ambient: 0.55, music: 0.9 };
/** Gain of each group during a signal, such as a fanfare. */
export const duckDepth: Readonly<MixerVolumes> = { fx: 1, ambient: dbToGain(-5), music: dbToGain(-9) };
export const bedDuckDepth = dbToGain(-6);
const pausedFactor: Readonly<MixerVolumes> = { fx: 0, ambient: 0.35, music: 0.6 };

/** Half the way on a slider sounds half as loud. */
export const volumeCurve = (volume: number): number => clamp01(volume) ** 2;

/** How far other sounds are lowered for a signal: 1 for `holdS` seconds, then smoothly down to 0. */
export function duckEnvelope(nowS: number, startS: number, holdS: number, fallS = 0.9): number {
  const elapsedS = finiteOr(nowS - startS, 0);
  if (elapsedS < 0) return 0;
  if (elapsedS <= holdS) return 1;
  const share = (elapsedS - holdS) / Math.max(0.01, fallS);
  return share < 1 ? 0.5 + 0.5 * Math.cos(Math.PI * share) : 0;
}

export const duckFactor = (group: MixerGroup, amount: number): number => 1 - (1 - duckDepth[group]) * clamp01(amount);

export function groupGain(group: MixerGroup, volume: number, ducking: number, isPaused: boolean): number {
  return volumeCurve(volume) * groupTrim[group] * duckFactor(group, ducking) * (isPaused ? pausedFactor[group] : 1);
}

/**
 * Random interval: mostly short, now and then long, at most three times the mean. `chance` is a random number up to 1.
 */
export function randomInterval(mean: number, floor: number, chance: number): number {
  return Math.max(floor, Math.min(3 * mean, -Math.log(1 - clamp(finiteOr(chance, 0), 0, 0.995)) * mean));
}

/** Stereo position from −1 (left) to 1 (right). */
export const panFor = (lateralM: number, distanceM: number): number =>
  clamp(finiteOr(lateralM / Math.max(1, Math.abs(distanceM)), 0), -1, 1);

/** Full up to `nearM`, half at twice that, and gone at `farM`. */
export function distanceGain(distanceM: number, nearM: number, farM: number): number {
  const d = Math.max(0, finiteOr(distanceM, 0));
  if (d >= farM) return 0;
  return (d <= nearM ? 1 : nearM / d) * Math.min(1, (farM - d) / (0.2 * farM));
}

import { clamp, roundTo } from "../../core/numbers";
import { seededRandom } from "../../core/random";

/** A computer rider's place in the field. */
export interface BotSpec {
  /** From `bot0` to `bot7`. */
  id: string;
  name: string;
  /** Power on the flat for each kilogram of the rider. */
  wkg: number;
  riderKg: number;
  /** 1 rides on the outer side of the right lane. */
  lane: -1 | 1;
  startM: number;
  seed: number;
  /** Parts of the profile that aren't drawn at random. */
  profile?: Partial<BotProfile>;
}

export interface BotProfile {
  /** The day's form, about 1. */
  form: number;
  /** How unevenly it rides. */
  vary: number;
  /** How eager to attack on a climb, 0 to 1. */
  attack: number;
  /** How strong and eager in a sprint, 0 to 1. */
  sprint: number;
  /** Energy that it can spend above its threshold. */
  reserveJ: number;
  cadence: number;
}

export const botNames = ["Lena", "Jonas", "Mara", "Tarek", "Kira", "Mats", "Nina", "Felix"] as const;

/**
 * Names for computer riders whose own one belongs to somebody who rides along: women's for the even places, men's for
 * the odd ones.
 */
const spareNames = [
  ["Anna", "Lea", "Mia", "Sara", "Eva", "Juno"],
  ["Paul", "Ben", "Leon", "Tom", "Max", "Jan"],
];

/** Names for the computer riders, other than those of `people` as long as there are spare ones. */
export function namesBeside(people: readonly string[]): string[] {
  const taken = new Set(people.flatMap((name) => name.toLowerCase().split(/[^\p{L}]+/u)));
  const isFree = (name: string) => !taken.has(name.toLowerCase());
  const spare = spareNames.map((names) => names.filter(isFree));
  return botNames.map((name, i) => (isFree(name) ? name : (spare[i % 2].shift() ?? name)));
}

const wkgFactors = [0.95, 1, 1.05, 0.99, 1.02, 0.97, 1.02, 0.98];
const massesKg = [70, 72, 71, 74, 68, 69, 72, 72];

/** Up to eight riders about as strong as the rider. */
export function botRoster(
  ftpW: number,
  riderKg: number,
  count: number,
  names: readonly string[] = botNames,
): BotSpec[] {
  const level = clamp((ftpW / Math.max(40, riderKg)) * 0.8, 1.2, 5);
  return Array.from({ length: clamp(Math.floor(count), 0, wkgFactors.length) }, (_, i) => ({
    id: `bot${i}`,
    name: names[i % names.length],
    wkg: roundTo(level * wkgFactors[i], 0.01),
    riderKg: massesKg[i],
    lane: i % 2 === 0 ? 1 : -1,
    startM: 3 + 2.6 * Math.floor(i / 2),
    seed: 101 + 37 * i,
  }));
}

export function botProfile({ seed, profile }: BotSpec): BotProfile {
  const random = seededRandom((seed ^ 11291) >>> 0);
  // Drawn in this order, so that each seed always gives the same rider.
  return {
    form: 0.98 + 0.04 * random(),
    vary: 0.04 + 0.04 * random(),
    attack: random(),
    sprint: random(),
    reserveJ: 12_000 + 10_000 * random(),
    cadence: 84 + 12 * random(),
    ...profile,
  };
}

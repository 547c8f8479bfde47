import type { RiderFigure } from "../../core/settings";
import { kitPatterns, type KitPattern } from "./looks";

const femaleNames = ["lena", "mara", "kira", "juno", "anna", "lea", "mia", "sara", "nina", "eva"];
const maleNames = ["jonas", "tarek", "mats", "paul", "ben", "leon", "tom", "max", "jan", "felix"];
const hairColors = [0x17130f, 0x2e1d13, 0x4a3020, 0x6b3a22, 0x8c6a3f, 0xc9a46a];
export const sizeFactors = [0.95, 1, 1.05];
export const ownHairColor = 0x5a3a22;

/** Hash of a name, from which its traits follow: the same on every machine. */
export function nameHash(name: string): number {
  let hash = 0;
  for (const character of name) hash = (Math.imul(hash, 31) + character.charCodeAt(0)) >>> 0;
  hash ^= hash >>> 16;
  hash = Math.imul(hash, 0x45d9f3b);
  return (hash ^ (hash >>> 16)) >>> 0;
}

export function pickFigure(name: string): RiderFigure {
  const known = name.trim().toLowerCase();
  if (femaleNames.includes(known)) return "w";
  if (maleNames.includes(known)) return "m";
  return nameHash(name) & 1 ? "w" : "m";
}

export const pickSize = (name: string): number => sizeFactors[((nameHash(name) >>> 20) & 255) % 3];
export const pickHairColor = (name: string): number => hairColors[(nameHash(name) >>> 3) % 6];
export const pickPattern = (name: string): KitPattern => kitPatterns[(nameHash(name) >>> 7) % 5];
/** Half of the riders are slimmer than the model. */
export const pickSlim = (name: string): boolean => ((nameHash(name) >>> 11) & 1) === 1;
/** How dark somebody's stubble is, 0 to 1. One man in four hasn't shaved. */
export const pickStubble = (name: string): number => (((nameHash(name) >>> 15) & 3) === 0 ? 0.75 : 0);
/** Half of the riders wear sunglasses. */
export const pickGlasses = (name: string): boolean => ((nameHash(name) >>> 19) & 1) === 0;

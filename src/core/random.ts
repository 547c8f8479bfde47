/** A stream of numbers from 0 to less than 1, the same for the same seed on every machine. */
export function seededRandom(seed: number): () => number {
  let state = seed | 0;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let z = Math.imul(state ^ (state >>> 15), state | 1);
    z ^= z + Math.imul(z ^ (z >>> 7), z | 61);
    return ((z ^ (z >>> 14)) >>> 0) / 2 ** 32;
  };
}

/**
 * Random number from 0 to less than 1 that is always the same for the same coordinates. Their fractions are cut off.
 */
export function hash3(x: number, y: number, z: number): number {
  const h = mixBits(cornerBits(x, y, z));
  return ((h ^ (h >>> 16)) >>> 0) / 2 ** 32;
}

export function cornerBits(x: number, y: number, seed: number): number {
  return Math.imul(x, 0x165667b1) ^ Math.imul(y, 0x27d4eb2f) ^ Math.imul(seed, 0x85ebca77);
}

export function mixBits(h: number): number {
  return Math.imul(h ^ (h >>> 13), 0x4bf19f61);
}

/** Picks one of a list at random, heavier ones more often. Undefined for an empty list. */
export function pickByWeight<T>(list: readonly T[], weightOf: (one: T) => number, random: () => number): T | undefined {
  let left = random() * list.reduce((sum, one) => sum + weightOf(one), 0);
  return list.find((one) => (left -= weightOf(one)) <= 0) ?? list.at(-1);
}

/**
 * 32-bit hash of a text (FNV-1a), the same on every machine. For random seeds and for comparing texts, not for secrets.
 * Each `seed` gives other hashes.
 */
export function textHash(text: string, seed = 0): number {
  let hash = 2166136261 ^ seed;
  for (let i = 0; i < text.length; i++) hash = Math.imul(hash ^ text.charCodeAt(i), 16777619);
  return hash >>> 0;
}

const usualWindowMs = 15 * 60_000;
/** Beyond this the oldest are forgotten, so that nobody can fill the memory. */
const mostCounts = 100_000;

/** Limits how often something may happen under one name within a certain time, which begins with its first use. */
export class Limit {
  readonly #most: number;
  readonly #now: () => number;
  readonly #windowMs: number;
  /** Oldest first. */
  readonly #counts = new Map<string, { taken: number; endsAt: number }>();

  constructor(most: number, now: () => number, windowMs = usualWindowMs) {
    this.#most = most;
    this.#now = now;
    this.#windowMs = windowMs;
  }

  take(name: string): boolean {
    const now = this.#now();
    for (const [old, { endsAt }] of this.#counts) {
      if (endsAt > now && this.#counts.size <= mostCounts) break;
      this.#counts.delete(old);
    }
    const count = this.#counts.get(name) ?? { taken: 0, endsAt: now + this.#windowMs };
    if (count.taken >= this.#most) return false;
    count.taken++;
    this.#counts.set(name, count);
    return true;
  }

  /** Whether anything is counted under this name. */
  has(name: string): boolean {
    return (this.#counts.get(name)?.endsAt ?? -Infinity) > this.#now();
  }

  giveBack(name: string): void {
    const count = this.#counts.get(name);
    if (count && --count.taken === 0) this.#counts.delete(name);
  }
}

/**
 * The part of a network address that all devices in a home share: the whole address in IPv4, the first 56 bits in IPv6.
 */
export function networkOf(address: string): string {
  if (address.includes(".")) return address;
  const [before, after = []] = address.split("::").map((half) => half.split(":"));
  const [a, b, c, d] = [...before, ...Array<string>(8 - before.length - after.length).fill("0"), ...after];
  return [a, b, c, d.padStart(4, "0").slice(0, 2)].join(":");
}

interface Entry<V> {
  value: V;
  weight: number;
  usedAt: number;
}

/**
 * Cache that keeps what was used last, up to a number of entries and a total weight. What was just put in always stays.
 */
export class WeightedLru<V> {
  readonly #entries = new Map<string, Entry<V>>();
  readonly #max: number;
  readonly #maxWeight: number;
  #weight = 0;
  /**
   * Number of uses so far, by which the oldest entry is found. Entries keep their places in the map: moving them would
   * leave garbage in every frame.
   */
  #uses = 0;

  constructor(maxEntries: number, maxWeight = Infinity) {
    this.#max = Math.max(1, Math.floor(maxEntries));
    this.#maxWeight = maxWeight > 0 ? maxWeight : Infinity;
  }

  get size(): number {
    return this.#entries.size;
  }
  get weight(): number {
    return this.#weight;
  }

  has(key: string): boolean {
    return this.#entries.has(key);
  }

  get(key: string): V | undefined {
    const entry = this.#entries.get(key);
    if (!entry) return undefined;
    entry.usedAt = ++this.#uses;
    return entry.value;
  }

  set(key: string, value: V, weight = 0): void {
    this.#drop(key);
    const counted = Number.isFinite(weight) && weight > 0 ? weight : 0;
    this.#entries.set(key, { value, weight: counted, usedAt: ++this.#uses });
    this.#weight += counted;
    while (this.size > 1 && (this.size > this.#max || this.#weight > this.#maxWeight)) this.#drop(this.#oldest());
  }

  clear(): void {
    this.#entries.clear();
    this.#weight = 0;
  }

  #oldest(): string {
    let [oldest, leastUse] = ["", Infinity];
    for (const [key, { usedAt }] of this.#entries) if (usedAt < leastUse) [oldest, leastUse] = [key, usedAt];
    return oldest;
  }

  #drop(key: string): void {
    this.#weight -= this.#entries.get(key)?.weight ?? 0;
    this.#entries.delete(key);
  }
}

/** Tells whether something was asked for before: what is drawn only once isn't worth a cached picture. */
export class SeenTwiceGate {
  readonly #seen: WeightedLru<true>;

  constructor(size: number) {
    this.#seen = new WeightedLru(size);
  }

  get size(): number {
    return this.#seen.size;
  }

  again(key: string): boolean {
    if (this.#seen.get(key)) return true;
    this.#seen.set(key, true);
    return false;
  }
}

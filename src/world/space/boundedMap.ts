/** A cache that forgets what was put in first. Reading a value doesn't renew it. */
export class BoundedMap<K, V> {
  readonly #values = new Map<K, V>();

  constructor(readonly max: number) {}

  get size(): number {
    return this.#values.size;
  }

  get(key: K): V | undefined {
    return this.#values.get(key);
  }

  set(key: K, value: V): void {
    this.#values.set(key, value);
    if (this.#values.size > this.max) this.#values.delete(this.#values.keys().next().value as K);
  }
}

/** Ring buffer: keeps the newest numbers and overwrites the oldest. */
export class NumberRing {
  readonly capacity: number;
  readonly #values: Float64Array;
  #head = 0;
  #count = 0;

  constructor(capacity: number) {
    this.capacity = Math.max(1, Math.floor(capacity));
    this.#values = new Float64Array(this.capacity);
  }

  get length(): number {
    return this.#count;
  }

  push(value: number | null): void {
    this.#values[this.#head] = value ?? NaN;
    this.#head = (this.#head + 1) % this.capacity;
    this.#count = Math.min(this.capacity, this.#count + 1);
  }

  /** Returns the value at `index`, counted from the oldest; null where none was measured. */
  at(index: number): number | null {
    if (!(index >= 0 && index < this.#count)) return null;
    const value = this.#values[(this.#head - this.#count + Math.floor(index) + this.capacity) % this.capacity];
    return Number.isFinite(value) ? value : null;
  }

  /** Returns the newest `count` values, oldest first. */
  last(count: number): (number | null)[] {
    const size = Math.min(this.#count, Math.max(0, Math.floor(count)));
    return Array.from({ length: size }, (_, i) => this.at(this.#count - size + i));
  }

  clear(): void {
    this.#head = this.#count = 0;
  }
}

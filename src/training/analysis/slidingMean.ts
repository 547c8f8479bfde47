/** The mean of what was measured within the last `windowMs`. */
export class SlidingMean {
  #points: { timeMs: number; value: number }[] = [];

  constructor(private readonly windowMs: number) {}

  push(timeMs: number, value: number): void {
    this.#points.push({ timeMs, value });
    this.trim(timeMs);
  }

  trim(timeMs: number): void {
    const kept = this.#points.findIndex((point) => timeMs - point.timeMs <= this.windowMs);
    if (kept !== 0) this.#points.splice(0, kept < 0 ? this.#points.length : kept);
  }

  /** Null when the window is empty. */
  mean(timeMs: number): number | null {
    this.trim(timeMs);
    if (this.#points.length === 0) return null;
    return this.#points.reduce((sum, { value }) => sum + value, 0) / this.#points.length;
  }

  clear(): void {
    this.#points = [];
  }
}

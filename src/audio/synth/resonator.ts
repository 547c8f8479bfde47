/** Rings at one pitch when something hits it: a filter with two poles. */
export class Resonator {
  #a1 = 0;
  #a2 = 0;
  #gain = 0;
  #y1 = 0;
  #y2 = 0;

  constructor(hz: number, q: number, rate: number) {
    this.set(hz, q, rate);
  }

  /** Changes the pitch. What already rings goes on. */
  set(hz: number, q: number, rate: number): void {
    const turn = (2 * Math.PI * Math.min(hz, 0.45 * rate)) / rate;
    const r = Math.exp(-turn / (2 * q));
    this.#a1 = 2 * r * Math.cos(turn);
    this.#a2 = -r * r;
    this.#gain = (1 - r * r) * 0.5;
  }

  step(x: number): number {
    const y = this.#gain * x + this.#a1 * this.#y1 + this.#a2 * this.#y2;
    this.#y2 = this.#y1;
    this.#y1 = y;
    return y;
  }
}

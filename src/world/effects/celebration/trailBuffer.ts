const numbersEach = 6;
const jumpM = 4;

/** The last stretch of somebody's way, as points at least `step` metres apart. Number 0 is the newest. */
export class TrailBuffer {
  readonly cap: number;
  readonly step: number;
  count = 0;
  /** Metres fed so far, jumps left out. */
  odo = 0;
  /** Place and direction of each point, and the value of `odo` there. */
  readonly #points: Float64Array;
  #head = -1;
  #lastMark = 0;
  #hasLast = false;
  #lastX = 0;
  #lastY = 0;
  #lastZ = 0;

  constructor(capacity: number, step = 0.25) {
    this.cap = Math.max(2, Math.floor(capacity));
    this.step = step > 0 ? step : 0.25;
    this.#points = new Float64Array(numbersEach * this.cap);
  }

  /** Adds the next point of the way. Returns whether it was far enough from the last one to be kept. */
  feed(x: number, y: number, z: number, dirX: number, dirZ: number): boolean {
    if (!Number.isFinite(x + y + z + dirX + dirZ)) return false;
    const movedM = this.#hasLast ? Math.hypot(x - this.#lastX, y - this.#lastY, z - this.#lastZ) : Infinity;
    this.#hasLast = true;
    this.#lastX = x;
    this.#lastY = y;
    this.#lastZ = z;
    if (movedM > jumpM) this.count = 0;
    else {
      this.odo += movedM;
      if (this.odo - this.#lastMark < this.step) return false;
    }
    this.#head = (this.#head + 1) % this.cap;
    this.#lastMark = this.odo;
    this.count = Math.min(this.count + 1, this.cap);
    const points = this.#points;
    const at = numbersEach * this.#head;
    points[at] = x;
    points[at + 1] = y;
    points[at + 2] = z;
    points[at + 3] = dirX;
    points[at + 4] = dirZ;
    points[at + 5] = this.odo;
    return true;
  }

  clear(): void {
    this.count = 0;
    this.#head = -1;
    this.#hasLast = false;
  }

  x(i: number): number {
    return this.#points[this.#at(i)];
  }
  y(i: number): number {
    return this.#points[this.#at(i) + 1];
  }
  z(i: number): number {
    return this.#points[this.#at(i) + 2];
  }
  dirX(i: number): number {
    return this.#points[this.#at(i) + 3];
  }
  dirZ(i: number): number {
    return this.#points[this.#at(i) + 4];
  }
  /**
   * Copies all numbers of point `i` into `out`. Made for use in each frame, as numbers that functions return can leave
   * garbage.
   */
  read(i: number, out: Float64Array): void {
    const at = this.#at(i);
    for (let k = 0; k < numbersEach; k++) out[k] = this.#points[at + k];
  }

  /** Metres fed since point `i`. */
  dist(i: number): number {
    return this.odo - this.#points[this.#at(i) + 5];
  }

  #at(i: number): number {
    return numbersEach * ((this.#head - i + this.cap) % this.cap);
  }
}

import { lerp, smoothStep } from "../../../../core/easing";

/** How many segments of the line are searched to either side of a point. */
const reach = 16;
/** Number of points that stand for each segment in the smoothed distance. */
const points = 3;

/** Line where water meets land, given point by point. Measures how far away it is. */
export class Waterline {
  readonly #xs: number[] = [];
  readonly #zs: number[] = [];

  add(x: number, z: number): void {
    this.#xs.push(x);
    this.#zs.push(z);
  }

  /**
   * Returns the metres to the line around its point `n`. Close to the line they are exact. Further out they are
   * smoothed over all segments around, the nearest most of all, so that waves which come in swing round capes and into
   * bays: the plain distance would have edges there.
   */
  distance(x: number, z: number, n: number): number {
    const xs = this.#xs;
    const zs = this.#zs;
    const end = Math.min(xs.length - 1, n + reach);
    let nearest = Infinity;
    let sum = 0;
    for (let k = Math.max(0, n - reach); k < end; k++) {
      const alongX = xs[k + 1] - xs[k];
      const alongZ = zs[k + 1] - zs[k];
      const toX = x - xs[k];
      const toZ = z - zs[k];
      const length = Math.max(1e-3, Math.sqrt(alongX * alongX + alongZ * alongZ));
      const share = Math.min(1, Math.max(0, (toX * alongX + toZ * alongZ) / (length * length)));
      nearest = Math.min(nearest, (toX - share * alongX) ** 2 + (toZ - share * alongZ) ** 2);
      for (let point = 0.5; point < points; point++) {
        const away = (toX - (point / points) * alongX) ** 2 + (toZ - (point / points) * alongZ) ** 2;
        sum += length / points / (away * away);
      }
    }
    nearest = Math.sqrt(nearest);
    // Beside an endless straight line, this equals the plain distance.
    const smooth = Math.cbrt(Math.PI / (2 * sum));
    return lerp(nearest, smooth, smoothStep(6, 30, nearest));
  }
}

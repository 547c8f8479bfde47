/**
 * A square of numbers, such as heights or shades, that goes on from each edge at the opposite one. Its size is a power
 * of two.
 */
export class Field {
  readonly values: Float32Array;

  constructor(
    readonly size: number,
    value = 0,
  ) {
    if (size & (size - 1)) throw new Error(`A field of ${size} × ${size} can't wrap: take a power of two.`);
    this.values = new Float32Array(size * size).fill(value);
  }

  at(x: number, y: number): number {
    const last = this.size - 1;
    return this.values[(y & last) * this.size + (x & last)];
  }

  set(x: number, y: number, value: number): void {
    const last = this.size - 1;
    this.values[(y & last) * this.size + (x & last)] = value;
  }

  /** Paints every place anew; u and v run from 0 to 1. */
  paint(paint: (u: number, v: number, old: number, x: number, y: number) => number): this {
    for (let y = 0, i = 0; y < this.size; y++) {
      for (let x = 0; x < this.size; x++, i++)
        this.values[i] = paint(x / this.size, y / this.size, this.values[i], x, y);
    }
    return this;
  }

  /** A copy in which each place is the mean of the square `radius` around it. */
  blurred(radius: number): Field {
    return meanAlongRows(meanAlongRows(this, radius), radius);
  }

  /** Half as wide: each place is the mean of four. */
  halved(): Field {
    return new Field(this.size / 2).paint(
      (_u, _v, _old, x, y) =>
        (this.at(2 * x, 2 * y) +
          this.at(2 * x + 1, 2 * y) +
          this.at(2 * x, 2 * y + 1) +
          this.at(2 * x + 1, 2 * y + 1)) /
        4,
    );
  }

  /** Stretches the numbers to 0 … 1. */
  normalised(): this {
    let [low, high] = [Infinity, -Infinity];
    for (const value of this.values) {
      low = Math.min(low, value);
      high = Math.max(high, value);
    }
    return this.paint((_u, _v, value) => (value - low) / (high - low || 1));
  }

  mean(): number {
    return this.values.reduce((sum, value) => sum + value, 0) / this.values.length;
  }
}

/** Returns the means of neighbours in each row. Rows become columns on the way: two calls blur both directions. */
function meanAlongRows(field: Field, radius: number): Field {
  const result = new Field(field.size);
  const width = 2 * radius + 1;
  for (let y = 0; y < field.size; y++) {
    let sum = 0;
    for (let x = -radius; x <= radius; x++) sum += field.at(x, y);
    for (let x = 0; x < field.size; x++) {
      result.set(y, x, sum / width);
      sum += field.at(x + radius + 1, y) - field.at(x - radius, y);
    }
  }
  return result;
}

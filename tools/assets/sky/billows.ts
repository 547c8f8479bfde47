import { lerp } from "../../../src/core/easing";
import { chance } from "../kit/chance";

const size = 64;

/**
 * Noise of round heaps in space, 0 to 1, that repeats after 1 in each direction. It is read from a table, since clouds
 * ask for it millions of times.
 */
export function billows(seed: string): (x: number, y: number, z: number) => number {
  const layers = [4, 8, 16].map((count) => heaps(`${seed}${count}`, count));
  const table = new Float32Array(size ** 3);
  for (let z = 0, i = 0; z < size; z++) {
    for (let y = 0; y < size; y++) {
      for (let x = 0; x < size; x++, i++) {
        table[i] = layers.reduce(
          (sum, layer, octave) => sum + layer(x / size, y / size, z / size) * [0.6, 0.28, 0.12][octave],
          0,
        );
      }
    }
  }
  const last = size - 1;
  return (px, py, pz) => {
    const [sx, sy, sz] = [px * size, py * size, pz * size];
    const [fx, fy, fz] = [Math.floor(sx), Math.floor(sy), Math.floor(sz)];
    const [x, y, z] = [sx - fx, sy - fy, sz - fz];
    const [x0, x1] = [fx & last, (fx + 1) & last];
    const [y0, y1] = [(fy & last) * size, ((fy + 1) & last) * size];
    const [z0, z1] = [(fz & last) * size * size, ((fz + 1) & last) * size * size];
    return lerp(
      lerp(lerp(table[z0 + y0 + x0], table[z0 + y0 + x1], x), lerp(table[z0 + y1 + x0], table[z0 + y1 + x1], x), y),
      lerp(lerp(table[z1 + y0 + x0], table[z1 + y0 + x1], x), lerp(table[z1 + y1 + x0], table[z1 + y1 + x1], x), y),
      z,
    );
  };
}

/** High around `count` ** 3 scattered points, low between them. */
function heaps(seed: string, count: number): (x: number, y: number, z: number) => number {
  const draw = chance(seed);
  const points = Float32Array.from({ length: count ** 3 * 3 }, draw);
  const wrap = (place: number) => (place + count) % count;
  return (x, y, z) => {
    const [px, py, pz] = [x * count, y * count, z * count];
    const [cx, cy, cz] = [Math.floor(px), Math.floor(py), Math.floor(pz)];
    let nearest = 1;
    for (let k = cz - 1; k <= cz + 1; k++) {
      for (let j = cy - 1; j <= cy + 1; j++) {
        for (let i = cx - 1; i <= cx + 1; i++) {
          const at = 3 * ((wrap(k) * count + wrap(j)) * count + wrap(i));
          const [dx, dy, dz] = [i + points[at] - px, j + points[at + 1] - py, k + points[at + 2] - pz];
          nearest = Math.min(nearest, dx * dx + dy * dy + dz * dz);
        }
      }
    }
    return 1 - Math.sqrt(nearest);
  };
}

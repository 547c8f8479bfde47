import { lerp, smoothUnit } from "../../../src/core/easing";

/** Smooth noise in space, 0 to 1, with one bump per unit: bark, dents, patches of snow. `seed` is a whole number. */
export function noise3(x: number, y: number, z: number, seed = 0): number {
  const [column, row, layer] = [Math.floor(x), Math.floor(y), Math.floor(z)];
  const [right, up, front] = [smoothUnit(x - column), smoothUnit(y - row), smoothUnit(z - layer)];
  const along = (dy: number, dz: number) =>
    lerp(corner(column, row + dy, layer + dz, seed), corner(column + 1, row + dy, layer + dz, seed), right);
  return lerp(lerp(along(0, 0), along(1, 0), up), lerp(along(0, 1), along(1, 1), up), front);
}

/** Smooth noise in space, 0 to 1, with finer and finer bumps on top. */
export function roughNoise3(x: number, y: number, z: number, seed = 0, octaves = 3): number {
  let [sum, total, share, scale] = [0, 0, 1, 1];
  for (let octave = 0; octave < octaves; octave++) {
    sum += share * noise3(x * scale, y * scale, z * scale, seed + octave);
    total += share;
    share *= 0.5;
    // Not quite 2, so that the bumps of two octaves never line up.
    scale *= 2.03;
  }
  return sum / total;
}

function corner(x: number, y: number, z: number, seed: number): number {
  let hash = Math.imul(x, 374761393) ^ Math.imul(y, 668265263) ^ Math.imul(z, 2147483647) ^ Math.imul(seed, 974711);
  hash = Math.imul(hash ^ (hash >>> 13), 1274126177);
  return ((hash ^ (hash >>> 16)) >>> 0) / 2 ** 32;
}

// Patterns over the unit square whose edges meet: whatever is painted with them repeats without a seam.
import { lerp, smoothUnit } from "../../../src/core/easing";
import { clamp } from "../../../src/core/numbers";
import { chance } from "./chance";

export type Pattern = (u: number, v: number) => number;

/** Smooth noise, 0 to 1, with `across` × `down` bumps. */
export function tilingNoise(seed: string, across: number, down = across): Pattern {
  const grid = wrappingGrid(seed, across, down);
  return (u, v) => {
    const [x, y] = [u * across, v * down];
    const [column, row] = [Math.floor(x), Math.floor(y)];
    const [right, below] = [smoothUnit(x - column), smoothUnit(y - row)];
    return lerp(
      lerp(grid(column, row), grid(column + 1, row), right),
      lerp(grid(column, row + 1), grid(column + 1, row + 1), right),
      below,
    );
  };
}

interface Octaves {
  octaves?: number;
  /** Height of each octave, as a share of the one before. */
  gain?: number;
  down?: number;
}

/** Noise with finer and finer bumps on top: clouds, stains, rough ground. */
export function roughNoise(
  seed: string,
  across: number,
  { octaves = 5, gain = 0.5, down = across }: Octaves = {},
): Pattern {
  const layers = Array.from({ length: octaves }, (_, octave) =>
    tilingNoise(`${seed}${octave}`, across << octave, down << octave),
  );
  const total = layers.reduce((sum, _, octave) => sum + gain ** octave, 0);
  return (u, v) => {
    let [sum, share] = [0, 1];
    for (const layer of layers) {
      sum += share * layer(u, v);
      share *= gain;
    }
    return sum / total;
  };
}

/** Sharp ridges between round hollows: crests, veins, cracks. */
export function ridges(seed: string, across: number, octaves = 5): Pattern {
  const layers = Array.from({ length: octaves }, (_, octave) => tilingNoise(`${seed}${octave}`, across << octave));
  return (u, v) => {
    let [sum, total, share, weight] = [0, 0, 1, 1];
    for (const layer of layers) {
      const ridge = (1 - Math.abs(2 * layer(u, v) - 1)) ** 2 * weight;
      sum += share * ridge;
      total += share;
      share *= 0.5;
      weight = clamp(ridge * 1.8, 0, 1);
    }
    return sum / total;
  };
}

/** One cell around the nearest of scattered points; lengths in cell widths. */
export interface Cell {
  /** Distances to the cell's own point, and to the next nearest one: their difference is small along the joints. */
  near: number;
  next: number;
  /** Random number from 0 to 1, the same all over the cell. */
  id: number;
  /** Way from the place that was asked for to the cell's own point. */
  dx: number;
  dy: number;
}

/**
 * Returns a function that finds the cell at a place, for stones, pebbles or flakes. With `jitter` 0 the cells are
 * squares. All calls return the same object, filled anew.
 */
export function cells(
  seed: string,
  across: number,
  down = across,
  jitter = 0.85,
): (u: number, v: number) => Readonly<Cell> {
  const [shiftX, shiftY, ids] = ["x", "y", "i"].map((axis) => wrappingGrid(seed + axis, across, down));
  // Each pattern begins at a place of its own. Joints gather between the columns: without this, those of all patterns
  // would meet at the picture's edge.
  const draw = chance(`${seed} start`);
  const [startX, startY] = [draw(), draw()];
  const cell: Cell = { near: 0, next: 0, id: 0, dx: 0, dy: 0 };
  return (u, v) => {
    const [x, y] = [u * across + startX, v * down + startY];
    const [column, row] = [Math.floor(x), Math.floor(y)];
    cell.near = cell.next = Infinity;
    for (let i = column - 1; i <= column + 1; i++) {
      for (let j = row - 1; j <= row + 1; j++) {
        const dx = i + 0.5 + (shiftX(i, j) - 0.5) * jitter - x;
        const dy = j + 0.5 + (shiftY(i, j) - 0.5) * jitter - y;
        const distance = Math.sqrt(dx * dx + dy * dy);
        if (distance < cell.near) {
          cell.next = cell.near;
          cell.near = distance;
          cell.id = ids(i, j);
          cell.dx = dx;
          cell.dy = dy;
        } else if (distance < cell.next) cell.next = distance;
      }
    }
    return cell;
  };
}

/**
 * Returns a function with a random number for each column and row. It repeats after `across` columns and `down` rows.
 */
function wrappingGrid(seed: string, across: number, down: number): (column: number, row: number) => number {
  const draw = chance(seed);
  const numbers = Float32Array.from({ length: across * down }, draw);
  const wrap = (place: number, size: number) => ((place % size) + size) % size;
  return (column, row) => numbers[wrap(row, down) * across + wrap(column, across)];
}

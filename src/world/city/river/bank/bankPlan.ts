import type { Span } from "../../../records";
import type { InstancePlacement } from "../../placements";
import { type BankSample, bankSampleAt } from "./bankSamples";

const riseM = 0.17;
export const treadM = 0.33;

/** Stairs down to the towpath, along the wall. */
export interface BankStair {
  s: number;
  steps: number;
  dropM: number;
}

/** Plans stairs every `spacingM` metres, but none where the walk lies low. */
export function bankStairs(samples: readonly BankSample[], spacingM: number, towpath: number): BankStair[] {
  if (spacingM <= 0) return [];
  return along(samples, spacingM / 2, spacingM, 12).flatMap((s) => {
    const dropM = bankSampleAt(samples, s).y - towpath;
    return dropM < 0.5 ? [] : [{ s, steps: Math.max(2, Math.round(dropM / riseM)), dropM }];
  });
}

/** Where the railing lets people through to the stairs. */
export const openingOf = ({ s }: BankStair): Span => [s - 0.2, s + 2.6];

export const isOpen = (openings: readonly Span[], s: number): boolean =>
  openings.some(([from, to]) => from < s && s < to);

/** Distances along the edge from `first` on, in equal steps, up to `beforeEndM` before its end. */
export function along(samples: readonly BankSample[], first: number, stepM: number, beforeEndM: number): number[] {
  const room = samples.at(-1)!.s - beforeEndM - first;
  return room < 0 ? [] : Array.from({ length: Math.floor(room / stepM) + 1 }, (_, k) => first + k * stepM);
}

interface TreeRules {
  widthM: number;
  isBare: (x: number, z: number) => boolean;
  random: () => number;
}

/** Plants two rows of trees on the walk, set off against each other. */
export function bankTrees(samples: readonly BankSample[], { widthM, isBare, random }: TreeRules): InstancePlacement[] {
  const trees: InstancePlacement[] = [];
  for (const s of along(samples, 5, 11, 3)) {
    for (const [row, offsetM] of [-0.42 * widthM, -0.85 * widthM].entries()) {
      const { x, y, z, nx, nz } = bankSampleAt(samples, Math.min(s + 5.5 * row, samples.at(-1)!.s));
      const [px, pz] = [x + nx * offsetM, z + nz * offsetM];
      // Drawn for every place, so that a tree that may not stand changes no other.
      const [jitterM, yaw, scale, tint] = [0.8 * (random() - 0.5), 6.28 * random(), 0.85 + 0.3 * random(), random()];
      if (isBare(px, pz)) continue;
      trees.push({ x: px + nx * jitterM, y, z: pz + nz * jitterM, yaw, s: scale, c: Math.floor(1000 * tint) });
    }
  }
  return trees;
}

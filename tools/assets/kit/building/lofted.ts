import type { Structure } from "./structure";
import type { Point } from "../vectors";

/** Cross-section of a body at `z`, anticlockwise as one looks at its front. */
export const section = (z: number, half: number, low: number, high: number, bevel = 0): Point[] =>
  bevel
    ? [
        [-half, low, z],
        [half, low, z],
        [half, high - bevel, z],
        [half - bevel, high, z],
        [bevel - half, high, z],
        [-half, high - bevel, z],
      ]
    : [
        [-half, low, z],
        [half, low, z],
        [half, high, z],
        [-half, high, z],
      ];

/** Builds a closed body through cross-sections from back to front: bonnets, cabs, loads of hay. */
export function lofted<Material extends string>(
  structure: Structure<Material>,
  material: Material,
  cuts: readonly (readonly Point[])[],
  shade = 0.5,
  spread = 0.04,
): void {
  const light = (more = 0) => shade + more + structure.chance.between(-spread, spread);
  for (let i = 1; i < cuts.length; i++) {
    const [back, front] = [cuts[i - 1], cuts[i]];
    for (let edge = 0; edge < back.length; edge++) {
      const next = (edge + 1) % back.length;
      structure.face(material, [front[edge], back[edge], back[next], front[next]], light(edge === 0 ? -0.25 : 0));
    }
  }
  structure.face(material, cuts.at(-1)!, light());
  structure.face(material, cuts[0].toReversed(), light(-0.05));
}

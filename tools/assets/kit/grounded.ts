import { boxOf } from "./mesh";
import type { Part } from "./model";

/** Moves parts up or down until their lowest point stands on y = 0. */
export function grounded(parts: readonly Part[]): Part[] {
  const lowest = boxOf(parts.map(({ mesh }) => mesh)).min[1];
  return parts.map((part) => ({
    ...part,
    mesh: { ...part.mesh, positions: part.mesh.positions.map((value, i) => (i % 3 === 1 ? value - lowest : value)) },
  }));
}

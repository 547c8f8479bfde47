import { smoothStep } from "../../../../src/core/easing";
import { joined, type Mesh, shaded } from "../mesh";
import { noise3 } from "../noise";

/** Bark that runs along the trunk. */
export function barked(...meshes: readonly Mesh[]): Mesh {
  return shaded(joined(...meshes), ([x, y, z]) => 0.25 + 0.6 * noise3(x * 7, y * 1.5, z * 7));
}

/**
 * Shades the bark of a trunk that stands free up to its leaves: damp and dark at its foot, and paler further up, where
 * its limbs are young.
 */
export function standingBark(mesh: Mesh, leavesFromM: number): Mesh {
  return shaded(
    mesh,
    ([x, y, z]) =>
      0.02 +
      0.25 * smoothStep(0, 0.5, y) +
      0.25 * smoothStep(0, 1.2 * leavesFromM, y) +
      0.4 * noise3(x * 7, y * 1.5, z * 7),
  );
}

/**
 * White bark, nearly even: each triangle of a trunk has one colour, and black marks would be streaks as long as a
 * rider.
 */
export function birchBarked(...meshes: readonly Mesh[]): Mesh {
  return shaded(joined(...meshes), ([x, y, z]) => 0.72 + 0.16 * noise3(x * 5, y * 2, z * 5));
}

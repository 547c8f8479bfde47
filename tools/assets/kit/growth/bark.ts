import { joined, type Mesh, shaded } from "../mesh";
import { noise3 } from "../noise";

/** Bark that runs along the trunk. */
export function barked(...meshes: readonly Mesh[]): Mesh {
  return shaded(joined(...meshes), ([x, y, z]) => 0.25 + 0.6 * noise3(x * 7, y * 1.5, z * 7));
}

/** White bark with dark marks. */
export function birchBarked(...meshes: readonly Mesh[]): Mesh {
  return shaded(joined(...meshes), ([x, y, z]) => noise3(x * 2.2, y * 4.1, z * 2.2) > 0.6 ? 0.05 : 0.7 + 0.3 * noise3(x * 5, y * 2, z * 5));
}

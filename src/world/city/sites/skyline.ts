import type { WorldLayout } from "../../records";
import { isCologne } from "./cologne";
import type { ReserveCircle } from "./reserveCircle";

/**
 * The arena, which stands where it is seen from the far bank. `spann` is half the arch's width, `hoch` its height,
 * `bauD` the route distance with whose section it is built.
 */
export const arenaSpec = { x: 1020, z: -440, bauD: 14100, r: 72, spann: 112, hoch: 76 } as const;

export function arenaReserves(world: Pick<WorldLayout, "def">): ReserveCircle[] {
  if (!isCologne(world)) return [];
  return [{ x: arenaSpec.x, z: arenaSpec.z, r: arenaSpec.spann + 8, ohneHaeuser: true }];
}

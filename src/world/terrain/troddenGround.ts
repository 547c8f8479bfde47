import type { WorldLayout } from "../records";
import { cellKey } from "../space/cells";

/** Side of the squares at whose corners trodden ground is remembered. */
export const treadM = 4;
/** Distance up to which corners are trodden. Every place has at least one corner this near. */
const reachM = 2.9;

const worlds = new WeakMap<WorldLayout, Map<number, number>>();

/** Remembers that people walk at a place, or with 2 that nothing grows there at all. */
export function treadGround(world: WorldLayout, x: number, z: number, trodden: 1 | 2 = 1): void {
  let corners = worlds.get(world);
  if (!corners) worlds.set(world, (corners = new Map()));
  for (let ix = Math.ceil((x - reachM) / treadM); ix * treadM <= x + reachM; ix++) {
    for (let iz = Math.ceil((z - reachM) / treadM); iz * treadM <= z + reachM; iz++) {
      const key = cellKey(ix, iz);
      if (Math.hypot(ix * treadM - x, iz * treadM - z) <= reachM)
        corners.set(key, Math.max(trodden, corners.get(key) ?? 0));
    }
  }
}

/** How trodden the corner of a square is: 1 where feet keep the grass short, 2 where stones lie, else 0. */
export function troddenAt(world: WorldLayout, ix: number, iz: number): number {
  return worlds.get(world)?.get(cellKey(ix, iz)) ?? 0;
}

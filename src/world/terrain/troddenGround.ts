import type { WorldLayout } from "../records";
import { cellKey } from "../space/cells";

/** Side of the squares in which grass is asked for. */
export const treadM = 4;
/** At least one corner of a square is that near. */
const reachM = 2.9;

const worlds = new WeakMap<WorldLayout, Set<number>>();

/** Remembers that people walk there. */
export function treadGround(world: WorldLayout, x: number, z: number): void {
  let corners = worlds.get(world);
  if (!corners) worlds.set(world, corners = new Set());
  for (let ix = Math.ceil((x - reachM) / treadM); ix * treadM <= x + reachM; ix++) {
    for (let iz = Math.ceil((z - reachM) / treadM); iz * treadM <= z + reachM; iz++) {
      if (Math.hypot(ix * treadM - x, iz * treadM - z) <= reachM) corners.add(cellKey(ix, iz));
    }
  }
}

/** Whether feet keep the grass short at the corner of a square. */
export function isTrodden(world: WorldLayout, ix: number, iz: number): boolean {
  return worlds.get(world)?.has(cellKey(ix, iz)) ?? false;
}

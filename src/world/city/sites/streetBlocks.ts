import type { CityBlock, WorldLayout } from "../../records";
import { cityReserves } from "./cityReserves";
import { isOpenTown } from "./plaza";
import { isAtTramStop } from "./tramLines";

/** The houses of the rows between two route distances, but for those in whose place something else stands. */
export function streetBlocks(world: WorldLayout, from: number, to: number): CityBlock[] {
  const taken = cityReserves(world).filter(({ ohneHaeuser }) => ohneHaeuser);
  return world.scenery
    .cityBlocksIn(from, to)
    .filter(
      (block) =>
        !isOpenTown(world, block) &&
        !isAtTramStop(world, block) &&
        taken.every(
          (circle) => Math.hypot(circle.x - block.x, circle.z - block.z) >= circle.r + Math.max(block.w, block.d) / 2,
        ),
    );
}

import { sectionIndexAt } from "../../landscape/worldSections";
import type { Side, WorldLayout } from "../../records";
import { cityRowAt } from "./cityRowAt";
import { housePavements } from "./houseGaps";
import { isTramLineKnown } from "./tramLines";

/** Whether houses have a pavement of their own on that side of the road. */
export function isBesideHouses(world: WorldLayout, distanceM: number, side: Side): boolean {
  const section = sectionIndexAt(world, distanceM);
  // The tram line of a neighbouring section may not be known yet. Then the planned rows decide, though some of their
  // houses may still give way to trams.
  if (!isTramLineKnown(world, section))
    return cityRowAt(world.def.city?.rows ?? [], distanceM / world.route.length, side) !== undefined;
  return housePavements(world, section).some(
    (stretch) => stretch.side === side && stretch.from <= distanceM && distanceM < stretch.to,
  );
}

import type { VillageHouse, WorldLayout } from "../../records";

/**
 * How wide a house is along the road, and how deep away from it. Some turn their gable to the road, others their eaves.
 */
export function houseExtent(
  { route }: Pick<WorldLayout, "route">,
  { rot, w, d }: Pick<VillageHouse, "rot" | "w" | "d">,
  atM: number,
): { alongM: number; deepM: number } {
  const { dirX, dirZ } = route.pointAt(atM);
  const across = Math.abs(Math.cos(rot) * dirX - Math.sin(rot) * dirZ);
  const along = Math.sqrt(Math.max(0, 1 - across * across));
  return { alongM: across * w + along * d, deepM: across * d + along * w };
}

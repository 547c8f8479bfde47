import type { WorldLayout } from "../../records";
import { woodsAt } from "../../terrain/woods";

const cellM = 6;

/**
 * Tells how far in the woods a place is: above 0 inside, 0 at their edge, below 0 in the open, and −1 where nothing
 * grows tall.
 */
export function forestEdgeValue(
  { scenery, def: { seed } }: Pick<WorldLayout, "scenery" | "def">,
  x: number,
  z: number,
): number {
  const rules = scenery.rulesAt(x, z, Math.floor(x / cellM), Math.floor(z / cellM));
  return rules.forestCover <= 0 ? -1 : woodsAt(rules, x, z, seed) - (1 - rules.forestCover);
}

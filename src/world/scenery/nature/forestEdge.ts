import type { WorldLayout } from "../../records";
import { woodsAt } from "../../terrain/woods";

const cellM = 6;

/** Above 0 in the woods, 0 at their edge, below 0 in the open, and −1 where nothing grows tall. */
export function forestEdgeValue(
  { scenery, def: { seed } }: Pick<WorldLayout, "scenery" | "def">,
  x: number,
  z: number,
): number {
  const rules = scenery.rulesAt(x, z, Math.floor(x / cellM), Math.floor(z / cellM));
  return rules.forestCover <= 0 ? -1 : woodsAt(rules, x, z, seed) - (1 - rules.forestCover);
}

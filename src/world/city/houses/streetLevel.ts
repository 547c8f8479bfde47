import { FacadeCell } from "../atlas/facadeCells";
import type { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { addDoorway } from "./doorway";
import type { Bay, GroundFloor } from "./groundFloor";
import { type HousePlot, plotChance } from "./houseParts";
import { addShopFront } from "./shopFront";
import { isShopFront } from "./shopSign";

/** Sills of painted windows: their height as a share of the tile's, and half their width as a share of the bay's. */
const sills: Partial<Record<FacadeCell, readonly [up: number, half: number]>> = {
  [FacadeCell.GZ_WIN]: [0.2, 0.2],
  [FacadeCell.NK_WIN]: [0.3, 0.3],
  [FacadeCell.ALT_WIN]: [0.25, 0.22],
};
const flowers = [0xc8324a, 0xe86a8a, 0xf2e9dc, 0xd9482e, 0x8a5aa8];

export interface StreetLevel {
  /** Altitude of the board with a shop's name. */
  signY: number;
  trim: number;
  hasAwning: boolean;
}

/** Adds all that stands out from a ground floor: riders pass it at a few metres, and see along it more than into it. */
export function furnishStreetLevel(
  to: ColorMeshBuilder,
  plot: HousePlot,
  { bays, highM }: GroundFloor,
  { signY, trim, hasAwning }: StreetLevel,
): void {
  const shop = bays.filter(({ cell }) => isShopFront(cell));
  if (shop.length > 0) addShopFront(to, plot, shop, { signY, hasAwning });
  for (const [i, bay] of bays.entries()) {
    if (bay.cell === FacadeCell.DOOR)
      addDoorway(to, plot, bay, { highM, trim, hasHood: !hasAwning, chance: plotChance(plot, 10) });
    else if (!to.isPlain && plotChance(plot, 20 + i) < 0.7)
      addFlowerBox(to, plot, bay, highM, flowers[Math.floor(plotChance(plot, 11) * flowers.length)]);
  }
}

function addFlowerBox(
  to: ColorMeshBuilder,
  { half, base }: HousePlot,
  { x0, x1, cell }: Bay,
  highM: number,
  color: number,
): void {
  const sill = sills[cell];
  if (!sill) return;
  const [y, x, wide] = [base + sill[0] * highM, (x0 + x1) / 2, sill[1] * (x1 - x0)];
  to.box(x - wide, y - 0.14, -half - 0.3, x + wide, y + 0.08, -half, 0x6a4a34, { skip: ["+z", "+y"] });
  to.box(x - wide + 0.04, y + 0.08, -half - 0.33, x + wide - 0.04, y + 0.2, -half - 0.06, 0x4c7a40, {
    skip: ["+z", "-y"],
    top: color,
  });
  to.box(x - wide + 0.12, y + 0.2, -half - 0.3, x + wide - 0.12, y + 0.3, -half - 0.08, color, { skip: ["+z", "-y"] });
}

import { fract } from "../../../../core/numbers";
import type { ColorMeshBuilder } from "../../mesh/colorMeshBuilder";

/** Half its length and depth. */
export const flowerBedM = [3.2, 0.8] as const;
const sinkM = 0.25;
const leavesM = 0.26;
const blossoms = [0xC8453B, 0xE7B93C, 0xE6E0EE, 0xB65A9A];
const flowers = 84;

/** A carpet of flowers in a lawn, one colour beside the next. `pick` chooses the first. */
export function addFlowerBed(to: ColorMeshBuilder, pick: number): void {
  const [halfX, halfZ] = flowerBedM;
  to.box(-halfX, -sinkM, -halfZ, halfX, 0.08, halfZ, 0x8E8778, { top: 0x5A4733, skipDown: true });
  to.box(0.15 - halfX, 0.05, 0.15 - halfZ, halfX - 0.15, leavesM, halfZ - 0.15, 0x4F7A35, { top: 0x5F8C40, skipDown: true });
  for (let i = 0; i < flowers; i++) {
    // Spread evenly, yet in no rows.
    const [along, across, size] = [fract(0.7549 * i), fract(0.5698 * i), fract(0.618 * i)];
    const colour = blossoms[(pick + Math.floor(4 * along + 0.3 * (across - 0.5) + 4)) % blossoms.length];
    to.ring((2 * along - 1) * (halfX - 0.25), (2 * across - 1) * (halfZ - 0.22), leavesM - 0.04, leavesM + 0.08 + 0.12 * size, 0.12 + 0.06 * size, 0, 5, colour, { rot: i });
  }
}

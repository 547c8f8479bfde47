import { fract } from "../../../../core/numbers";
import type { ColorMeshBuilder } from "../../mesh/colorMeshBuilder";

/** Half of the length and depth of a bed in a lawn. */
export const flowerBedM = [3.2, 0.8] as const;
const sinkM = 0.25;
const leavesM = 0.18;
const blossoms = [0xc8453b, 0xe7b93c, 0xe6e0ee, 0xb65a9a];
const flowers = 84;

/** Takes the shapes of a bed. Each builder gives them its own surface. */
export interface BedShapes {
  box: (x0: number, y0: number, z0: number, x1: number, y1: number, z1: number, hex: number, topHex: number) => void;
  cone: (x: number, z: number, y0: number, y1: number, radius: number, hex: number, rot: number) => void;
}

/** Adds a carpet of flowers, one colour beside the next, in a rim of stone. `pick` chooses the first colour. */
export function layFlowerBed(
  to: BedShapes,
  [halfX, halfZ]: readonly [number, number],
  rimM: number,
  pick: number,
): void {
  const top = rimM + leavesM;
  to.box(-halfX, -sinkM, -halfZ, halfX, rimM, halfZ, 0x9c9486, 0x5a4733);
  to.box(0.15 - halfX, rimM - 0.03, 0.15 - halfZ, halfX - 0.15, top, halfZ - 0.15, 0x4f7a35, 0x5f8c40);
  for (let i = 0; i < flowers; i++) {
    // Spreads the flowers evenly, yet in no rows.
    const [along, across, size] = [fract(0.7549 * i), fract(0.5698 * i), fract(0.618 * i)];
    const colour = blossoms[(pick + Math.floor(4 * along + 0.3 * (across - 0.5) + 4)) % blossoms.length];
    to.cone(
      (2 * along - 1) * (halfX - 0.25),
      (2 * across - 1) * (halfZ - 0.22),
      top - 0.04,
      top + 0.08 + 0.12 * size,
      0.12 + 0.06 * size,
      colour,
      i,
    );
  }
}

/** A bed in the middle of a lawn. */
export function addFlowerBed(to: ColorMeshBuilder, pick: number): void {
  layFlowerBed(
    {
      box: (x0, y0, z0, x1, y1, z1, hex, top) => {
        to.box(x0, y0, z0, x1, y1, z1, hex, { top, skipDown: true });
      },
      cone: (x, z, y0, y1, radius, hex, rot) => {
        to.ring(x, z, y0, y1, radius, 0, 5, hex, { rot });
      },
    },
    flowerBedM,
    0.08,
    pick,
  );
}

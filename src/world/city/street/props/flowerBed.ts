import type { ColorMeshBuilder } from "../../mesh/colorMeshBuilder";

/** Half its length and depth. */
export const flowerBedM = [3.2, 0.8] as const;
const sinkM = 0.25;
const blossoms = [0xC8453B, 0xE7B93C, 0xE6E0EE, 0xB65A9A];
const [rows, columns] = [3, 11];

/** A low mound of earth in a lawn, with one colour of flowers beside the next. `pick` chooses the first. */
export function addFlowerBed(to: ColorMeshBuilder, pick: number): void {
  const [halfX, halfZ] = flowerBedM;
  to.box(-halfX, -sinkM, -halfZ, halfX, 0.1, halfZ, 0x8E8778, { top: 0x5A4733, skipDown: true });
  for (let row = 0; row < rows; row++) {
    for (let column = 0; column < columns; column++) {
      const x = (column - (columns - 1) / 2) * 0.56;
      const z = (row - (rows - 1) / 2) * 0.48;
      const height = 0.42 + 0.09 * ((3 * column + 5 * row) % 4);
      to.ring(x, z, 0.08, height - 0.12, 0.24, 0.27, 5, 0x55803A, { rot: column + row });
      to.ring(x, z, height - 0.12, height, 0.27, 0.1, 5, blossoms[(pick + Math.floor(column / 3)) % blossoms.length], { rot: column + row });
    }
  }
}

import { roundWall } from "../kit/building/round";
import type { Structure } from "../kit/building/structure";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";

/** Leaves below, blossoms from red to white above. */
export const geraniums: Ramp = [0x2c4a22, 0x4c7a33, 0xc0303c, 0xe0607a, 0xf0e6e0];

/** Bunches of flowers side by side along x, none as large as the next. */
export function flowers<Material extends string>(
  structure: Structure<Material>,
  material: Material,
  [x, y, z]: Point,
  width: number,
  count: number,
): void {
  for (let i = 0; i < count; i++) {
    const [size, bloom] = [structure.chance.between(0.07, 0.1), structure.chance.between(0.5, 0.8)];
    const at: Point = [x + ((i - (count - 1) / 2) * width) / count, y, z + (i % 2 ? 0.04 : -0.04)];
    roundWall(structure, material, {
      rings: [
        [size * 0.9, 0],
        [size, size * 0.8],
        [0.001, size * 1.7],
      ],
      sides: 5,
      shade: (row) => (row === 0 ? 0.2 : bloom),
      spread: 0.14,
      at,
    });
  }
}

import type { Structure } from "../kit/building/structure";
import { placed } from "../kit/mesh";
import type { Point } from "../kit/vectors";

interface SailsForm {
  hub: Point;
  radius: number;
  width: number;
  bars: number;
}

/**
 * Four sails of lattice, partly covered with cloth. All are equal: the program turns them about the mean of their
 * vertices.
 */
export function millSails<Material extends string>(
  structure: Structure<Material>,
  material: Material,
  { hub, radius, width, bars }: SailsForm,
): void {
  for (let i = 0; i < 4; i++) {
    structure.within(placed({ at: hub, turned: [0, 0, (i * Math.PI) / 2] }), () => {
      const stock = 0.028 * radius;
      const first = 0.2 * radius;
      structure.box(material, [stock, radius, stock], [0, 0, 0], { shade: 0.1, without: "-y" });
      const both = (corners: readonly Point[], front: number, back: number) => {
        structure.face(material, corners, front);
        structure.face(material, corners.map(([x, y, z]): Point => [x, y, z - 0.035]).reverse(), back);
      };
      const z = stock / 2 + 0.02;
      const strip = (fromX: number, fromY: number, toX: number, toY: number) => {
        both(
          [
            [fromX, fromY, z],
            [toX, fromY, z],
            [toX, toY, z],
            [fromX, toY, z],
          ],
          0.3,
          0.12,
        );
      };
      const thin = 0.012 * radius;
      // Most of the lattice is on one side of the stock, a narrow board on the other.
      const [left, right] = [-0.2 * width, 0.8 * width];
      for (let bar = 0; bar <= bars; bar++) {
        const y = first + ((radius - first) * bar) / bars;
        strip(left, y - (bar === bars ? thin : 0), right, y + (bar === bars ? 0 : thin));
      }
      for (const x of [right - thin, 0.42 * width]) strip(x, first, x + thin, radius);
      both(
        [
          [left, first, z + 0.02],
          [-stock / 2, first, z + 0.02],
          [-stock / 2, radius, z + 0.02],
          [left, radius, z + 0.02],
        ],
        0.42,
        0.2,
      );
      const cloth = 3;
      for (let part = 0; part < cloth; part++) {
        const [low, high] = [part, part + 1].map((edge) => first + (radius - first) * (0.16 + (0.6 * edge) / cloth));
        both(
          [
            [stock / 2, low, z + 0.03],
            [right, low, z + 0.09],
            [right, high, z + 0.09],
            [stock / 2, high, z + 0.03],
          ],
          0.86 - 0.06 * part,
          0.62,
        );
      }
    });
  }
  structure.box(material, [0.075 * radius, 0.075 * radius, 0.1 * radius], [hub[0], hub[1] - 0.0375 * radius, hub[2]], {
    shade: 0.05,
  });
}

import { placed } from "../mesh";
import type { Point } from "../vectors";
import { roundWall } from "./round";
import type { Structure } from "./structure";

/** Cross-section of a bar that lies along x: metres up and out, first up its front, then down its back. */
export type Cut = readonly (readonly [up: number, out: number])[];

/** Builds a stake, split or sawn, whose top rises to a low point so that rain runs off. */
export function stake<Material extends string>(
  structure: Structure<Material>,
  material: Material,
  at: Point,
  height: number,
  { radius, sides, lean }: { radius: number; sides: number; lean: number },
): void {
  structure.within(placed({ at, turned: [lean / 2, sides === 4 ? Math.PI / 4 : 0.4, 0] }), () =>
    structure.within(placed({ turned: [0, 0, lean] }), () =>
      roundWall(structure, material, {
        rings: [
          [radius * 1.05, 0],
          [radius * 0.94, height - 0.04],
          [0.001, height],
        ],
        sides,
        shade: (row) => 0.42 + 0.3 * row,
        spread: 0.08,
      }),
    ),
  );
}

/**
 * Builds a rail, a plank or a cushion of snow through some places from left to right. `widths` multiplies the depth of
 * the cross-section at each place; 1 if left out. Light falls from above.
 */
export function bar<Material extends string>(
  structure: Structure<Material>,
  material: Material,
  cut: Cut,
  places: readonly Point[],
  shade: number,
  widths: readonly number[] = [],
): void {
  const rings = places.map(([x, y, z], i) => cut.map(([up, out]): Point => [x, y + up, z + out * (widths[i] ?? 1)]));
  for (let part = 1; part < rings.length; part++) {
    const [left, right] = [rings[part - 1], rings[part]];
    cut.forEach(([up, out], i) => {
      const next = (i + 1) % cut.length;
      const [toUp, toOut] = cut[next];
      const light = (0.17 * (out - toOut)) / Math.hypot(toUp - up, toOut - out);
      structure.face(
        material,
        [left[i], right[i], right[next], left[next]],
        shade + light + structure.chance.between(-0.05, 0.05),
      );
    });
  }
  structure.face(material, rings.at(-1)!.toReversed(), shade + 0.1);
  structure.face(material, rings[0], shade + 0.1);
}

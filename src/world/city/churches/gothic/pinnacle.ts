import { stoneCellSpec } from "../../../scenery/stone/stoneCells";
import type { StoneMeshBuilder } from "../../../scenery/stone/stoneMeshBuilder";

const stone = stoneCellSpec("STONE", 2);

/** A slender spire on a square shaft, as it weighs down each buttress. `a` is the shaft's radius to its corners. */
export function pinnacle(
  b: StoneMeshBuilder,
  x: number,
  y: number,
  z: number,
  h: number,
  a: number,
  colour: number,
  detailed: boolean,
): void {
  const middle = y + h / 2;
  b.prism(
    x,
    z,
    y,
    middle,
    a,
    a,
    4,
    colour,
    stoneCellSpec("BLIND", 2 * a, 4 * a, [x - a, y, z]),
    detailed ? { top: null } : undefined,
  );
  b.prism(x, z, middle, y + 0.95 * h, 0.78 * a, 0, 4, colour, stone, { base: false });
  if (!detailed) return;
  crossRoof(b, x, middle, z, a, colour);
  const foot = y + 0.91 * h;
  const [wide, widest] = [0.3 * a, foot + 0.3 * a];
  b.hull(
    [
      [x - wide, widest, z],
      [x, widest, z - wide],
      [x + wide, widest, z],
      [x, widest, z + wide],
      [x, foot, z],
      [x, y + h, z],
    ],
    [0, 1, 2, 3].flatMap((corner) => [
      [corner, (corner + 1) % 4, 4],
      [corner, (corner + 1) % 4, 5],
    ]),
    colour,
    stone,
  );
}

/** A gablet over each side of the shaft. Their small roofs meet within the spire. */
function crossRoof(b: StoneMeshBuilder, x: number, y: number, z: number, a: number, colour: number): void {
  const [out, top] = [1.02 * a, y + 2.2 * a];
  const own = b.varyColor(colour, 0.06);
  const inside = [x, y + a, z] as const;
  b.poly(
    [
      [x - out, y, z - out],
      [x + out, y, z - out],
      [x + out, y, z + out],
      [x - out, y, z + out],
    ],
    own,
    stone,
    { inside, vary: 0 },
  );
  for (const [dx, dz] of [
    [1, 0],
    [0, 1],
    [-1, 0],
    [0, -1],
  ]) {
    const apex = [x + out * dx, top, z + out * dz] as const;
    const feet = [-out, out].map((side) => [x + out * dx - side * dz, y, z + out * dz + side * dx] as const);
    b.poly([feet[0], feet[1], apex], own, stone, { inside, vary: 0.015 });
    for (const foot of feet) b.poly([foot, apex, [x, top, z]], own, stone, { inside, vary: 0.015 });
  }
}

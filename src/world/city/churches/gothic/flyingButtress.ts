import type { Point } from "../../../mesh/polygons";
import { stoneCellSpec } from "../../../scenery/stone/stoneCells";
import type { StoneMeshBuilder } from "../../../scenery/stone/stoneMeshBuilder";

const stone = stoneCellSpec("STONE", 2.5);

/** An arch of `n` pieces that leans from A against a wall at B. Its crown is `t` thick, its ends `r` more. */
export function flyingButtress(
  b: StoneMeshBuilder,
  A: Point,
  B: Point,
  w: number,
  t: number,
  r: number,
  colour: number,
  n: number,
): void {
  const [dx, dz] = [B[0] - A[0], B[2] - A[2]];
  const half = w / 2 / Math.hypot(dx, dz);
  /** Corners of the arch at a share of its length: two of its upper edge, then two of its lower one. */
  const ring = (share: number): Point[] => {
    const y = A[1] + share * (B[1] - A[1]);
    const arch = t + r * (1 - Math.sin(Math.PI * share));
    return [y, y - arch].flatMap((height) =>
      [-half, half].map((aside): Point => [A[0] + share * dx - aside * dz, height, A[2] + share * dz + aside * dx]),
    );
  };
  const own = b.varyColor(colour, 0.04);
  for (let j = 0; j < n; j++) {
    const corners = [...ring(j / n), ...ring((j + 1) / n)];
    const inside: Point = [0, 1, 2].map((axis) => corners.reduce((sum, corner) => sum + corner[axis] / 8, 0)) as [
      number,
      number,
      number,
    ];
    for (const face of [
      [0, 4, 6, 2],
      [1, 5, 7, 3],
      [0, 1, 5, 4],
      [2, 3, 7, 6],
    ])
      b.poly(
        face.map((corner) => corners[corner]),
        own,
        stone,
        { inside, vary: 0.01 },
      );
  }
}

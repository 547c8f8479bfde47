import { lerp, smoothStep } from "../../../src/core/easing";
import { addVertex, emptyMesh, type Mesh } from "../kit/mesh";
import { unit } from "../kit/vectors";

/** One bent lens over both eyes, seen from both sides. */
export function visor(columns: number, rows: number): Mesh {
  const mesh = emptyMesh();
  for (const face of [1, -1]) {
    const first = mesh.shades.length;
    for (let column = 0; column <= columns; column++) {
      const across = (column / columns) * 2 - 1;
      const turn = across * 1.24;
      const out = Math.abs(Math.sin(turn) * 0.091);
      const top = 0.0185 - 0.004 * across * across;
      const bottom = -0.036 + 0.022 * (1 - smoothStep(0.006, 0.026, out)) + 0.027 * smoothStep(0.05, 0.088, out);
      for (let row = 0; row <= rows; row++) {
        const up = row / rows;
        const bulge = 0.003 * Math.sin(Math.PI * up) + 0.005 * (up - 0.5) - (face < 0 ? 0.0014 : 0);
        addVertex(
          mesh,
          [Math.sin(turn) * (0.089 + bulge), lerp(bottom, top, up), 0.006 + Math.cos(turn) * (0.109 + bulge)],
          unit([face * Math.sin(turn), face * 0.35 * (up - 0.6), face * Math.cos(turn)]),
        );
      }
    }
    for (let column = 0; column < columns; column++) {
      for (let row = 0; row < rows; row++) {
        const at = first + column * (rows + 1) + row;
        const [right, above] = [at + rows + 1, at + 1];
        mesh.indices.push(
          ...(face > 0 ? [at, right, above, above, right, right + 1] : [at, above, right, above, right + 1, right]),
        );
      }
    }
  }
  return mesh;
}

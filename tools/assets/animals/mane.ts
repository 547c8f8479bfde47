import { addVertex, emptyMesh, joined, type Mesh, tube } from "../kit/mesh";
import { noise3 } from "../kit/noise";
import type { Shape } from "../kit/shapes";
import type { Point } from "../kit/vectors";
import { headOf } from "./body";
import type { QuadrupedForm } from "./form";

/** Strands that fall from the crest over both sides of the neck, and a forelock between the ears. */
export function maneOf(form: QuadrupedForm, skin: Shape, isLow: boolean): Mesh {
  const {
    mane,
    neck,
    head: {
      radii: [forehead],
    },
  } = form;
  if (!mane?.fallM) return emptyMesh();
  const { from, to, fallM } = mane;
  const [alongY, alongZ] = [to[0] - from[0], to[1] - from[1]];
  const lengthM = Math.hypot(alongY, alongZ);
  const [upY, upZ] = [alongZ / lengthM, -alongY / lengthM];
  const mesh = emptyMesh();
  const strands = isLow ? 3 : 10;
  // Distance from strands to the skin. The skin of the simple form lies less closely around the neck.
  const spareM = isLow ? 0.045 : 0.026;
  for (const way of [1, -1]) {
    const rows = Array.from({ length: strands + 1 }, (_, i) => {
      const share = i / strands;
      const crest = outside(
        (out) => skin(0, from[0] + share * alongY + out * upY, from[1] + share * alongZ + out * upZ),
        neck.radii[0],
        spareM,
      );
      const [y, z] = [from[0] + share * alongY + crest * upY, from[1] + share * alongZ + crest * upZ];
      const fall =
        fallM *
        Math.min(1, 0.04 + 1.6 * share) *
        (isLow ? 1 : 0.92 + (i % 2) * 0.16 + 0.3 * (noise3(i * 1.7, way, 3) - 0.5));
      return (isLow ? [0, 1] : [0, 0.3, 0.65, 1]).map((down): number => {
        const [lowY, lowZ] = [y - down * fall, z - 0.12 * down * fall];
        const x =
          down === 0
            ? 0
            : Math.max(
                0.03,
                outside((out) => skin(out, lowY, lowZ), neck.radii[0], spareM),
              );
        return addVertex(
          mesh,
          [way * x, lowY, lowZ],
          [way * 0.9, 0.43, 0],
          0.75 - 0.4 * down + 0.25 * (noise3(i * 2.3, down * 5, way) - 0.5),
        );
      });
    });
    for (let i = 1; i < rows.length; i++) {
      for (let k = 1; k < rows[i].length; k++) {
        const [a, b, c, d] = [rows[i - 1][k - 1], rows[i][k - 1], rows[i][k], rows[i - 1][k]];
        mesh.indices.push(...(way > 0 ? [a, b, c, a, c, d] : [a, c, b, a, d, c]));
      }
    }
  }
  const { at } = headOf(form);
  const lock: Point[] = [at(-0.05, forehead * 0.95), at(0.14, forehead * 1.02), at(0.4, forehead * 0.9)];
  return isLow ? mesh : joined(mesh, tube(lock, [forehead * 0.3, forehead * 0.4, 0.004], 4));
}

/** How far out a line is clear of the skin. */
function outside(distance: (out: number) => number, start: number, spareM: number): number {
  let out = start;
  for (let step = 0; step < 40; step++) out -= 0.8 * (distance(out) - spareM);
  return out;
}

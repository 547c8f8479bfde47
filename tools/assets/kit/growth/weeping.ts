import { clamp } from "../../../../src/core/numbers";
import type { Chance } from "../chance";
import { addVertex, emptyMesh, type Mesh } from "../mesh";
import { onSphere, type Point } from "../vectors";
import { type Clump, lightAt, type Outline, outward } from "./leaves";

/**
 * Curtains of twigs that hang from the clumps nearly to the ground. Each is a chain of long sprays, on which the
 * program draws narrow leaves.
 */
export function weepingTwigs(
  draw: Chance,
  clumps: readonly Clump[],
  outline: Outline,
  { triangles, endM }: { triangles: number; endM: number },
): Mesh {
  const mesh = emptyMesh();
  const each = triangles > 1000 ? 4 : 3;
  const count = Math.floor(triangles / each);
  // Half the width of a twig: the fewer there are, the wider they are.
  const halfM = 0.26 * Math.sqrt(400 / count);
  for (let i = 0; i < count; i++) {
    const { at, radius } = clumps[i % clumps.length];
    const heading = Math.atan2(at[2], at[0]) + draw.between(-0.7, 0.7);
    const out = onSphere(heading, draw.between(-0.2, 0.6));
    const from: Point = [at[0] + out[0] * radius[0], at[1] + out[1] * radius[1], at[2] + out[2] * radius[2]];
    const lengthM = Math.max(0.8, (from[1] - endM) * draw.between(0.35, 1));
    const [cos, sin] = [Math.cos(heading), Math.sin(heading)];
    // Twigs are turned every way, so that a curtain doesn't look thin from the side.
    const turned = heading + draw.between(0.6, 2.5);
    const lighter = draw.between(-0.14, 0.14);
    for (let spray = 0; spray < each; spray++) {
      const corner = (down: number, aside: number) => {
        const away = 0.3 * Math.sqrt(down) * (1 - 0.4 * down);
        const place: Point = [
          from[0] + cos * away + Math.cos(turned) * aside,
          from[1] - lengthM * down,
          from[2] + sin * away + Math.sin(turned) * aside,
        ];
        return addVertex(
          mesh,
          place,
          outward(out, place, outline),
          clamp(0.3 + 0.7 * lightAt(place, out, outline) + lighter - 0.1 * down, 0, 1),
        );
      };
      const [above, below] = [spray / (each + 0.6), Math.min(1, (spray + 1.6) / (each + 0.6))];
      const wide = Math.min(halfM * draw.between(0.7, 1.2), 0.4 * lengthM * (below - above));
      mesh.indices.push(corner(above, -wide), corner(above, wide), corner(below, draw.between(-0.5, 0.5) * wide));
    }
  }
  return mesh;
}

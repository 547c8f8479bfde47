import { chance } from "../kit/chance";
import { emptyMesh } from "../kit/mesh";
import type { Part } from "../kit/model";
import { noise3 } from "../kit/noise";
import type { Ramp } from "../kit/ramp";
import type { Point } from "../kit/vectors";
import { addFace } from "./boulder";
import { finished } from "./stones";

/** A wall of six-sided columns, broken off at different heights. */
export function basalt(name: string, { sizeM, colours }: { sizeM: Point; colours: Ramp }, isLow: boolean): Part[] {
  const [width, height, depth] = sizeM;
  const draw = chance(name);
  const columns = isLow ? 5 : 14;
  const rows = isLow ? 3 : 8;
  const radiusM = width / columns / 1.73;
  const mesh = emptyMesh();
  for (let row = 0; row < rows; row++) {
    for (let column = 0; column < columns; column++) {
      const [x, z] = [
        ((column + 0.5 + (row % 2) * 0.5 - columns / 2) * width) / columns,
        ((row + 0.5 - rows / 2) * depth) / rows,
      ];
      const edge = 1 - ((Math.abs(x) / width) * 1.7) ** 3;
      const topM =
        height *
          Math.max(0.08, edge * (0.95 - 0.75 * (row / rows) ** 1.4) * (0.75 + 0.5 * noise3(x * 1.1, 0, z * 1.1, 3))) +
        draw.between(-0.12, 0.12);
      const own = draw.between(-0.15, 0.15);
      const ring = Array.from({ length: 6 }, (_, i): Point => [
        x + Math.sin((i / 6) * 2 * Math.PI) * radiusM,
        0,
        z + Math.cos((i / 6) * 2 * Math.PI) * radiusM,
      ]);
      const up = ([px, , pz]: Point): Point => [px, topM + 0.12 * (px - x), pz];
      const shade = (_: Point, normal: Point) => 0.4 + own + (normal[1] > 0.5 ? 0.32 : 0.1 * normal[0]);
      ring.forEach((here, i) => {
        const next = ring[(i + 1) % 6];
        addFace(mesh, [here, next, up(next)], height, shade);
        addFace(mesh, [here, up(next), up(here)], height, shade);
        if (i > 0 && i < 5) addFace(mesh, [up(ring[0]), up(here), up(next)], height, shade);
      });
    }
  }
  return finished(mesh, sizeM, { colours });
}

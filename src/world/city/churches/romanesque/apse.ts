import type { Point } from "../../../mesh/polygons";
import { stoneCellSpec } from "../../../scenery/stone/stoneCells";
import type { GroundPoint } from "../../../scenery/stone/stoneMeshBuilder";
import { type ChurchContext, plain, slateColour, slates } from "./churchContext";

const galleryM = 2.6;

/**
 * A round end of `n` walls that bulges towards `dirRad`, with a gallery of small columns below its half cone of slate.
 */
export function apse(
  { b, hi, wall, trim }: ChurchContext,
  [cx, cz]: GroundPoint,
  dirRad: number,
  r: number,
  h: number,
  rise: number,
  n: number,
): void {
  const own = b.varyColor(wall, 0.03);
  const angleOf = (k: number) => dirRad - Math.PI / 2 + (k * Math.PI) / n;
  const corners = Array.from({ length: n + 1 }, (_, k): GroundPoint => [
    cx + r * Math.cos(angleOf(k)),
    cz + r * Math.sin(angleOf(k)),
  ]);
  const side = 2 * r * Math.sin(Math.PI / n / 2);
  const gallery = h - galleryM;
  for (let k = 0; k < n; k++) {
    const [from, to] = [corners[k], corners[k + 1]];
    b.walls([from, to], -0.5, gallery, own, stoneCellSpec("ROMWIN", side, (h - 2.3) / 2, [from[0], -0.3, from[1]]), [
      cx,
      cz,
    ]);
    b.walls([from, to], gallery, h, own, stoneCellSpec("ZWERG", side, galleryM, [from[0], gallery, from[1]]), [cx, cz]);
    if (!hi) continue;
    const [dx, dz] = [0.35 * Math.cos(angleOf(k + 0.5)), 0.35 * Math.sin(angleOf(k + 0.5))];
    const strip: Point[] = [
      [from[0], h - 0.4, from[1]],
      [to[0], h - 0.4, to[1]],
      [to[0] + dx, h, to[1] + dz],
      [from[0] + dx, h, from[1] + dz],
    ];
    b.poly(strip, trim, plain, { inside: [cx, h, cz] });
  }
  b.cone(corners, h, [cx, h + rise, cz], slateColour, slates);
}

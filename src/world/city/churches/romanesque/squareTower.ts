import type { Point } from "../../../mesh/polygons";
import { type StoneCell, stoneCellSpec } from "../../../scenery/stone/stoneCells";
import type { GroundPoint } from "../../../scenery/stone/stoneMeshBuilder";
import { type ChurchContext, slateColour } from "./churchContext";
import { boxWalls, cornice } from "./walls";

export type TowerStorey = readonly [y0: number, y1: number, cell: StoneCell];

export interface TowerRoof {
  /** All but the pyramid are four gables with a roof of four rhombs between them. */
  kind: "pyramid" | "giebel" | "raute";
  gableRise: number;
  top: number;
}

const slates = stoneCellSpec("SLATE", 2.5);

/** A tower with four sides. `r` is half the width of a side, which shows `columns` windows beside each other. */
export function squareTower(
  context: ChurchContext,
  [cx, cz]: GroundPoint,
  r: number,
  storeys: readonly TowerStorey[],
  roof: TowerRoof,
  columns = 2,
): void {
  const { b, hi, wall } = context;
  for (const [y0, y1, cell] of storeys) {
    boxWalls(context, cx - r, cx + r, cz - r, cz + r, y0, y1, [cell, (2 * r) / columns, y1 - y0 + 0.01]);
    cornice(context, cx - r, cx + r, cz - r, cz + r, y1);
  }
  const eaves = storeys.at(-1)![1];
  if (hi) {
    const p = Math.min(1, 0.15 * r);
    const out = r - p / 2 + 0.2;
    for (const x of [cx - out, cx + out]) {
      for (const z of [cz - out, cz + out]) {
        b.box(
          x - p / 2,
          storeys[0][0],
          z - p / 2,
          x + p / 2,
          eaves - 0.45,
          z + p / 2,
          wall,
          stoneCellSpec("STONE", 2),
          { vary: 0.02 },
        );
      }
    }
  }
  if (roof.kind === "pyramid") b.prism(cx, cz, eaves, roof.top, r * Math.SQRT2 + 0.3, 0, 4, slateColour, slates);
  else helm(context, [cx, cz], r, eaves, roof);
}

function helm(
  { b, wall }: ChurchContext,
  [cx, cz]: GroundPoint,
  r: number,
  y: number,
  { gableRise, top }: TowerRoof,
): void {
  const corners = [
    [-r, -r],
    [r, -r],
    [r, r],
    [-r, r],
  ].map(([dx, dz]): Point => [cx + dx, y, cz + dz]);
  const peaks = corners.map(([x, , z], i): Point => [
    (x + corners[(i + 1) % 4][0]) / 2,
    y + gableRise,
    (z + corners[(i + 1) % 4][2]) / 2,
  ]);
  const tip: Point = [cx, top, cz];
  const inside: Point = [cx, y, cz];
  corners.forEach((corner, i) => {
    const anchor: Point = [corner[0], y + gableRise - 1.2 * r, corner[2]];
    b.poly([corner, corners[(i + 1) % 4], peaks[i]], wall, stoneCellSpec("ROMBAND", r, 1.2 * r, anchor), { inside });
    b.poly([corner, peaks[i], tip], slateColour, slates, { inside, vary: 0.02 });
    b.poly([corner, tip, peaks[(i + 3) % 4]], slateColour, slates, { inside, vary: 0.02 });
  });
}

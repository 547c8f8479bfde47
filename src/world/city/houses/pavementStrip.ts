import type { Point } from "../../mesh/polygons";
import type { CityBlock } from "../../records";
import type { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { slabPaving } from "../street/setPieces/paving";
import { kerbM as ownKerbM, pavementM } from "../street/streetLifeContext";

/**
 * The kerb `x` metres to the right of the block's middle: the road's altitude there, and how many metres nearer to the
 * house the kerb lies than elsewhere.
 */
export interface KerbPlace {
  x: number;
  alt: number;
  shift: number;
}

const stoneM = 0.3;

/**
 * Lays pavement from the kerb to the house, which may stand higher than the road. Its edges are straight between the
 * two ends.
 */
export function buildPavementStrip(
  to: ColorMeshBuilder,
  { d, off }: Pick<CityBlock, "d" | "off">,
  kerbM: number,
  ends: readonly [KerbPlace, KerbPlace],
  lowest: number,
): void {
  const x = ends.map((end) => end.x);
  const kerb = ends.map(({ shift }) => kerbM - off + shift);
  const top = ends.map(({ alt }) => alt + pavementM);
  const house = -d / 2 + 0.05;
  const strip = (
    z: readonly number[],
    y: readonly number[],
    backZ: readonly number[],
    backY: readonly number[],
  ): Point[] => [
    [x[0], y[0], z[0]],
    [x[1], y[1], z[1]],
    [x[1], backY[1], backZ[1]],
    [x[0], backY[0], backZ[0]],
  ];
  const up: Point = [0, 1, 0];
  const front: Point = [0, 0, -1];
  const lower = (y: readonly number[], by: number) => y.map((value) => value - by);

  const stone = top.map((y) => y + 0.005);
  // Tracks have a kerb of their own: a second one would leave no pavement between them and the doors.
  const behind = kerb.map((z) => (kerbM > ownKerbM ? z : z + stoneM));
  if (kerbM <= ownKerbM) {
    to.panel(strip(kerb, stone, behind, stone), 0xc8c5be, up);
    to.panel(strip(kerb, lower(stone, 0.45), kerb, stone), 0xc8c5be, front);
  }
  const slabs = { roof: slabPaving.cell, roofScale: slabPaving.scale };
  to.panel(
    strip(
      behind,
      top,
      [house, house],
      top.map((y) => Math.max(y, lowest + 0.05)),
    ),
    slabPaving.color,
    up,
    slabs,
  );
  to.panel(strip(behind, lower(top, 0.4), behind, top), slabPaving.color, front, slabs);
}

import type { Point } from "../../mesh/polygons";
import type { CityBlock } from "../../records";
import type { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { slabPaving } from "../street/setPieces/paving";
import { kerbM as ownKerbM, pavementM } from "../street/streetLifeContext";

/** At the block's two ends, from its left: the road's altitude, and how much nearer the kerb lies than elsewhere. */
export interface PavementEnds { alt: readonly [number, number]; shift: readonly [number, number] }

const beyondM = 0.3;
const stoneM = 0.3;

/** From the kerb to the house, which may stand higher than the road. */
export function buildPavementStrip(to: ColorMeshBuilder, { w, d, off }: Pick<CityBlock, "w" | "d" | "off">, kerbM: number, { alt, shift }: PavementEnds, lowest: number): void {
  const x = [-w / 2 - beyondM, w / 2 + beyondM];
  const kerb = shift.map((by) => kerbM - off + by);
  const top = alt.map((y) => y + pavementM);
  const house = -d / 2 + 0.05;
  const strip = (z: readonly number[], y: readonly number[], backZ: readonly number[], backY: readonly number[]): Point[] =>
    [[x[0], y[0], z[0]], [x[1], y[1], z[1]], [x[1], backY[1], backZ[1]], [x[0], backY[0], backZ[0]]];
  const up: Point = [0, 1, 0];
  const front: Point = [0, 0, -1];
  const lower = (y: readonly number[], by: number) => y.map((value) => value - by);

  const stone = top.map((y) => y + 0.005);
  // Tracks have a kerb of their own: a second one would leave no pavement between them and the doors.
  const behind = kerb.map((z) => kerbM > ownKerbM ? z : z + stoneM);
  if (kerbM <= ownKerbM) {
    to.panel(strip(kerb, stone, behind, stone), 0xC8C5BE, up);
    to.panel(strip(kerb, lower(stone, 0.45), kerb, stone), 0xC8C5BE, front);
  }
  const slabs = { roof: slabPaving.cell, roofScale: slabPaving.scale };
  to.panel(strip(behind, top, [house, house], top.map((y) => Math.max(y, lowest + 0.05))), slabPaving.color, up, slabs);
  to.panel(strip(behind, lower(top, 0.4), behind, top), slabPaving.color, front, slabs);
}

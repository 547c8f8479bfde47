import type { Side } from "../../../records";
import type { ColorMeshBuilder } from "../../mesh/colorMeshBuilder";
import { floorAt } from "../floorAt";
import { pickColor } from "../props/furniture";
import { addUmbrella } from "../props/tables";
import { seatAtTable } from "../streetPeople";
import { routeYaw, sideFrame, spotAt, type StreetLifeContext, streetSpotFree } from "../streetLifeContext";
import { umbrellaColors } from "./beerGarden";

const roomM = 1.4;
/**
 * Least distance from the tables to the house. The house belongs to the café, whose guests may sit nearer to it than
 * other things may stand.
 */
const besideHouseM = 0.5;
const tables = [-0.9, 0.9];
const sides = [-1, 1] as const;
const seatM = 0.62;

/** Puts two small tables before an old house, whose front is `front` away from the road's middle. */
export function placeCafe(ctx: StreetLifeContext, d: number, side: Side, front: number): void {
  const { w, rnd, out, taken } = ctx;
  const frame = sideFrame(w, d + 4, side);
  const spot = spotAt(frame, front - 2.2);
  if (!streetSpotFree({ ...ctx, blocks: [] }, spot, roomM) || !streetSpotFree(ctx, spot, besideHouseM)) return;
  const y = floorAt(ctx, d + 4, side, spot);
  const detail = out.chunks.at(d).standing(1.2, spot.x, y, spot.z, routeYaw(frame));
  taken.take(spot, routeYaw(frame), 2.6, 2);
  for (const x of tables) {
    detail.ring(x, 0, 0, 0.72, 0.05, 0.05, 5, 0x3a3d40);
    detail.ring(x, 0, 0.72, 0.76, 0.38, 0.38, 10, 0xe9e6de, { keepDown: true });
    for (const across of sides) addChair(detail, x, across);
  }
  addUmbrella(detail, 0, 0, pickColor(umbrellaColors, rnd()), 1.35);
  for (const along of tables) {
    for (const across of sides) if (rnd() < 0.6) seatAtTable(ctx, d, spot, y, frame, along, across, seatM);
  }
}

/** Adds a chair with its back turned away from the table. */
function addChair(to: ColorMeshBuilder, x: number, across: -1 | 1): void {
  const slab = (x0: number, x1: number, y0: number, y1: number, near: number, far: number, color: number) =>
    to.box(x + x0, y0, Math.min(across * near, across * far), x + x1, y1, Math.max(across * near, across * far), color);
  slab(-0.2, 0.2, 0.41, 0.45, seatM - 0.18, seatM + 0.22, 0x8a6a48);
  slab(-0.2, 0.2, 0.62, 0.86, seatM + 0.18, seatM + 0.21, 0x8a6a48);
  for (const leg of [-0.19, 0.16]) {
    slab(leg, leg + 0.03, 0, 0.41, seatM - 0.16, seatM - 0.13, 0x3a3d40);
    slab(leg, leg + 0.03, 0, 0.86, seatM + 0.21, seatM + 0.24, 0x3a3d40);
  }
}

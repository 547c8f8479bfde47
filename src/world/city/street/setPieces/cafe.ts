import type { Side } from "../../../records";
import { floorAt } from "../floorAt";
import { pickColor } from "../props/furniture";
import { addUmbrella } from "../props/tables";
import { seatAtTable } from "../streetPeople";
import { routeYaw, sideFrame, spotAt, type StreetLifeContext, streetSpotFree } from "../streetLifeContext";
import { umbrellaColors } from "./beerGarden";

/** Two small tables before an old house. `front` is how far it stands from the road's middle. */
export function placeCafe(ctx: StreetLifeContext, d: number, side: Side, front: number): void {
  const { w, rnd, out, taken } = ctx;
  const frame = sideFrame(w, d + 4, side);
  const spot = spotAt(frame, front - 2.2);
  if (!streetSpotFree(ctx, spot, 1.4)) return;
  const y = floorAt(ctx, d + 4, side, spot);
  const detail = out.chunks.at(d).detail.frame(spot.x, y, spot.z, routeYaw(frame));
  taken.take(spot, routeYaw(frame), 2.6, 2);
  const tables = [-0.9, 0.9];
  for (const x of tables) {
    detail.ring(x, 0, 0, 0.72, 0.05, 0.05, 5, 0x3A3D40);
    detail.ring(x, 0, 0.72, 0.76, 0.38, 0.38, 10, 0xE9E6DE, { keepDown: true });
  }
  addUmbrella(detail, 0, 0, pickColor(umbrellaColors, rnd()), 1.35);
  for (const along of tables) {
    for (const across of [-1, 1] as const) if (rnd() < 0.6) seatAtTable(ctx, d, spot, y, frame, along, across, 0.62);
  }
}

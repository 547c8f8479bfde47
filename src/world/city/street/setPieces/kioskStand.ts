import type { Side } from "../../../records";
import { placeBikeRack } from "../bikeRack";
import { floorAt } from "../floorAt";
import { addKiosk } from "../props/tables";
import { addChatter } from "../streetPeople";
import {
  clearOfLampsAndTrees,
  facing,
  routeYaw,
  type SideFrame,
  sideYaw,
  spotAt,
  type StreetLifeContext,
  streetSpotFree,
} from "../streetLifeContext";

/** Puts up a kiosk with customers before its window. */
export function placeKioskStand(ctx: StreetLifeContext, d: number, frame: SideFrame, kerb: number, side: Side): void {
  const { rnd, out, taken } = ctx;
  const kiosk = spotAt(frame, kerb + 2.6);
  const ends = [-1.5, 1.5].map((along) => spotAt(frame, kerb + 2.6, along));
  if (
    !streetSpotFree(ctx, kiosk, 2) ||
    !clearOfLampsAndTrees(ctx, kiosk, 3) ||
    !ends.every((end) => taken.hasRoom(end, 1.4))
  )
    return;
  const y = floorAt(ctx, d, side, kiosk);
  const yaw = sideYaw(frame, side);
  addKiosk(out.chunks.at(d).detail.frame(kiosk.x, y, kiosk.z, yaw), rnd);
  taken.take(kiosk, yaw, 5, 2.8);
  for (const along of [-1.1, -0.2, 0.9]) {
    if (rnd() < 0.2) continue;
    // Any further from the window, the awning would hang in their hair.
    const customer = spotAt(frame, kerb + 0.85, along);
    if (streetSpotFree(ctx, customer, 0.3))
      addChatter(ctx, d, customer, y, facing(frame.rx, frame.rz) + (rnd() - 0.5) * 0.8);
  }
  placeBikeRack(ctx, d, { ...spotAt(frame, kerb + 2.6, 4), y, yaw: routeYaw(frame), places: 3, radius: 0.9 });
}

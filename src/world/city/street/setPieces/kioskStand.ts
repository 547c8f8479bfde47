import type { Side } from "../../../records";
import { addBikeRack } from "../props/furniture";
import { addKiosk } from "../props/tables";
import { addChatter } from "../streetPeople";
import { clearOfLampsAndTrees, facing, pavementM, routeYaw, type SideFrame, sideYaw, spotAt, type StreetLifeContext, streetSpotFree } from "../streetLifeContext";

/** With customers before its window. */
export function placeKioskStand(ctx: StreetLifeContext, d: number, frame: SideFrame, kerb: number, side: Side): void {
  const { rnd, out } = ctx;
  const kiosk = spotAt(frame, kerb + 2.6);
  if (!streetSpotFree(ctx, kiosk, 2) || !clearOfLampsAndTrees(ctx, kiosk, 3)) return;
  const y = frame.alt + pavementM;
  const { detail } = out.chunks.at(d);
  addKiosk(detail.frame(kiosk.x, y, kiosk.z, sideYaw(frame, side)), rnd);
  for (const along of [-1.1, -0.2, 0.9]) {
    if (rnd() < 0.2) continue;
    const customer = spotAt(frame, kerb + 0.7, along);
    if (streetSpotFree(ctx, customer, 0.3)) addChatter(ctx, d, customer, y, facing(frame.rx, frame.rz) + (rnd() - 0.5) * 0.8);
  }
  const rack = spotAt(frame, kerb + 2.6, 4);
  if (streetSpotFree(ctx, rack, 0.9)) addBikeRack(detail.frame(rack.x, y, rack.z, routeYaw(frame)), 3, rnd);
}

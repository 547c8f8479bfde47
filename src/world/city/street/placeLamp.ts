import { clearOfLampsAndTrees, type SideFrame, spotAt, type StreetLifeContext, streetSpotFree } from "./streetLifeContext";

/** Before houses it may stand closer to them than other things. */
export function placeLamp(ctx: StreetLifeContext, frame: SideFrame, outM: number, hasHouses: boolean, isOld: boolean): void {
  const { w, taken, roadways, out: { lamps, oldLamps } } = ctx;
  const spot = spotAt(frame, outM);
  const hasRoom = streetSpotFree(ctx, spot, 0.2)
    || (hasHouses && w.grid.dRoadAt(spot.x, spot.z) > 6 && taken.isFree(spot, 0.2) && roadways.isFree(spot, 0.2));
  if (!hasRoom || !clearOfLampsAndTrees(ctx, spot, 5)) return;
  taken.take(spot, 0, 0.25);
  (isOld ? oldLamps : lamps).push({ ...spot, y: frame.alt + 0.1, yaw: Math.atan2(-frame.rx, -frame.rz) - Math.PI, s: 1, c: 0xFFFFFF });
}

import type { Side } from "../../records";
import { floorAt } from "./floorAt";
import { clearOfLampsAndTrees, sideFrame, spotAt, type StreetLifeContext, streetSpotFree } from "./streetLifeContext";

/** Before houses it may stand closer to them than other things. */
export function placeLamp(ctx: StreetLifeContext, d: number, side: Side, outM: number, hasHouses: boolean, isOld: boolean): void {
  const { w, taken, roadways, out: { lamps, oldLamps } } = ctx;
  const frame = sideFrame(w, d, side);
  const spot = spotAt(frame, outM);
  const hasRoom = streetSpotFree(ctx, spot, 0.2)
    || (hasHouses && w.grid.dRoadAt(spot.x, spot.z) > 6 && taken.isFree(spot, 0.2) && roadways.isFree(spot, 0.2));
  if (!hasRoom || !clearOfLampsAndTrees(ctx, spot, 5)) return;
  taken.take(spot, 0, 0.25);
  (isOld ? oldLamps : lamps).push({ ...spot, y: floorAt(ctx, d, side, spot) - 0.02, yaw: Math.atan2(-frame.rx, -frame.rz) - Math.PI, s: 1, c: 0xFFFFFF });
}

import type { Side } from "../../records";
import { floorAt } from "./floorAt";
import { clearOfLampsAndTrees, sideFrame, spotAt, type StreetLifeContext, streetSpotFree } from "./streetLifeContext";

/** Least distance of lamps from the middle of any road: before houses, where there is little room, and elsewhere. */
const [leastFromRoadM, fromRoadM] = [6, 6.15];
/** How much farther out the kerb may lie where another road joins. */
const joinedM = 12;
const stepM = 0.25;

/** A lamp of the street's own rows. `outM` is its distance from the road's middle. */
export interface StreetLamp {
  d: number;
  side: Side;
  outM: number;
  isOld: boolean;
}

/** Puts up a lamp if there is room. Before houses it may stand closer to them than other things. */
export function placeLamp(ctx: StreetLifeContext, lamp: StreetLamp, hasHouses: boolean): void {
  const { w, taken, roadways } = ctx;
  const spot = spotAt(sideFrame(w, lamp.d, lamp.side), lamp.outM);
  const hasRoom =
    streetSpotFree(ctx, spot, 0.2) ||
    (hasHouses &&
      w.grid.dRoadAt(spot.x, spot.z) > leastFromRoadM &&
      taken.hasRoom(spot, 0.2) &&
      roadways.hasRoom(spot, 0.2));
  if (hasRoom && clearOfLampsAndTrees(ctx, spot, 5)) stand(ctx, lamp);
}

/**
 * Puts up a lamp where another road joins. It would stand on that road at its usual place, so it goes to the kerb
 * beyond: without any, the street would be dark there.
 */
export function placeLampBeyond(ctx: StreetLifeContext, lamp: StreetLamp): void {
  const frame = sideFrame(ctx.w, lamp.d, lamp.side);
  const fromRoadAt = (outM: number) => {
    const { x, z } = spotAt(frame, outM);
    return ctx.w.grid.dRoadAt(x, z);
  };
  if (fromRoadAt(lamp.outM) >= fromRoadM) return;
  for (let outM = lamp.outM + stepM; outM <= lamp.outM + joinedM; outM += stepM) {
    if (fromRoadAt(outM) < fromRoadM) continue;
    const spot = spotAt(frame, outM);
    if (streetSpotFree(ctx, spot, 0.2) && clearOfLampsAndTrees(ctx, spot, 5)) stand(ctx, { ...lamp, outM });
    return;
  }
}

/** Adds the lamp, whose arm reaches over the road. */
function stand(ctx: StreetLifeContext, { d, side, outM, isOld }: StreetLamp): void {
  const {
    w,
    taken,
    out: { lamps, oldLamps },
  } = ctx;
  const frame = sideFrame(w, d, side);
  const spot = spotAt(frame, outM);
  taken.take(spot, 0, 0.25);
  (isOld ? oldLamps : lamps).push({
    ...spot,
    y: floorAt(ctx, d, side, spot) - 0.02,
    yaw: Math.atan2(-frame.rx, -frame.rz) - Math.PI,
    s: 1,
    c: 0xffffff,
  });
}

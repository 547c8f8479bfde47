import type { CitySite } from "../../records";
import { addBikeRack } from "./props/furniture";
import { type Spot, type StreetLifeContext, streetSpotFree } from "./streetLifeContext";

const bicycleM = 1.8;
const shoulderM = 0.3;

export interface RackStand extends Spot {
  y: number;
  yaw: number;
  places: number;
  radius: number;
  ignored?: CitySite;
}

/** Puts up a bike rack unless something stands between its places. Returns whether there was room. */
export function placeBikeRack(
  ctx: StreetLifeContext,
  d: number,
  { x, z, y, yaw, places, radius, ignored }: RackStand,
): boolean {
  const { taken, out, rnd } = ctx;
  if (!streetSpotFree(ctx, { x, z }, radius, ignored)) return false;
  const [cos, sin] = [Math.cos(yaw), Math.sin(yaw)];
  for (let along = (1 - places) / 2; along <= places / 2; along += 0.5) {
    for (const aside of [-0.6, 0, 0.6]) {
      if (!taken.hasRoom({ x: x + along * cos - aside * sin, z: z + along * sin + aside * cos }, shoulderM))
        return false;
    }
  }
  taken.take({ x, z }, yaw, places, bicycleM);
  addBikeRack(out.chunks.at(d).detail.frame(x, y, z, yaw), places, rnd);
  return true;
}

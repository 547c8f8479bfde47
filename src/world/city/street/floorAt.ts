import type { CityBlock, Side } from "../../records";
import { plazaHeightAt } from "../sites/plaza";
import { sightPavingAt } from "../sites/sightPaving";
import { pavementM, type Spot, type StreetLifeContext } from "./streetLifeContext";

const besideHouseM = 0.3;

/** Altitude of what lies under one's feet, far from the road: the paving around a sight, or the ground. */
export const openFloorAt = ({ w, heightAt }: StreetLifeContext, { x, z }: Spot): number =>
  plazaHeightAt(w, x, z) ?? sightPavingAt(w, heightAt, x, z) ?? heightAt(x, z) + 0.05;

/** Beside the road, it may also be the pavement before a house, or a paved gap between two. */
export function floorAt(ctx: StreetLifeContext, d: number, side: Side, spot: Spot): number {
  const { w: { route }, blocks, paved } = ctx;
  const at = route.wrap(d);
  // Each pavement reaches from its house straight to the road.
  const isBefore = ({ x, z, ax, az, w, off, side: own }: CityBlock) => {
    const [dx, dz] = [spot.x - x, spot.z - z];
    return own === side && Math.abs(dx * ax + dz * az) <= w / 2 + besideHouseM && Math.abs(dz * ax - dx * az) < off;
  };
  if (blocks.some(isBefore)) return route.pointAt(at).alt + pavementM;
  const level = paved.find((one) => one.side === side && one.from <= at && at <= one.to)?.level ?? -Infinity;
  return Math.max(level, openFloorAt(ctx, spot));
}

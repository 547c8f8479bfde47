import type { CityBlock, Span } from "../../records";

/** How far a house reaches from the middle of its plot, against the route and along it. */
export type HouseReach = Span;

/** Wider gaps are lanes. */
const slitM = 1.6;

/** Neighbours share the room between their fronts, so that their corners meet: plots leave slits through which the sun would shine, and inside a bend there is less room than the road has length. */
export function houseReach(block: CityBlock, before: CityBlock | undefined, after: CityBlock | undefined): HouseReach {
  const [x, z] = frontOf(block);
  const towards = (other: CityBlock | undefined) => {
    if (!other) return block.w / 2;
    const [otherX, otherZ] = frontOf(other);
    const apartM = Math.hypot(otherX - x, otherZ - z);
    const plotsM = (block.w + other.w) / 2;
    return apartM > plotsM + slitM ? block.w / 2 : apartM / plotsM * block.w / 2;
  };
  return [towards(before), towards(after)];
}

/** The house on its plot. */
export function houseOn(plot: CityBlock, [before, after]: HouseReach): CityBlock {
  const shiftM = (after - before) / 2;
  return { ...plot, x: plot.x + plot.ax * shiftM, z: plot.z + plot.az * shiftM, w: before + after };
}

/** The middle of its front. */
function frontOf({ x, z, ax, az, side, d }: CityBlock): [x: number, z: number] {
  return [x + side * az * d / 2, z - side * ax * d / 2];
}

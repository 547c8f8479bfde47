import type { CityBlock, Span } from "../../records";

/** How far a house reaches from the middle of its plot, against the route and along it. */
export type HouseReach = Span;

/** Inside a bend, fronts have less room than the road has length: neighbours share it, so that their corners meet and neither stands in the other. */
export function houseReach(block: CityBlock, before: CityBlock | undefined, after: CityBlock | undefined): HouseReach {
  const [x, z] = frontOf(block);
  const towards = (other: CityBlock | undefined) => {
    if (!other) return block.w / 2;
    const [otherX, otherZ] = frontOf(other);
    return Math.min(block.w / 2, Math.hypot(otherX - x, otherZ - z) * block.w / (block.w + other.w));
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

import type { CityBlock, Span } from "../../records";

/** How far a house reaches to both sides: first against the route's direction, then along it. */
export interface HouseReach {
  /** Metres from the middle of its plot. */
  metres: Span;
  /** Whether each of the two sides looks out on a lane, as no other house adjoins there. */
  isFree: Sides;
}

export type Sides = readonly [boolean, boolean];

/** A house on its plot. */
export interface CityHouse extends CityBlock {
  /** Whether its left and its right side look out on a lane, for somebody who stands behind it. */
  isFree: Sides;
}

/** Widest gap between two houses, in metres, that they close. Wider ones are lanes. */
const slitM = 1.6;

/**
 * Neighbours share the room between their fronts, so that their corners meet: plots leave slits through which the sun
 * would shine, and inside a bend there is less room than the road has length.
 */
export function houseReach(block: CityBlock, before: CityBlock | undefined, after: CityBlock | undefined): HouseReach {
  const [x, z] = frontOf(block);
  const towards = (other: CityBlock | undefined) => {
    if (!other) return undefined;
    const [otherX, otherZ] = frontOf(other);
    const apartM = Math.hypot(otherX - x, otherZ - z);
    const plotsM = (block.w + other.w) / 2;
    return apartM > plotsM + slitM ? undefined : ((apartM / plotsM) * block.w) / 2;
  };
  const [back, on] = [towards(before), towards(after)];
  return { metres: [back ?? block.w / 2, on ?? block.w / 2], isFree: [back === undefined, on === undefined] };
}

export function houseOn(
  plot: CityBlock,
  { metres: [before, after], isFree: [isFreeBefore, isFreeAfter] }: HouseReach,
): CityHouse {
  const shiftM = (after - before) / 2;
  return {
    ...plot,
    x: plot.x + plot.ax * shiftM,
    z: plot.z + plot.az * shiftM,
    w: before + after,
    isFree: plot.side > 0 ? [isFreeBefore, isFreeAfter] : [isFreeAfter, isFreeBefore],
  };
}

/** The middle of a house's front. */
function frontOf({ x, z, ax, az, side, d }: CityBlock): [x: number, z: number] {
  return [x + (side * az * d) / 2, z - (side * ax * d) / 2];
}

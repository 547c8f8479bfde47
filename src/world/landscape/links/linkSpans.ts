import type { Side } from "../../records";
import { arcDistance, loopDistance } from "../../routes/loopDistance";
import type { LinkLand, LinkPoint } from "./linkLand";
import type { LinkCandidate } from "./linkLine";

const apartM = 400;
const fromSeaM = 2200;

/** Two ends that a further link could have; side 0 where it doesn't matter. */
export interface LinkSpan {
  from: LinkPoint;
  to: LinkPoint;
  side: Side | 0;
}

/** Whether both ends keep clear of those of other links. Two exits may face each other across the road. */
export function spanFits(
  { route: { length, ds } }: LinkLand,
  links: readonly LinkCandidate[],
  { from, to, side }: LinkSpan,
): boolean {
  const isNear = (p: number, q: number) => loopDistance(p, q, length) < apartM;
  const [a, b] = [from.at, to.at];
  return links.every((link) => {
    const [exit, join] = [link.k * ds, link.j * ds];
    const exitsApart = loopDistance(a, exit, length);
    const isOpposite = side === -link.side && exitsApart >= 100 && exitsApart <= 150;
    if (isNear(a, join) || isNear(b, exit) || isNear(b, join)) return false;
    if (isOpposite) return true;
    const isCrossing = a < join && exit < b && !(a >= exit && b <= join) && !(exit >= a && join <= b);
    return !isNear(a, exit) && !isCrossing;
  });
}

/** Whether a link on this side of the road keeps away from the sea, as all extra links have to. */
export function isOffSea({ def: { coast }, route: { length } }: LinkLand, point: LinkPoint, side: Side): boolean {
  return coast?.side !== side || arcDistance(point.at, coast.from * length, coast.to * length, length) >= fromSeaM;
}

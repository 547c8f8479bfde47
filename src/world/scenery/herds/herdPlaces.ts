import type { Place } from "../../records";
import type { ModelSize } from "../placement/modelShelf";

const tries = 3;
/** Share of animals that stand right beside the one before them. */
const closeShare = 0.4;

interface HerdPlace {
  place: Place;
  yaw: number;
}

/**
 * Where the animals of a herd stand, seen from its middle: some side by side, others apart. Those that find no room are
 * missing.
 */
export function herdPlaces(
  count: number,
  spreadM: number,
  { x: width, z: length }: ModelSize,
  draw: () => number,
  hasRoom: (place: Place) => boolean,
): HerdPlace[] {
  const herd: HerdPlace[] = [];
  for (let n = 0; n < count; n++) {
    const friend = herd.at(-1);
    for (let left = tries; left > 0; left--) {
      const one =
        friend && draw() < closeShare
          ? beside(friend, width, length, draw)
          : { place: [spread(), spread()] as const, yaw: 2 * Math.PI * draw() };
      if (Math.max(Math.abs(one.place[0]), Math.abs(one.place[1])) > spreadM / 2 || !hasRoom(one.place)) continue;
      if (
        herd.some((other) => other !== friend && awayM(one, other) < 1.2 * length) ||
        (friend && awayM(one, friend) < 1.5 * width)
      )
        continue;
      if (friend && awayM(one, friend) < 1.2 * length && Math.abs(Math.sin(one.yaw - friend.yaw)) > 0.4) continue;
      herd.push(one);
      break;
    }
  }
  return herd;

  function spread(): number {
    return (draw() - 0.5) * spreadM;
  }
}

/** Returns a place beside another animal: flank to flank, looking nearly the same way. */
function beside({ place: [u, v], yaw }: HerdPlace, width: number, length: number, draw: () => number): HerdPlace {
  const asideM = (draw() < 0.5 ? -1 : 1) * (2 * width + 0.5 * draw());
  const aheadM = (draw() - 0.5) * length;
  return {
    place: [u + Math.cos(yaw) * asideM + Math.sin(yaw) * aheadM, v - Math.sin(yaw) * asideM + Math.cos(yaw) * aheadM],
    yaw: yaw + 0.5 * (draw() - 0.5),
  };
}

const awayM = ({ place: [u, v] }: HerdPlace, { place: [otherU, otherV] }: HerdPlace) =>
  Math.hypot(u - otherU, v - otherV);

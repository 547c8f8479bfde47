import { smoothStep } from "../../../../core/easing";
import { emptyPlace, laneAt, laneLength, type LanePlace, type ShipLane } from "./shipLane";
import type { Shuttle } from "./shuttle";

/** Distance from a ship at which the boat begins to make room for it. */
const noticedM = 400;
const besideM = 8;

/** A large ship that the boat passes, measured on the boat's own lane. */
interface Passed {
  /** Metres along the boat's lane: the middle of the ship's way, and how far it goes from there. */
  middle: number;
  reach: number;
  rate: number;
  phase: number;
  /** Metres to the left of the boat's lane where there is room beside the ship, even while it turns. */
  passing: number;
}

function passedOn(lane: ShipLane, { lane: own, middle, reach, offset, v, phase, halfM }: Shuttle): Passed {
  const ship = laneAt(own, middle, offset, emptyPlace());
  const arc = nearestArc(lane, ship);
  const { x, z, kurs } = laneAt(lane, arc, 0, emptyPlace());
  const aside = (ship.x - x) * Math.sin(kurs) - (ship.z - z) * Math.cos(kurs);
  const passing = aside + (aside > 5 ? -1 : 1) * (halfM + besideM);
  return { middle: arc, reach: Math.cos(ship.kurs - kurs) < 0 ? -reach : reach, rate: v / reach, phase, passing };
}

function nearestArc({ xs, zs, s }: ShipLane, { x, z }: LanePlace): number {
  const awayM = (k: number) => Math.hypot(xs[k] - x, zs[k] - z);
  return s[s.reduce((best, _, k) => (awayM(k) < awayM(best) ? k : best), 0)];
}

const soon = emptyPlace();

/**
 * Returns a function that finds a boat's place at any time. It goes under all bridges through the whole town, and
 * around large ships.
 */
export function boatTrip(
  lane: ShipLane,
  spur: number,
  v: number,
  start: number,
  ships: readonly Shuttle[],
): (timeS: number, out: LanePlace) => LanePlace {
  const length = laneLength(lane);
  const passed = ships.map((ship) => passedOn(lane, ship));
  const placeAt = (timeS: number, out: LanePlace) => {
    const arc = (((start + timeS * v) % length) + length) % length;
    let offset = spur;
    for (let i = 0; i < passed.length; i++) {
      const { middle, reach, rate, phase, passing } = passed[i];
      const awayM = Math.abs(middle + reach * Math.sin(timeS * rate + phase) - arc);
      if (awayM < noticedM) offset += (passing - offset) * smoothStep(noticedM, 90, awayM);
    }
    laneAt(lane, arc, offset, out);
  };
  return (timeS, out) => {
    placeAt(timeS, out);
    placeAt(timeS + 1, soon);
    out.kurs = Math.atan2(soon.z - out.z, soon.x - out.x);
    return out;
  };
}

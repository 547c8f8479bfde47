import { smoothStep } from "../../../../core/easing";
import { laneAt, type LanePlace, type ShipLane } from "./shipLane";

/** A ship that goes up and down a stretch of water. Where it is follows from the time alone. */
export interface Shuttle {
  /** Half of its length. */
  halfM: number;
  lane: ShipLane;
  /** Middle of the ship's way, in metres along the lane. */
  middle: number;
  /** Metres that the ship's own middle moves away from `middle`, in either direction. */
  reach: number;
  /** Metres to the left of the lane. */
  offset: number;
  /** Speed in the middle of its way, where it is fastest. */
  v: number;
  /** Where in its round the ship begins. A whole round is 2 π. */
  phase: number;
}

/** Seconds that a ship takes to turn around, or fewer where its way is short. */
const turnS = 90;

/** Finds the ship's place at a time, and fills `out`. At both ends of its way the ship lies still, and turns around. */
export function shuttleAt(
  { lane, middle, reach, offset, v, phase }: Shuttle,
  timeS: number,
  out: LanePlace,
): LanePlace {
  const rate = v / reach;
  const angle = timeS * rate + phase;
  const turning = Math.sin(Math.min(Math.PI / 3, (rate * turnS) / 2));
  laneAt(lane, middle + reach * Math.sin(angle), offset, out);
  const turn = Math.PI * (1 - smoothStep(-turning, turning, Math.cos(angle)));
  out.kurs += turn;
  out.steigung *= Math.cos(turn);
  return out;
}

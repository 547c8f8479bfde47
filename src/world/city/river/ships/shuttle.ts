import { smoothStep } from "../../../../core/easing";
import { laneAt, type LanePlace, type ShipLane } from "./shipLane";

/** A ship that goes up and down a stretch of water. Where it is follows from the time alone. */
export interface Shuttle {
  /** Half of its length. */
  halfM: number;
  lane: ShipLane;
  /** Metres along the lane. */
  middle: number;
  /** So far does the ship's own middle go from there. */
  reach: number;
  /** Metres to the left of the lane. */
  offset: number;
  /** In the middle of its way, where it is fastest. */
  v: number;
  /** Its whole round is 2 π. */
  phase: number;
}

/** A long ship takes its time. */
const turnS = 90;

/** Fills `out`. At both ends of its way the ship lies still, and turns around. */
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

import type { MarkKind } from "../../core/rideEvents";

/** Something to celebrate for a moment. */
export interface RideMoment {
  /** Rises by one with each moment of a ride. */
  id: number;
  kind: string;
  title: string;
  sub: string;
  /** Larger than usual for its kind, or smaller. */
  tier?: 0 | 1 | 2;
  mark?: MarkKind;
  pts?: number;
}

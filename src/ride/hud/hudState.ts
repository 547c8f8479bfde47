import type { MarkKind } from "../../core/rideEvents";
import type { EventHud } from "../../online/groups/event/EventWaitCard";
import type { NearbyRider } from "../../online/groups/event/nearbyRiders";
import type { CameraMode, ForkHint, RoutePath, TurnInfo } from "../../world/records";
import type { AheadProfile } from "../session/rideCourse";
import type { LiveSegment } from "../session/ridePorts";
import type { SteerView } from "../steering/steerControl";

/** What the small map shows, in metres of the world. */
export interface MapData {
  self: { x: number; z: number; hdg: number };
  others: readonly { x: number; z: number; kind: "net" | "ghost" | "bot" }[];
  roads: readonly RoutePath[];
  /** The lap over a side road, while on one. */
  lap: RoutePath | null;
  /** The side road that was chosen. */
  pick: RoutePath | null;
}

/** Everything that the display shows during a ride, renewed five times a second. */
export interface RideHudState {
  powerW: number;
  cadenceRpm: number;
  hr: number | null;
  speedKmh: number;
  distM: number;
  totalM: number;
  /** Grade of the road. */
  gradePct: number;
  /** Grade that the trainer simulates, in percent. */
  trainerGradePct: number;
  /** The easiest gear is 1, as riders count. */
  gear: number;
  gears: number;
  timeS: number;
  /** Whether rings can be collected. */
  collect: boolean;
  points: number;
  rings: number;
  charges: number;
  boostLeft: number;
  draft: number;
  ghost: { s: number | null; m: number } | null;
  ghostDistM: number | null;
  others: readonly number[];
  profM: number;
  profTotalM: number;
  fork: ForkHint | null;
  ahead: AheadProfile | null;
  lap: number;
  laps: number;
  online: { state: "connecting" | "online" | "offline"; riders: number } | null;
  nearby: readonly NearbyRider[] | null;
  event: EventHud | null;
  countdown: number;
  hasTrainer: boolean;
  /** Why the trainer's resistance is kept low, null when it isn't. */
  safe: string | null;
  view: CameraMode;
  steer: SteerView;
  turn: TurnInfo | null;
  map: MapData | null;
  /** Watts that the trainer holds; null outside of ERG mode. */
  erg: number | null;
  seg: LiveSegment | null;
  jerseys: ReadonlyMap<string, readonly MarkKind[]>;
}

import type { RideRecord } from "../../training/records";
import type { QualityLevel } from "../../world/quality/tiers";
import type { JunctionGuide, WorldLayout } from "../../world/records";
import type { OnlineRiders } from "../online/onlineRiders";
import type { RideTraffic } from "../traffic/rideTraffic";
import type { OwnRide } from "./ownRide";
import type { RideContext } from "./rideContext";
import type { RideCourse } from "./rideCourse";
import type { RideField } from "./rideField";
import type { RideSound, RideWorldView, SegmentRace } from "./ridePorts";
import type { RideScore } from "./rideScore";

/** Everything that is loaded before a ride begins. */
export interface LoadedWorld {
  layout: WorldLayout;
  view: RideWorldView;
  sound: RideSound;
  /** Tells of junctions ahead; null in events. */
  guide: JunctionGuide | null;
  level: QualityLevel;
  ghostRide: RideRecord | null;
  prevBestS: number | null;
}

/** What the parts of a ride may use of its stage. All but `session` and `world` are set while it is being built. */
export interface StageParts {
  readonly session: RideContext;
  readonly world: LoadedWorld;
  readonly own: OwnRide;
  readonly course: RideCourse;
  readonly score: RideScore;
  readonly field: RideField;
  readonly traffic: RideTraffic;
  readonly online: OnlineRiders;
  readonly segments: SegmentRace;
  /** Counts from 1. */
  readonly lap: number;
  readonly laps: number;
}

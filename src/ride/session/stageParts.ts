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

/** What a ride is loaded with. */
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

/** What a ride's stage lets those see who work on it. All but `session` and `world` come while it is set up. */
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

import type { RecordedRide } from "../../training/record/recordedRide";
import { shortestRideS } from "../../training/records";
import { ghostTimeAt } from "../riders/ghostTimes";
import type { FinishRecord } from "./finishRecord";
import type { RideStage } from "./rideStage";

/** Ends the recording and sums the ride up. */
export function finishRide(
  { course, score, field, online, segments, session, world: { prevBestS } }: RideStage,
  recorded: RecordedRide,
  early: boolean,
): FinishRecord {
  const {
    rideS,
    clock,
    opts: { event },
  } = session;
  const isCommon = event !== undefined && !clock.isAlone;
  const ride = recorded.end();
  const saved = ride !== null && ride.durationS >= shortestRideS;
  const isFull = !early && !course.tookSideRoad;
  // A ride that was ended early shows the time and distance that its record has.
  const timeS = early ? (ride?.durationS ?? rideS) : (event ? clock.timeS(rideS) : rideS) - course.beyondS;
  const ghostS = isFull && field.ghost ? ghostTimeAt(field.ghost.samples, course.totalM) : null;
  // Older records also count the seconds in which the picture stood still. Their ghost doesn't, and the two must not
  // contradict each other.
  const newBest =
    saved && isFull && !event?.together && (prevBestS === null || timeS < Math.min(prevBestS, ghostS ?? Infinity));
  const distM = early ? (ride?.distanceM ?? 0) : course.totalM;
  const ascentM = early ? (ride?.ascentM ?? 0) : course.ascentM;
  const award =
    ride &&
    segments.finish({
      ride,
      distM,
      ascentM,
      done: {
        ...(isFull && { route: true }),
        ...(newBest && prevBestS !== null && { routeBest: true }),
        ...(isCommon && !early && { event: event.kind, ...(event.kind === "group" && { group: true }) }),
        ...(online.met && { group: true }),
      },
    });
  return {
    timeS,
    distM,
    ascentM,
    avgPowerW: ride?.avgPowerW ?? 0,
    collect: score.collects,
    points: score.points,
    rings: score.rings,
    ringsTotal: score.ringsTotal,
    // Best times are kept in whole seconds, so the ghost is a little slower: who arrives between the two is ahead of
    // it, but has beaten no record.
    ghostDeltaS: ghostS !== null && (newBest || timeS > ghostS) ? timeS - ghostS : null,
    prevBestS: course.tookSideRoad ? null : prevBestS,
    newBest,
    saved,
    stored: recorded.stored,
    event: isCommon && !early ? { late: clock.late, offline: online.state !== "online" } : null,
    early,
    ride: saved ? ride : null,
    award,
  };
}

import { baseCourseId } from "./courseMarks";
import { isImprovement, type ProgressRecord } from "./progressRecord";

/** Numbers over all rides of a rider, from which badges are earned. */
export interface ProgressStats {
  rides: number;
  distM: number;
  ascentM: number;
  /** Different routes ridden to their finish. */
  routesDone: number;
  /** Courses on which every mark has a time. */
  routesAllMarks: number;
  segImproved: number;
  routeBests: number;
  /** Rides that ended in a jersey. */
  jerseys: number;
  groups: number;
  races: number;
  ftpTests: number;
  workouts: number;
}

export function progressStats({ ledger, segments }: Pick<ProgressRecord, "ledger" | "segments">): ProgressStats {
  const rides = Object.values(ledger);
  const count = (fits: (ride: (typeof rides)[number]) => unknown) => rides.filter(fits).length;
  const sum = (valueOf: (ride: (typeof rides)[number]) => number) =>
    rides.reduce((total, ride) => total + valueOf(ride), 0);

  const marks = new Map<string, number>();
  for (const ride of rides)
    if (ride.courseId && ride.marks) marks.set(ride.courseId, Math.max(ride.marks, marks.get(ride.courseId) ?? 0));
  const timed = new Map<string, number>();
  for (const { courseId } of Object.values(segments)) timed.set(courseId, (timed.get(courseId) ?? 0) + 1);

  return {
    rides: rides.length,
    distM: sum(({ distM }) => distM),
    ascentM: sum(({ ascentM }) => ascentM),
    routesDone: new Set(rides.flatMap(({ done, courseId }) => (done.route && courseId ? [baseCourseId(courseId)] : [])))
      .size,
    routesAllMarks: [...marks].filter(([courseId, most]) => (timed.get(courseId) ?? 0) >= most).length,
    segImproved: sum(({ segs = [] }) => segs.filter(isImprovement).length),
    routeBests: count(({ done }) => done.routeBest),
    jerseys: count(({ jerseys }) => jerseys?.length),
    groups: count(({ done }) => done.group || done.event === "group"),
    races: count(({ done }) => done.event === "race"),
    ftpTests: count(({ done }) => done.ftp),
    workouts: count(({ done }) => done.workout),
  };
}

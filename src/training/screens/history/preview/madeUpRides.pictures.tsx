import { dayStart } from "../../../analysis/calendar";
import { awardSavedRides } from "../../../progress/awardSavedRides";
import { progressStore } from "../../../progress/progressStore";
import { saveRide } from "../../../record/rideHistory";
import { summarizeRide } from "../../../record/samples";
import type { RideKind, RideRecord } from "../../../records";
import { workoutLibrary } from "../../../workouts/library";
import { workoutDurationS } from "../../../workouts/steps";

const wave = (s: number, lengthS: number) => Math.sin((s / lengthS) * 2 * Math.PI);
const worlds = [
  { routeId: "spiegelsee-s2", title: "Spiegelseerunde" },
  { routeId: "falkenjoch-runde-s3", title: "Falkenjoch" },
  { routeId: "rebenhang-s2-x2", title: "Rebenhangrunde" },
];

function madeUpRide(i: number): RideRecord {
  const kind = (["world", "workout", "world", "free", "game"] as const satisfies RideKind[])[i % 5];
  const startedAt = dayStart(Date.now(), -3 * i) + (7 + ((i * 5) % 12)) * 3_600_000 + i * 60_000;
  const workout = workoutLibrary[i % workoutLibrary.length];
  const { routeId, title } =
    kind === "world"
      ? worlds[i % 3]
      : kind === "workout"
        ? { routeId: workout.id, title: workout.name() }
        : { routeId: undefined, title: kind === "game" ? "Lawine" : "Freie Fahrt" };
  const durationS = kind === "workout" ? workoutDurationS(workout.steps) : kind === "game" ? 400 : 1500 + 700 * (i % 7);
  const watts = 170 + 12 * (i % 5) - i / 2;
  return summarizeRide(
    { id: String(startedAt), kind, title, startedAt, ftpW: 240, ...(routeId && { routeId }) },
    Array.from({ length: durationS }, (_, s) => ({
      s,
      powerW: Math.max(0, Math.round(watts + 60 * wave(s, 610) + 25 * wave(s, 37) + (s % 600 < 20 ? 350 : 0))),
      cadenceRpm: Math.round(88 + 9 * wave(s, 240)),
      heartRateBpm: i % 4 === 3 ? null : Math.round(138 + 18 * wave(s - 60, 610) + s / 400),
      speedMs: 8.5,
      distanceM: s * 8.5,
      gradePct: 2,
      altM: kind === "world" ? 120 - 120 * Math.cos(s / 300) : 0,
      gear: 9,
    })),
  );
}

/** Rides of the last months, stored and awarded as if they had been ridden. */
export async function rideMadeUpRides(count: number): Promise<void> {
  const stop = awardSavedRides(
    (id) => workoutDurationS(workoutLibrary.find((workout) => workout.id === id)?.steps ?? []) || null,
  );
  for (let i = count - 1; i >= 0; i--) {
    const ride = madeUpRide(i);
    if (ride.kind === "world") awardWorld(ride, i);
    await saveRide(ride);
  }
  stop();
}

function awardWorld(
  { id, startedAt: at, title, durationS, distanceM: distM, ascentM, routeId = "" }: RideRecord,
  i: number,
): void {
  const courseId = i > 40 ? routeId.replace(/-s.*$/, "") : routeId.replace(/-x\d+$/, "");
  const segs = (["sprint", "kom"] as const).map((kind) => {
    const [key, timeS] = [`${courseId}/${kind}`, (kind === "kom" ? 612.4 : 41.2) + 0.3 * i];
    return {
      key,
      kind,
      timeS,
      ...progressStore.recordSegment(key, courseId, kind, timeS, at),
      place: 1 + (i % 3),
      of: 3,
    };
  });
  progressStore.award({
    id,
    at,
    kind: "world",
    title,
    courseId,
    durationS,
    distM,
    ascentM,
    marks: 2,
    segs,
    jerseys: i % 3 === 0 ? ["kom"] : [],
    done: { route: true, group: true },
  });
}

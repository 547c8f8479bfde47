import type { MarkKind } from "../../core/rideEvents";
import { formatNumber } from "../../i18n/format";
import { translate } from "../../i18n/translate";
import type { CourseMark } from "../../world/records";

/** Key under which a mark's best time is stored. `index` counts the marks of its kind from 0. */
export const markKey = (courseId: string, kind: MarkKind, index: number): string =>
  `${courseId}/${kind}${index > 0 ? index + 1 : ""}`;

export function courseMarkKeys(courseId: string, marks: readonly CourseMark[]): { key: string; mark: CourseMark }[] {
  const seen = { sprint: 0, kom: 0 };
  return marks.map((mark) => ({ key: markKey(courseId, mark.kind, seen[mark.kind]++), mark }));
}

export const markKindName = (kind: MarkKind): string => translate(kind === "sprint" ? "Sprintwertung" : "Bergwertung");
export const jerseyName = (kind: MarkKind): string => translate(kind === "sprint" ? "Sprinttrikot" : "Bergtrikot");

export function markDescription(kind: MarkKind, lengthM: number, gradePct: number): string {
  return kind === "sprint"
    ? `${formatNumber(lengthM)} m`
    : `${formatNumber(lengthM / 1000, 1)} km · ${formatNumber(gradePct, 1)} %`;
}

const tenthsOf = (seconds: number): number => Math.round(Math.max(0, seconds) * 10);

/** Formats a time to the tenth, as 1:15,3. */
export function formatMarkTime(seconds: number): string {
  const tenths = tenthsOf(seconds);
  const restS = (tenths % 600) / 10;
  return `${Math.floor(tenths / 600)}:${restS < 10 ? "0" : ""}${formatNumber(restS, 1)}`;
}

/** Formats a difference in time: plus is slower, minus is faster. */
export const signedSeconds = (seconds: number): string =>
  `${seconds < 0 ? "-" : "+"}${formatNumber(Math.abs(seconds), 1)} s`;

/** Formats the gap between two times over a mark. It matches the rounded times that riders see. */
export const markGap = (timeS: number, otherS: number): string =>
  `${timeS < otherS ? "-" : "+"}${formatNumber(Math.abs(tenthsOf(timeS) - tenthsOf(otherS)) / 10, 1)} s`;

/**
 * Returns the route's id without the version of its course. Each version has best times of its own, but all are one
 * route.
 */
export const baseCourseId = (courseId: string): string => courseId.replace(/-s\d+$/, "");

/**
 * Returns the route's id from the `routeId` of a stored ride, which may also hold the course's version, the laps, and
 * whether the ride left the main road or was a group's.
 */
export const routeOfRide = (routeId: string): string => baseCourseId(routeId.replace(/(-x\d+)?(-kurz|-gruppe)?$/, ""));

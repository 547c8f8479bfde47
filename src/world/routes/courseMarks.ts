import { oncePer } from "../../core/oncePer";
import type { CourseMark, RoutePath } from "../records";

const stepM = 20;
/** Where climb and sprint may begin and end, and how long they are, in samples of 20 m. */
const climb = { first: 13, firstEnd: 33, shortest: 20, longest: 400 };
const sprint = { first: 43, length: 15 };
/** Metres that marks keep from the route's end. */
const finishM = 250;

/** Finds the best climb and the best 300 m for a sprint, in the order of the road; short routes have none. */
export const detectCourseMarks = oncePer((route: RoutePath): readonly CourseMark[] => {
  const count = Math.floor(route.length / stepM);
  if (count < climb.shortest) return [];
  const alts = Float64Array.from({ length: count + 1 }, (_, i) => route.altAt(Math.min(route.length, i * stepM)));
  const lastEnd = Math.floor((route.length - finishM) / stepM);
  const kom = findClimb(alts, lastEnd);
  const flat = route.length >= 1500 ? findSprint(route, alts, lastEnd, kom) : undefined;
  return [kom, flat].filter((mark) => mark !== undefined).toSorted((a, b) => a.startM - b.startM);
});

function markOf(kind: CourseMark["kind"], alts: Float64Array, start: number, end: number): CourseMark {
  const gainM = alts[end] - alts[start];
  return { kind, startM: start * stepM, endM: end * stepM, gainM, gradePct: (gainM / ((end - start) * stepM)) * 100 };
}

function findClimb(alts: Float64Array, lastEnd: number): CourseMark | undefined {
  let [start, end, gain] = [0, 0, 0];
  for (let j = climb.firstEnd; j <= lastEnd; j++) {
    for (let i = Math.max(climb.first, j - climb.longest); i <= j - climb.shortest; i++) {
      const its = alts[j] - alts[i];
      if (its > gain && its >= 0.035 * (j - i) * stepM) [start, end, gain] = [i, j, its];
    }
  }
  if (gain < 30) return undefined;
  while (end < lastEnd && alts[end + 1] - alts[end] > 0.2) end++;
  while (end - start > climb.shortest && alts[start + 1] - alts[start] < 0.3) start++;
  return markOf("kom", alts, start, end);
}

/** Finds the best 300 m for a sprint: flat, straight, and about two thirds into the lap. */
function findSprint(
  route: RoutePath,
  alts: Float64Array,
  lastEnd: number,
  kom: CourseMark | undefined,
): CourseMark | undefined {
  const turned = turningBySample(route, alts.length);
  const find = (steepestPct: number, mostTurningRad: number) => {
    let [best, bestScore] = [-1, -Infinity];
    for (let start = sprint.first; start + sprint.length <= lastEnd; start++) {
      const end = start + sprint.length;
      const [startM, endM] = [start * stepM, end * stepM];
      const turning = turned[end] - turned[start];
      if (kom && endM > kom.startM - 300 && startM < kom.endM + 300) continue;
      if (
        turning > mostTurningRad ||
        route.inTunnel(startM) ||
        route.inTunnel(endM) ||
        steepest(alts, start, end) > steepestPct
      )
        continue;
      const score = -4 * Math.abs(endM / route.length - 0.66) - turning;
      if (score > bestScore) [best, bestScore] = [start, score];
    }
    return best < 0 ? undefined : markOf("sprint", alts, best, best + sprint.length);
  };
  return find(2.5, 0.35) ?? find(4.5, 0.8);
}

/** Angle by which the road has turned up to each sample, in radians, left and right alike. */
function turningBySample(route: RoutePath, count: number): Float64Array {
  const turned = new Float64Array(count);
  let last = route.pointAt(0);
  for (let i = 1; i < count; i++) {
    const next = route.pointAt(i * stepM);
    turned[i] =
      turned[i - 1] +
      Math.abs(
        Math.atan2(last.dirX * next.dirZ - last.dirZ * next.dirX, last.dirX * next.dirX + last.dirZ * next.dirZ),
      );
    last = next;
  }
  return turned;
}

function steepest(alts: Float64Array, start: number, end: number): number {
  let most = 0;
  for (let i = start; i < end; i++) most = Math.max(most, (Math.abs(alts[i + 1] - alts[i]) / stepM) * 100);
  return most;
}

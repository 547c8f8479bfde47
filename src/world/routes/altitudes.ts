import { lerp } from "../../core/easing";
import { clamp } from "../../core/numbers";
import type { TurtleStep } from "../records";
import { seededRandom } from "../space/random";

export interface AltitudeMark {
  /** Metres from the start. */
  at: number;
  alt: number;
}

/** Steps over which the road rolls: hills up to `height`, `spacing` metres apart, at most `grade` percent steep. */
export interface RollingStretch {
  from: number;
  to: number;
  height: number;
  spacing: number;
  grade: number;
  /** Hills only, no dips. */
  up: boolean;
}

/** Metres of road without hills, before and behind the place at which a lake or a river lies. */
const calmM = 450;

/**
 * Works out the altitudes along a recipe's steps. `alts` holds the altitude at the start of a step; steps with a grade
 * carry it on.
 */
export function altitudeMarks(
  steps: readonly TurtleStep[],
  starts: readonly number[],
  alts: ReadonlyMap<number, number>,
): AltitudeMark[] {
  const marks: AltitudeMark[] = [];
  const record = (at: number, alt: number) => {
    const last = marks[marks.length - 1];
    if (last && at - last.at < 0.5) last.alt = alt;
    else marks.push({ at, alt });
  };
  let current: number | undefined;
  for (let k = 0; k <= steps.length; k++) {
    current = alts.get(k) ?? current;
    if (alts.has(k)) record(starts[k], current!);
    const grade = steps[k]?.grade;
    if (grade === undefined) {
      current = undefined;
      continue;
    }
    if (current === undefined) throw new Error(`Steigung ohne Ausgangshöhe bei Schritt ${k}`);
    current += (steps[k].len * grade) / 100;
    record(starts[k + 1], current);
  }
  if (marks[0]?.at !== 0) throw new Error("Höhe am Start fehlt");
  return marks;
}

export function withRollingHills(
  marks: readonly AltitudeMark[],
  starts: readonly number[],
  stretches: readonly RollingStretch[],
  calmSteps: readonly number[],
  seed: number,
): AltitudeMark[] {
  const random = seededRandom(seed + 977);
  const hills = stretches.flatMap(({ from, to, height, spacing, grade, up }) => {
    const a = starts[from];
    const b = starts[to];
    const count = Math.floor((b - a) / spacing);
    if (count < 2) return [];
    const points = [{ at: a, alt: altitudeAt(marks, a) }];
    let sign = random() < 0.5 ? 1 : -1;
    for (let e = 1; e < count; e++) {
      const at = a + ((b - a) * e) / count + (random() - 0.5) * spacing * 0.3;
      const rise = height * (0.55 + 0.45 * random());
      sign = -sign;
      const calm = calmSteps.some((step) => Math.abs(starts[step] - at) < calmM);
      if (!calm && !(up && sign < 0)) points.push({ at, alt: altitudeAt(marks, at) + sign * rise });
    }
    points.push({ at: b, alt: altitudeAt(marks, b) });
    // The curve through the marks is steeper than straight lines between them.
    limitSlopes(points, grade / 100 / 1.6);
    return points.slice(1, -1);
  });
  return [...marks, ...hills].sort((a, b) => a.at - b.at);
}

function altitudeAt(marks: readonly AltitudeMark[], at: number): number {
  const next = marks.findIndex((mark) => mark.at >= at);
  if (next <= 0) return marks[next < 0 ? marks.length - 1 : 0].alt;
  const before = marks[next - 1];
  const after = marks[next];
  return lerp(before.alt, after.alt, (at - before.at) / (after.at - before.at));
}

function limitSlopes(points: AltitudeMark[], slope: number): void {
  for (let pass = 0; pass < 4; pass++) {
    for (let i = 1; i < points.length - 1; i++) {
      const reach = [points[i - 1], points[i + 1]].map(({ at, alt }) => ({
        alt,
        by: slope * Math.abs(points[i].at - at),
      }));
      const low = Math.max(...reach.map(({ alt, by }) => alt - by));
      const high = Math.min(...reach.map(({ alt, by }) => alt + by));
      points[i].alt = low > high ? (low + high) / 2 : clamp(points[i].alt, low, high);
    }
  }
}

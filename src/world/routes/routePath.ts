import { lerp } from "../../core/easing";
import { clamp } from "../../core/numbers";
import type { Box, RouteGeometry, RoutePath as Path, RoutePoint, SampledRoute, Span } from "../records";
import { monotoneCurve } from "./curves";
import { arcLengths, turtlePoints } from "./turtle";

const spacingM = 2;

/** The course of a road, in samples about 2 m apart: everything along the road takes its place from it. */
export class RoutePath implements Path {
  readonly id: string;
  readonly loop: boolean;
  readonly length: number;
  readonly ds: number;
  readonly count: number;
  readonly xs: Float64Array;
  readonly zs: Float64Array;
  readonly alts: Float64Array;
  readonly grades: Float64Array;
  readonly ascentM: number;
  readonly descentM: number;
  readonly minAlt: number;
  readonly maxAlt: number;
  readonly maxGrade: number;
  readonly tunnels: readonly Span[];
  label?: string;

  constructor(source: RouteGeometry | SampledRoute) {
    const sampled = "xs" in source;
    const { ds, xs, zs, alts, tunnels = [] } = sampled ? source : RoutePath.sample(source);
    this.id = source.id;
    this.loop = source.loop;
    this.ds = ds;
    this.count = xs.length;
    this.length = (this.loop ? this.count : this.count - 1) * ds;
    this.xs = xs;
    this.zs = zs;
    this.alts = alts;
    this.tunnels = [...tunnels];
    this.grades = alts.map((_, k) => {
      const low = this.loop ? k - 2 : Math.max(0, k - 2);
      const high = this.loop ? k + 2 : Math.min(this.count - 1, k + 2);
      return ((alts[high % this.count] - alts[(low + this.count) % this.count]) / ((high - low) * ds)) * 100;
    });

    let ascentM = 0;
    let descentM = 0;
    for (let k = this.loop ? 0 : 1; k < this.count; k++) {
      const rise = alts[k] - alts[(k + this.count - 1) % this.count];
      if (rise > 0) ascentM += rise;
      else descentM -= rise;
    }
    this.ascentM = ascentM;
    this.descentM = descentM;
    this.minAlt = alts.reduce((a, b) => Math.min(a, b), Infinity);
    this.maxAlt = alts.reduce((a, b) => Math.max(a, b), -Infinity);
    this.maxGrade = this.grades.reduce((a, b) => Math.max(a, b), 0);
  }

  /** Turns steps and altitude marks into samples about 2 m apart. */
  static sample({ loop, path, elevation }: RouteGeometry) {
    const { pts, stepStart } = turtlePoints(path.start, path.heading, path.steps);
    const ways = arcLengths(pts);
    const L = ways[ways.length - 1];
    const tunnels: Span[] = path.steps.flatMap(({ tunnel }, k) =>
      tunnel ? [[ways[stepStart[k]], ways[stepStart[k + 1]]] as const] : [],
    );
    const intervals = Math.max(2, Math.round(L / spacingM));
    const ds = L / intervals;
    const count = loop ? intervals : intervals + 1;

    const knots = elevation.map(([share, alt]) => [share * L, alt]);
    if (loop && knots[knots.length - 1][0] < L - 1e-6) knots.push([L, knots[0][1]]);
    const altitude = monotoneCurve(
      knots.map(([at]) => at),
      knots.map(([, alt]) => alt),
      loop ? L : undefined,
    );

    const xs = new Float64Array(count);
    const zs = new Float64Array(count);
    const alts = new Float64Array(count);
    for (let k = 0, segment = 0; k < count; k++) {
      while (ways[segment + 1] < k * ds && segment < ways.length - 2) segment++;
      const share = (k * ds - ways[segment]) / (ways[segment + 1] - ways[segment] || 1);
      xs[k] = lerp(pts[2 * segment], pts[2 * segment + 2], share);
      zs[k] = lerp(pts[2 * segment + 1], pts[2 * segment + 3], share);
      alts[k] = altitude(k * ds);
    }
    return { L, ds, count, xs, zs, alts, tunnels };
  }

  wrap(distanceM: number): number {
    if (!this.loop) return clamp(distanceM, 0, this.length);
    const rest = distanceM % this.length;
    return rest < 0 ? (rest + this.length) % this.length : rest;
  }

  locate(distanceM: number): { i: number; j: number; f: number } {
    const t = this.wrap(distanceM) / this.ds;
    const i = sampleBefore(this, t);
    return { i: i % this.count, j: (i + 1) % this.count, f: t - i };
  }

  altAt(distanceM: number): number {
    return this.pointAt(distanceM, here).alt;
  }

  gradeAt(distanceM: number): number {
    return this.pointAt(distanceM, here).grade;
  }

  // Asked many times per frame: fills `out` if there is one, instead of making a record.
  pointAt(distanceM: number, out: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 1, alt: 0, grade: 0 }): RoutePoint {
    asked.distanceM = distanceM;
    fillPoint(this, out);
    return out;
  }

  dirAt(sample: number): [dx: number, dz: number] {
    turnTo(this, sample);
    return [direction.x, direction.z];
  }

  bounds(): Box {
    const box: Box = { minX: Infinity, maxX: -Infinity, minZ: Infinity, maxZ: -Infinity };
    for (let k = 0; k < this.count; k++) {
      box.minX = Math.min(box.minX, this.xs[k]);
      box.maxX = Math.max(box.maxX, this.xs[k]);
      box.minZ = Math.min(box.minZ, this.zs[k]);
      box.maxZ = Math.max(box.maxZ, this.zs[k]);
    }
    return box;
  }

  inTunnel(distanceM: number): boolean {
    return this.tunnels.length > 0 && isWithin(this.tunnels, this.wrap(distanceM));
  }
}

/** Metres of a ride of several laps. An open route is ridden once. */
export function rideLength(path: Path, laps: number): number {
  return path.loop ? path.length * Math.max(1, laps) : path.length;
}

export function isWithin(spans: readonly Span[], distanceM: number): boolean {
  for (const span of spans) if (distanceM >= span[0] && distanceM <= span[1]) return true;
  return false;
}

/**
 * Sample before a place, which is given in samples. On an open path, the last point belongs to the segment before it.
 */
function sampleBefore({ loop, count }: Path, t: number): number {
  return loop ? Math.floor(t) : Math.min(Math.floor(t), count - 2);
}

const here: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 1, alt: 0, grade: 0 };

/**
 * Argument of `fillPoint`, set by `pointAt`. Each number that a long function gets as an argument needs a place on the
 * heap. Few functions have to mind, but this one is asked hundreds of times a frame: with a plain argument, frames
 * would leave 2.7 KB more garbage.
 */
const asked = { distanceM: 0 };

function fillPoint(path: Path, out: RoutePoint): void {
  const { count, xs, zs, alts, grades } = path;
  const t = path.wrap(asked.distanceM) / path.ds;
  const before = sampleBefore(path, t);
  const f = t - before;
  const i = before % count;
  const j = (before + 1) % count;
  out.x = lerp(xs[i], xs[j], f);
  out.z = lerp(zs[i], zs[j], f);
  out.alt = lerp(alts[i], alts[j], f);
  out.grade = lerp(grades[i], grades[j], f);
  turnTo(path, i);
  const { x, z } = direction;
  turnTo(path, j);
  const dirX = lerp(x, direction.x, f);
  const dirZ = lerp(z, direction.z, f);
  const size = Math.sqrt(dirX * dirX + dirZ * dirZ) || 1;
  out.dirX = dirX / size;
  out.dirZ = dirZ / size;
}

/** The direction that `turnTo` found last. */
const direction = { x: 0, z: 0 };

function turnTo({ loop, count, xs, zs }: Path, sample: number): void {
  const before = sample > 0 ? sample - 1 : loop ? count - 1 : 0;
  const after = sample < count - 1 ? sample + 1 : loop ? 0 : count - 1;
  const x = xs[after] - xs[before];
  const z = zs[after] - zs[before];
  const size = Math.sqrt(x * x + z * z) || 1;
  direction.x = x / size;
  direction.z = z / size;
}

/** Metres on the ground plane. */
export type Place = readonly [x: number, z: number];

/** Metres on the ground plane. */
export interface Box {
  minX: number;
  maxX: number;
  minZ: number;
  maxZ: number;
}

export interface Circle {
  x: number;
  z: number;
  r: number;
}

/** Seen in the direction of travel: 1 is right, −1 left. */
export type Side = -1 | 1;

/** Route distances in metres. */
export type Span = readonly [from: number, to: number];

/** Point on a route, as `pointAt` fills it. The right-hand side lies towards (−dirZ, dirX). */
export interface RoutePoint {
  x: number;
  z: number;
  dirX: number;
  dirZ: number;
  alt: number;
  /** Grade in percent. */
  grade: number;
}

/**
 * A sampled way through the world; sample k lies `k * ds` metres from the start. Distances beyond the ends are wrapped
 * or clamped.
 */
export interface RoutePath {
  readonly id: string;
  /** Whether the route is closed: the sample after the last one is the first. */
  readonly loop: boolean;
  readonly length: number;
  readonly ds: number;
  readonly count: number;
  readonly xs: Float64Array;
  readonly zs: Float64Array;
  readonly alts: Float64Array;
  /** Grades in percent. */
  readonly grades: Float64Array;
  readonly ascentM: number;
  readonly descentM: number;
  readonly minAlt: number;
  readonly maxAlt: number;
  /** Percent, 0 when nothing climbs. */
  readonly maxGrade: number;
  readonly tunnels: readonly Span[];
  /** Name of this way that the ride shows, such as that of a shortcut. */
  label?: string;
  wrap(distanceM: number): number;
  locate(distanceM: number): { i: number; j: number; f: number };
  altAt(distanceM: number): number;
  gradeAt(distanceM: number): number;
  /** Fills and returns `out`, or a new record. */
  pointAt(distanceM: number, out?: RoutePoint): RoutePoint;
  dirAt(sample: number): [dx: number, dz: number];
  bounds(): Box;
  inTunnel(distanceM: number): boolean;
}

/** `d` metres from segment `i`, whose nearest point lies `(i + t) * ds` along the route. */
export interface SegmentHit {
  d: number;
  i: number;
  t: number;
}

/** Finds what of a route lies near a place. Point samples lie about 12 m apart. */
export interface RouteIndex {
  readonly route: RoutePath;
  readonly segCount: number;
  /** Place and altitude of each point sample, and the index of its sample on the route. */
  readonly sx: Float64Array;
  readonly sz: Float64Array;
  readonly sa: Float64Array;
  readonly si: Int32Array;
  /** Visits the segments in a box, some maybe more than once. */
  forSegments(box: Box, visit: (segment: number) => void): void;
  /** Visits the point samples in a box, and some a little outside of it. */
  forPoints(box: Box, visit: (point: number) => void): void;
  nearest(x: number, z: number, radius: number): SegmentHit | undefined;
  /** Altitude of the lowest piece of road within a radius that lies above `y`, else infinite. */
  lowestAbove(x: number, z: number, radius: number, y: number): number;
}

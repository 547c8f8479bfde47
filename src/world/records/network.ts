import type { RoutePath, Side } from "./geometry";

export type JunctionKind = "short" | "loop" | "climb";

/** A way that leaves the main road and comes back to it. `id` is its place in the list of junctions. */
export interface Junction {
  id: number;
  kind: JunctionKind;
  /** Ascent of the link alone. */
  climbM: number;
  /** Main-route distances of exit and return; the return lies later. */
  atM: number;
  joinM: number;
  side: Side;
  /** A whole lap that takes this junction and no other. */
  route: RoutePath;
  linkM: number;
}

/** A road beside the main one: that of a junction, or a spur to a landmark. */
export interface JunctionLink {
  /** Number of the junction, −1 for a spur. */
  junction: number;
  route: RoutePath;
  /** Distances along the link between which it runs clear of the main road. */
  exitM: number;
  joinFromM: number;
}

/** Where the main road's edge on `side` is open, from `a` to `b`. */
export interface RouteFork {
  junction: number;
  a: number;
  b: number;
  side: Side;
  kind: "exit" | "join" | "side";
}

export interface RouteNetwork {
  junctions: readonly Junction[];
  links: readonly JunctionLink[];
  forks: readonly RouteFork[];
}

/** Stretch of a lap: of the main road where `link` is −1, else of that junction's link. `at` counts along the lap. */
export interface LapPiece {
  link: number;
  a: number;
  b: number;
  at: number;
}

/** One way around, over the junctions `ids`. */
export interface Lap {
  ids: readonly number[];
  route: RoutePath;
  pieces: readonly LapPiece[];
}

export interface ForkOption {
  /** Side on which this way leaves; 0 for the main road. */
  dir: -1 | 0 | 1;
  /** Number of the junction, −1 for the main road. */
  junction: number;
  kind: "main" | JunctionKind;
  lapM: number;
  /** Metres longer than the lap being ridden. */
  deltaM: number;
  /** Length of this way, from where the first way leaves until all have met again; `climbM` is its ascent there. */
  wayM: number;
  climbM: number;
}

/** What a rider sees ahead of a crossing. */
export interface ForkHint {
  inM: number;
  pick: -1 | 0 | 1;
  /** Whether the rider has chosen. */
  set: boolean;
  options: readonly ForkOption[];
}

export interface Crossing {
  /** Lap distance of the first exit. */
  at: number;
  /** Junctions that leave here, at most one for each side. */
  js: readonly Junction[];
}

/** Which way a rider takes at the crossings of one ride. Distances count along the current lap. */
export interface JunctionGuide {
  readonly lap: Lap;
  readonly pickDir: -1 | 0 | 1;
  readonly pickSet: boolean;
  readonly route: RoutePath;
  /** Whether the lap leaves the main road somewhere. */
  readonly off: boolean;
  readonly code: number;
  /** Main-route distance, null on a link. */
  mainEq(d: number): number | null;
  /** Where the link under the rider left the main road, null on the main road. */
  exitMain(d: number): number | null;
  crossing(d: number): Crossing | null;
  hint(d: number, lateral: number): ForkHint | null;
  /**
   * Moves the choice by `step`: −1 to the left, 1 to the right, 0 back to the main road. Returns false when no crossing
   * is near enough.
   */
  choose(step: number, d: number): boolean;
  picked(d: number): Junction | null;
  planned(d: number): Lap;
  /** Where to steer for the chosen side road, in metres from the road's middle; null while none is near. */
  guide(d: number): number | null;
  /** Returns the junction that was taken between the two distances. */
  update(prevD: number, d: number, lateral: number): Junction | null;
  newLap(): void;
}

/** The sea beside a route. `extra` is the land between road and shore for each route sample, 1200 without sea. */
export interface CoastProfile {
  side: Side;
  level: number;
  depth: number;
  extra: Float32Array;
}

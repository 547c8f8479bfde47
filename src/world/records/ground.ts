import type { Box, Circle, Place, RouteIndex, RoutePath, Side } from "./geometry";
import type { CoastProfile } from "./network";
import type { ReliefShape, ThemeId } from "./theme";

export interface WorldLake {
  level: number;
  depth: number;
  shore: number;
}

/** Island that rises `h` metres above the lake around it. */
export interface Island extends Circle {
  h: number;
}

export interface RiverShape {
  points: readonly Place[];
  width: number;
  /** Metres from the ground beside the river down to its water. */
  depth: number;
  /** Rise of the banks per metre. */
  bank: number;
}

export interface PondSite extends Circle {
  depth: number;
}

export interface LakeSite extends Circle {
  depth: number;
  /** Altitude of the water. */
  level: number;
}

export interface FieldOptions {
  shape: ReliefShape;
  seed: number;
  /** Half width of the flat band along roads. */
  flatR: number;
  lake?: WorldLake;
  islands?: readonly Island[];
  rivers: readonly RiverShape[];
  ponds: readonly PondSite[];
  lakes: readonly LakeSite[];
  coast?: CoastProfile;
}

/** The relief of one theme. */
export interface Landform {
  id: ThemeId;
  /** Height above the road's surroundings, `d` metres away from the road. */
  relief: (x: number, z: number, d: number) => number;
  /** Width of the valley that a river cuts. */
  valley: number;
  /** Share of the relief that a lake's basin takes away. */
  basinFlat: number;
  /** Whether high shores of lakes break off as cliffs. */
  cliffs: boolean;
  shoreRough: number;
  /** Share of the relief that is gone 1,000 m from the road. */
  farDrop: number;
}

/** Ground and water at a place, before ponds and rivers are cut in. */
export interface BaseSample {
  h: number;
  /** Metres to the nearest road. */
  d: number;
  /** How much the place belongs to a lake or the sea, 0 to 1. */
  lake: number;
  /** The road's altitude at its nearest point; NaN far from roads. */
  foot: number;
  /** Exact distance to the road; infinite far from roads. */
  nearD: number;
  sea: boolean;
  /** Metres to the coast line, positive on land; NaN without a coast. */
  seaS: number;
  wallFoot: number;
  wallSlope: number;
  /** Metres to the upper edge of a sea cliff, positive on land; NaN without a cliff. */
  brinkS: number;
}

export interface GroundSample {
  h: number;
  d: number;
  lake: number;
}

export interface RoadNear {
  d: number;
  footAlt: number;
  /** Mean altitude of the road samples around, in which near ones weigh more. */
  idw: number;
  side: Side;
  idx: number;
  /** Number of the road, 0 the main route. */
  road: number;
}

export interface RiverHit {
  /** Metres to the river's middle. */
  d: number;
  /** Altitude of the water. */
  alt: number;
  river: number;
}

/** The ground of one world and the water on it, at any place. */
export interface TerrainField {
  readonly route: RoutePath;
  readonly index: RouteIndex;
  /** The main route first, then the roads of the network. */
  readonly roads: readonly { route: RoutePath; index: RouteIndex }[];
  readonly opt: FieldOptions;
  readonly landform: Landform | undefined;
  readonly flatR: number;
  readonly blendR: number;
  /** Mean altitude of the main route. */
  readonly aRef: number;
  /** The side of a loop on which its lake lies. */
  readonly insideSide: Side;
  readonly riverCount: number;
  readonly cachedBlocks: number;
  /** Adds roads, and forgets all that was worked out without them. */
  addRoads(routes: readonly RoutePath[]): void;
  /** Ground at a place. With the `step` of a grid, the ground between its nodes also keeps below the edges of roads. */
  sample(x: number, z: number, step?: number): GroundSample;
  heightAt(x: number, z: number): number;
  base(x: number, z: number): BaseSample;
  baseHeight(x: number, z: number): number;
  /** Altitude of the sea, lake or pond at a place. Rivers don't count. */
  waterAt(x: number, z: number): number | undefined;
  /**
   * Altitude of the lake or pond at a place. Quicker than `waterAt`, since it leaves out the sea and a lake around the
   * whole world.
   */
  lakeAt(x: number, z: number): number | undefined;
  riverAt(x: number, z: number): RiverHit | undefined;
  /** Metres to the nearest river bank, negative in the water, infinite without a river around. */
  riverClear(x: number, z: number): number;
  riverBox(river: number): Box;
  riverWidth(river: number): number;
  riverPath(river: number): { xs: Float64Array; zs: Float64Array; alts: Float64Array };
  prepareRivers(box: Box): void;
  pondLevel(pond: number): number;
  near(x: number, z: number): RoadNear | undefined;
  /** Nearest sample of the main route, −1 far from it. */
  nearestIdx(x: number, z: number): number;
  sideOf(sample: number, x: number, z: number): Side;
  /** Radius that decides whether a place lies in a lake. It varies from place to place, so that shores are ragged. */
  lakeRadius(lake: number, x: number, z: number): number;
}

/** The ground on a grid of 8 m: quick to ask, and what the drawn ground follows. */
export interface HeightGrid {
  readonly field: TerrainField;
  readonly seed: number;
  readonly cachedBlocks: number;
  heightAt(x: number, z: number): number;
  /** Rise per metre. */
  slopeAt(x: number, z: number): number;
  dRoadAt(x: number, z: number): number;
  lakeAt(x: number, z: number): number;
  /** How much of the sky higher land hides, 0 in the open. */
  skyShadeAt(x: number, z: number): number;
}

/** Where the main route runs high above the ground. */
export interface BridgeSpans {
  isUnder(sample: number): boolean;
  /** Works out a stretch ahead of time, so that later calls are quick. */
  scan(from: number, to: number): void;
  spansIn(from: number, to: number): [from: number, to: number][];
}

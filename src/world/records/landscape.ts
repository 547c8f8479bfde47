import type { Steps } from "../../core/steps";
import type { Box, Circle, RoutePath, Side } from "./geometry";
import type { HeightGrid, TerrainField } from "./ground";
import type { CitySiteKind, CityStyle, LandmarkKind, RouteEntry } from "./route";
import type { ScatterRules, ThemePreset } from "./theme";

export interface LayoutLake extends Circle {
  depth: number;
  /** Altitude of the water. */
  level: number;
  /** Route distance. */
  at: number;
  boats: number;
  /** Whether it is a bay, part of the sea. */
  sea: boolean;
}

/** Wind turbines around a route distance. */
export interface WindGroup {
  at: number;
  count: number;
  /** Side of the road; 0 lets each turbine take its own. */
  side: -1 | 0 | 1;
  spread: number;
}

export interface LayoutInput {
  def: RouteEntry;
  route: RoutePath;
  field: TerrainField;
  grid: HeightGrid;
  theme: ThemePreset;
  /** Altitude of a lake around the whole world, null without one. */
  waterLevel: number | null;
  bounds: Box;
  windGroups: readonly WindGroup[];
  lakes: readonly LayoutLake[];
}

/** `yaw` is atan2 of the x and z parts of the direction it faces. */
export interface LandmarkSpot {
  kind: LandmarkKind;
  x: number;
  z: number;
  yaw: number;
  /** Route distance. */
  at: number;
  /** Metres beside the road, positive to the right. */
  lat: number;
  /** Radius in metres that is kept clear around it. */
  r: number;
  /** Only `pylons` have masts. */
  masts: readonly { x: number; z: number; yaw: number }[];
}

export interface VillageHouse {
  x: number;
  /** Lowest ground below it. */
  y: number;
  z: number;
  rot: number;
  w: number;
  d: number;
  h: number;
  wall: number;
  roof: number;
  kind: "church" | "barn" | "house";
  /** Whether the house belongs to the landscape itself, or was added where a village's street has room. */
  origin: "landscape" | "street";
  /** Random number from 0 to 1, for choices of whoever draws the house. */
  pick: number;
}

/** A turbine or a boat. */
export interface PropSpot {
  x: number;
  y: number;
  z: number;
  rot: number;
  scale: number;
}

export interface CropPlot {
  /** Index into the theme's crops. */
  crop: number;
  /** Metres to the plot's nearest edge, and the direction there. */
  edge: number;
  toEdgeX: number;
  toEdgeZ: number;
  /** Rows run along the lattice's second axis. */
  alongV: boolean;
}

export interface CitySite extends Circle {
  kind: CitySiteKind;
  at: number;
  lat: number;
  alt: number;
  /** Radians: (cos, sin) is the direction in x and z. */
  angle: number;
  /** Radius in metres that the box around its section has to include. */
  reach: number;
}

/** A building of a row: `w` along the road, `d` deep. `ax`, `az` is the road's direction there. */
export interface CityBlock {
  x: number;
  z: number;
  ax: number;
  az: number;
  side: Side;
  off: number;
  w: number;
  d: number;
  h: number;
  style: CityStyle;
  at: number;
  pick: number;
}

export type ScatterKind = "broadleaf" | "pine" | "poplar" | "bush" | "rock" | "reed" | "vine" | "crop" | "dune";

/** Plants and rocks scattered over a square of 128 m. Six numbers each: x, y, z, yaw, scale, pick. */
export interface ScatterTile {
  ix: number;
  iz: number;
  layers: Readonly<Record<ScatterKind, Float32Array>>;
}

/** Circle in which nothing is scattered. `plant`, if given, grows in its middle. */
export interface Footprint extends Circle {
  plant?: { kind: ScatterKind; scale: number };
}

/** Returns a tile's plants of one kind without those that would hide a sight. */
export type Felling = (kind: ScatterKind, plants: Float32Array, ix: number, iz: number) => Float32Array;

/** Where the single things of a world stand. Each list is made when first asked for. */
export interface LandscapeLayout {
  readonly inp: LayoutInput;
  readonly seed: number;
  readonly cachedTiles: number;
  landmarks(): readonly LandmarkSpot[];
  landmarkReach(landmark: number): number;
  landmarksIn(box: Box): number[];
  villagesIn(box: Box): number[];
  villageReach(village: number): number;
  houses(village: number): readonly VillageHouse[];
  windGroupsIn(box: Box): number[];
  windmills(group: number): readonly PropSpot[];
  lakeBoats(lake: number): readonly PropSpot[];
  /** Boats on a lake around the whole world. */
  legacyBoats(): readonly PropSpot[];
  citySites(): readonly CitySite[];
  cityBlocks(): readonly CityBlock[];
  /** Spreads the work of `cityBlocks`; may be left at any step. */
  cityBlockSteps(): Generator<void, void>;
  cityBlocksIn(from: number, to: number): readonly CityBlock[];
  /**
   * Rules for what grows at a place. `ix` and `iz` name the cell that asks: with it the borders of zones are frayed.
   */
  rulesAt(x: number, z: number, ix: number, iz: number): ScatterRules;
  /**
   * Keeps these circles free of scattered things. Call it before the first tile is planted, or all are planted anew.
   */
  setFootprints(circles: readonly Footprint[]): void;
  /**
   * Sets which plants aren't drawn, so that sights stay open: they throw no shade on the ground either. Call it before
   * the first ground is built.
   */
  setFelling(fell: Felling): void;
  /** Circles where nothing grows by itself: around what this layout placed, and what others asked to keep clear. */
  takenIn(box: Box): Circle[];
  tile(ix: number, iz: number): ScatterTile;
  /** Plants a tile like `tile`, with pauses. */
  tileSteps(ix: number, iz: number): Steps<ScatterTile>;
  /**
   * Metres to the nearest road as farmers count them: where trees stand in a row beside it, all up to behind them is
   * verge. `roadM` is the plain distance.
   */
  sownFromRoadM(x: number, z: number, roadM: number): number;
  /** How much of the light trees, bushes and rocks take from the ground, from 0 to 1, as the mean of a square. */
  canopyAt(x: number, z: number, widthM: number): number;
  /** Plants, with pauses, the tiles that `canopyAt` asks for at a place. */
  canopySteps(x: number, z: number): Steps;
}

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
  /** A bay: part of the sea. */
  sea: boolean;
}

/** Wind turbines around a route distance. */
export interface WindGroup {
  at: number;
  count: number;
  /** 0 lets each turbine take its own. */
  side: -1 | 0 | 1;
  spread: number;
}

export interface LayoutInput {
  def: RouteEntry;
  route: RoutePath;
  field: TerrainField;
  grid: HeightGrid;
  theme: ThemePreset;
  /** Of a lake around the whole world. */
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
  /** Of the landscape itself, or added where a village's street has room. */
  origin: "landscape" | "street";
  /** 0 to 1, for choices of whoever draws it. */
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
  /** To the plot's nearest edge, with the way there. */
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
  /** How far its section has to see it. */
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

/** What is scattered over a square of 128 m. Six numbers each: x, y, z, yaw, scale, pick. */
export interface ScatterTile {
  ix: number;
  iz: number;
  layers: Readonly<Record<ScatterKind, Float32Array>>;
}

/** A circle in which nothing is scattered. Somebody may have planted something in its middle. */
export interface Footprint extends Circle {
  plant?: { kind: ScatterKind; scale: number };
}

/** What is left of a tile's plants of one kind once those are gone that would hide a sight. */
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
  /** On a lake around the whole world. */
  legacyBoats(): readonly PropSpot[];
  citySites(): readonly CitySite[];
  cityBlocks(): readonly CityBlock[];
  /** Spreads the work of `cityBlocks`; may be left at any step. */
  cityBlockSteps(): Generator<void, void>;
  cityBlocksIn(from: number, to: number): readonly CityBlock[];
  /** `ix`, `iz` name the asking cell, by which the borders of zones are frayed. */
  rulesAt(x: number, z: number, ix: number, iz: number): ScatterRules;
  /** Nothing is scattered in these circles. Comes before the first tile is planted. */
  setFootprints(circles: readonly Footprint[]): void;
  /** What is felled throws no shade on the ground either. Comes before the first ground is built. */
  setFelling(fell: Felling): void;
  /** Where nothing grows by itself: around what this layout placed, and what others asked to keep clear. */
  takenIn(box: Box): Circle[];
  tile(ix: number, iz: number): ScatterTile;
  /** The same with pauses. */
  tileSteps(ix: number, iz: number): Steps<ScatterTile>;
  /** Metres to the nearest road, `roadM`, as farmers count them: up to behind a row of trees beside it, all is verge. */
  sownFromRoadM(x: number, z: number, roadM: number): number;
  /** How much of the light trees, bushes and rocks take from the ground, from 0 to 1, as the mean of a square. */
  canopyAt(x: number, z: number, widthM: number): number;
  /** Grows with pauses what `canopyAt` asks for there. */
  canopySteps(x: number, z: number): Steps;
}

import type { Box, RouteIndex, RoutePath } from "./geometry";
import type { BridgeSpans, HeightGrid, TerrainField } from "./ground";
import type { LandscapeLayout, LayoutLake, WindGroup } from "./landscape";
import type { CoastProfile, RouteNetwork } from "./network";
import type { RouteEntry } from "./route";
import type { ThemePreset } from "./theme";

/** A piece of road of at most 1 km. The features that belong to it are given as indices in the world's lists. */
export interface WorldSection {
  i: number;
  /** Begin and end: distances along the main route, or along the link. */
  a: number;
  b: number;
  /** Box around this part of the road. */
  box: Box;
  /** Box around this part of the road and all its features. */
  featBox: Box;
  villages: readonly number[];
  windGroups: readonly number[];
  lakes: readonly number[];
  ponds: readonly number[];
  landmarks: readonly number[];
  /** Index of its road in the world's links; missing on the main road. */
  link?: number;
}

/** Everything that one ride's world is built from. */
export interface WorldLayout extends RouteNetwork {
  readonly def: RouteEntry;
  readonly route: RoutePath;
  readonly theme: ThemePreset;
  readonly index: RouteIndex;
  readonly field: TerrainField;
  readonly grid: HeightGrid;
  readonly bounds: Box;
  readonly bridges: BridgeSpans;
  readonly scenery: LandscapeLayout;
  /** Altitude of a lake around the whole world, null without one. */
  readonly waterLevel: number | null;
  readonly coast: CoastProfile | null;
  readonly sections: readonly WorldSection[];
  readonly lakes: readonly LayoutLake[];
  readonly windGroups: readonly WindGroup[];
  /** Sections of all links, numbered on after those of the main road. */
  readonly linkSections: readonly WorldSection[];
}

import type { Place, Side, Span } from "./geometry";
import type { ScatterRules, ThemeId, ThemePreset } from "./theme";

/** One piece of road: an arc where it turns, else a straight. */
export interface TurtleStep {
  /** Metres along the road. */
  len: number;
  /** Degrees over the whole step, positive to the right. */
  turn?: number;
  /** Percent; only the builder of a route reads it. */
  grade?: number;
  tunnel?: boolean;
  /** One of the two straights that grow until the loop closes. */
  fit?: boolean;
}

export interface TurtlePath {
  type: "turtle";
  start: Place;
  /** Degrees from +x towards +z. */
  heading: number;
  steps: readonly TurtleStep[];
}

/** What a route's path is made of. */
export interface RouteGeometry {
  id: string;
  loop: boolean;
  path: TurtlePath;
  /** Altitudes in metres at ascending shares of the lap, the first at 0. */
  elevation: readonly (readonly [share: number, alt: number])[];
}

/** A path whose samples are known, `ds` metres apart. */
export interface SampledRoute {
  id: string;
  loop: boolean;
  ds: number;
  xs: Float64Array;
  zs: Float64Array;
  alts: Float64Array;
  tunnels?: readonly Span[];
}

/** Stretch of the lap, in shares of it. */
export interface LapShare {
  from: number;
  to: number;
}

export interface ScatterZone extends LapShare {
  scatter: Partial<ScatterRules>;
}

/** Each `at` below is a share of the lap, from 0 to less than 1; sizes are metres. */
export interface VillageSpec {
  at: number;
  /** Where most houses stand; `out` is away from a lake around the world. */
  side: Side | "out";
  houses: number;
  /** The first building is a church. */
  church: boolean;
}

export interface LakeSpec {
  at: number;
  side: Side;
  r: number;
  /** Metres from the road to the lake's middle. */
  offset: number;
  depth?: number;
  /** Metres from the road down to the water. */
  drop?: number;
  boats?: number;
}

/** Crosses the road at an angle, or follows its own points. */
export interface RiverSpec {
  points?: readonly Place[];
  cross?: { at: number; angle?: number; length?: number; meander?: number };
  width: number;
  depth: number;
  /** Rise of the banks per metre. */
  bank: number;
}

export interface PondSpec {
  at: number;
  /** Positive to the right. */
  offset: number;
  r: number;
  depth: number;
}

export interface WindparkSpec {
  at: number;
  count: number;
  /** Side of the road; without it each turbine picks its own. */
  side?: Side;
}

/** What riders find on their way; the program marks it as found. */
export type CuriosityKind =
  | "duck"
  | "snowmen"
  | "gnome"
  | "stoneCircle"
  | "summitCross"
  | "seaSerpent"
  | "ufo"
  | "dinoBones"
  | "cropCircle"
  | "strawMan";

export type LandmarkKind =
  | CuriosityKind
  | "lighthouse"
  | "castle"
  | "tower"
  | "church"
  | "pier"
  | "cabin"
  | "fountain"
  | "market"
  | "pylons"
  | "rockArch";

export interface LandmarkSpec {
  kind: LandmarkKind;
  at: number;
  side: Side;
  offset: number;
}

export type CitySiteKind =
  | "dom"
  | "hbf"
  | "grossStMartin"
  | "kranhaus"
  | "schoko"
  | "colonius"
  | "triangle"
  | "hohenzollern"
  | "severin"
  | "deutzerBruecke"
  | "seilbahn"
  | "ship";

/** A sight in the city. It stands `vor` metres after `at`, from where the view of it stays open. */
export interface CitySiteSpec {
  kind: CitySiteKind;
  at: number;
  side: Side;
  offset: number;
  /** Degrees added to the road's direction. */
  rot: number;
  /** Radius that is kept clear around it. */
  r: number;
  vor?: number;
}

export type CityStyle = "block" | "office" | "altstadt";

export interface CityRow {
  side: Side;
  /** Metres from the road's middle to the fronts. */
  front: number;
  depth: number;
  style: CityStyle;
}

export interface CoastSpec extends LapShare {
  side: Side;
  /** Altitude of the sea. */
  level: number;
  depth: number;
}

/** What a recipe gives: the road and all that stands, lies or flows beside it. */
export interface RouteSpec {
  /** Used instead of the preset of the theme. */
  look?: ThemePreset;
  path: TurtlePath;
  elevation: RouteGeometry["elevation"];
  zones: readonly ScatterZone[];
  villages: readonly VillageSpec[];
  lakes: readonly LakeSpec[];
  rivers: readonly RiverSpec[];
  ponds: readonly PondSpec[];
  windparks: readonly WindparkSpec[];
  landmarks: readonly LandmarkSpec[];
  city?: { sites: readonly CitySiteSpec[]; rows: readonly (CityRow & LapShare)[] };
  coast?: CoastSpec;
  /** A lake around the whole loop, at the theme's water level. */
  lake?: { depth: number; shore: number };
  islands?: readonly { x: number; z: number; r: number; h: number }[];
  river?: RiverSpec;
}

export type SurfaceKind = "cobble" | "gravel";

/** A route that riders can choose. */
export interface RouteEntry extends RouteSpec {
  id: string;
  /** Rises when the road changes, so that best times start afresh. */
  course?: number;
  name: () => string;
  blurb: () => string;
  theme: ThemeId;
  seed: number;
  loop: boolean;
  /** Numbers of laps on offer, the usual one first. */
  laps: readonly number[];
  /** Single turbines spread over the lap. */
  windmills: number;
  /** Number of boats on a lake around the whole world. */
  boats: number;
  surfaces?: readonly (LapShare & { kind: SurfaceKind })[];
}

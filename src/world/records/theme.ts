export type ThemeId = "lake" | "hills" | "alpine" | "coast" | "vineyard" | "canyon" | "winter" | "farmland";

/** How a world looks and grows. Colours are 0xRRGGBB. */
export interface ThemePreset {
  id: ThemeId;
  /** Place of the sun in degrees, until the sky image tells where it stands. */
  sky: { sunElev: number; sunAzim: number };
  light: { hemiSky: number; hemiGround: number; hemi: number; sun: number; sunIntensity: number; exposure: number };
  fog: number;
  atmosphere: Atmosphere;
  ground: GroundColours;
  /** Colours of grass tufts; by default those of the ground. */
  tufts?: { base: number; tip: number; dry: number };
  /** `level` only counts for a lake around the whole world. */
  water: { shallow: number; deep: number; level: number; ice?: boolean };
  road: { shoulder: number; snowEdge?: boolean };
  leaves: readonly number[];
  pine: readonly number[];
  mountains: { near: number; far: number; snow: boolean; height: readonly [lowest: number, highest: number] };
  /** Shape of the ground. Compared by identity: only a theme's own record gets the theme's landforms. */
  shape: ReliefShape;
  scatter: ScatterRules;
  fields?: CropFields;
  village: {
    walls: readonly number[];
    roofs: readonly number[];
    /** Chance of a barn. */
    barn: number;
    /** Share of houses from the catalog of models; without it, that of the theme with this id. */
    models?: number;
  };
}

export interface Atmosphere {
  /** File name of the sky image. */
  hdri: string;
  /** Density of the fog per metre. */
  fogDensity: number;
  /** Metres above the route's lowest point. */
  fogBase: number;
  fogFalloff: number;
  /** How far the sky's own haze is blended towards `fog`. */
  hazeTint: number;
  /** Least height of the sun in degrees; absent: 0. */
  sunMin?: number;
  /** Factor on the light that the sky gives; absent: 1. */
  envGain?: number;
}

export interface GroundColours {
  grass: number;
  grass2: number;
  meadow: number;
  dry: number;
  forest: number;
  rock: number;
  rock2: number;
  sand: number;
  snow: number;
  /** Altitude of the snow line: 9999 never, −100 everywhere. */
  snowLine: number;
  /** Height of the sand above the water. */
  beach: number;
  /** Weights of the photo textures, 0 to 1. */
  sandPhoto: number;
  snowPhoto: number;
  soilPhoto: number;
}

/**
 * Relief of a world without landforms of its own, in metres. Beyond `riseStart` from the road it climbs towards
 * `riseCap`.
 */
export interface ReliefShape {
  noiseAmp: number;
  noiseScale: number;
  microAmp: number;
  rise: number;
  riseStart: number;
  riseCap: number;
  ridgeAmp: number;
  ridgeScale: number;
}

/** What grows where. Shares and densities run from 0 to 1. */
export interface ScatterRules {
  /** Size of the woods, in metres. */
  forestScale: number;
  forestCover: number;
  forestDensity: number;
  openDensity: number;
  /** Shares of the trees; the rest has broad leaves. */
  pine: number;
  poplar: number;
  /** Metres above the route's lowest point. */
  pineAbove: number;
  treeLine: number;
  rocks: number;
  bushes: number;
  grass: number;
  flowers: number;
  hedgerow: number;
  /** Share of the fields that carry their crop. */
  crops: number;
  dunes: number;
}

export type CropKind = "vines" | "pasture" | "wheat" | "corn" | "green" | "plowed" | "rapeseed";

export interface Crop {
  kind: CropKind;
  weight: number;
  soil: number;
  row: number;
  /** Metres between rows, 0 without rows. */
  spacing: number;
}

/** A lattice of plots, in metres, turned by `angle` degrees. */
export interface CropFields {
  width: number;
  length: number;
  angle: number;
  margin: number;
  crops: readonly Crop[];
}

import { qualityLevelOfTier, type QualityLevel, type Tier } from "./tiers";

/** Everything that decides how costly the world's picture is. Lengths are metres, sizes are texels. */
export interface QualityPreset {
  tier: Tier;
  legacy: QualityLevel;
  /**
   * Buildings, decor and lamps of sections further away than 1.3 times this are hidden: in thin fog only from further
   * away on, in cities never.
   */
  viewDistance: number;
  scatterDensity: number;
  /** Size of the shadow map around the rider; 0 is without sun shadows. */
  shadowMapSize: number;
  shadowNearR: number;
  /** Size of the shadow map for what lies further out; 0 is without one. */
  shadowFarSize: number;
  shadowFarR: number;
  /** The far shadow is drawn anew after so many frames. */
  shadowFarEvery: number;
  ao: boolean;
  shafts: boolean;
  pixelRatioMax: number;
  minRenderScale: number;
  post: "none" | "fxaa" | "bloom";
  msaa: number;
  particleBudget: number;
  lod: { near: number; far: number };
  textureMax: number;
  /** Number of bikes that are drawn finely, the rider's own among them. */
  hdRiders: number;
  pedestrians: number;
  veg: { treeNear: number; treeFar: number; grass: number; modelNear: number; shadowR: number };
  terrainNear0: number;
  terrainNear1: number;
  sectionAhead: number;
  terrainMinLod: number;
  waterReflections: boolean;
  /** Milliseconds in each frame for building the world ahead. */
  streamBudgetMs: number;
  skyHires: boolean;
}

const presets: Record<Tier, Omit<QualityPreset, "tier" | "legacy">> = {
  low: {
    viewDistance: 560,
    scatterDensity: 0.55,
    shadowMapSize: 0,
    shadowNearR: 0,
    shadowFarSize: 0,
    shadowFarR: 0,
    shadowFarEvery: 1,
    ao: false,
    shafts: false,
    pixelRatioMax: 1,
    minRenderScale: 0.6,
    post: "none",
    msaa: 0,
    particleBudget: 800,
    lod: { near: 35, far: 280 },
    textureMax: 512,
    hdRiders: 1,
    pedestrians: 6,
    veg: { treeNear: 110, treeFar: 560, grass: 16, modelNear: 55, shadowR: 0 },
    terrainNear0: 170,
    terrainNear1: 380,
    sectionAhead: 1500,
    terrainMinLod: 1,
    waterReflections: false,
    streamBudgetMs: 3,
    skyHires: false,
  },
  medium: {
    viewDistance: 760,
    scatterDensity: 0.8,
    shadowMapSize: 2048,
    shadowNearR: 48,
    shadowFarSize: 0,
    shadowFarR: 0,
    shadowFarEvery: 1,
    ao: false,
    shafts: false,
    pixelRatioMax: 1.25,
    minRenderScale: 0.65,
    post: "fxaa",
    msaa: 0,
    particleBudget: 1800,
    lod: { near: 55, far: 420 },
    textureMax: 1024,
    hdRiders: 3,
    pedestrians: 14,
    veg: { treeNear: 170, treeFar: 760, grass: 30, modelNear: 100, shadowR: 0 },
    terrainNear0: 170,
    terrainNear1: 560,
    sectionAhead: 2500,
    terrainMinLod: 0,
    waterReflections: false,
    streamBudgetMs: 4.5,
    skyHires: false,
  },
  high: {
    viewDistance: 960,
    scatterDensity: 1,
    shadowMapSize: 2048,
    shadowNearR: 18,
    shadowFarSize: 2048,
    shadowFarR: 110,
    shadowFarEvery: 2,
    ao: false,
    shafts: true,
    pixelRatioMax: 2,
    minRenderScale: 0.7,
    post: "bloom",
    msaa: 4,
    particleBudget: 3500,
    lod: { near: 90, far: 650 },
    textureMax: 2048,
    hdRiders: 6,
    pedestrians: 28,
    veg: { treeNear: 280, treeFar: 960, grass: 56, modelNear: 220, shadowR: 120 },
    terrainNear0: 230,
    terrainNear1: 560,
    sectionAhead: 2500,
    terrainMinLod: 0,
    waterReflections: true,
    streamBudgetMs: 6,
    skyHires: true,
  },
  ultra: {
    viewDistance: 1200,
    scatterDensity: 1,
    shadowMapSize: 4096,
    shadowNearR: 22,
    shadowFarSize: 2048,
    shadowFarR: 150,
    shadowFarEvery: 2,
    ao: true,
    shafts: true,
    pixelRatioMax: 2.5,
    minRenderScale: 0.75,
    post: "bloom",
    msaa: 8,
    particleBudget: 7000,
    lod: { near: 140, far: 950 },
    textureMax: 4096,
    hdRiders: 12,
    pedestrians: 56,
    veg: { treeNear: 360, treeFar: 1200, grass: 80, modelNear: 300, shadowR: 170 },
    terrainNear0: 300,
    terrainNear1: 560,
    sectionAhead: 2500,
    terrainMinLod: 0,
    waterReflections: true,
    streamBudgetMs: 7,
    skyHires: true,
  },
};

/** Returns a fresh copy of a tier's preset, plainer on phones. */
export function qualityPreset(tier: Tier, mobile: boolean): QualityPreset {
  const preset: QualityPreset = { tier, legacy: qualityLevelOfTier(tier), ...structuredClone(presets[tier]) };
  if (!mobile) return preset;
  Object.assign(preset, { ao: false, shafts: false });
  if (tier === "medium") preset.shadowMapSize = 0;
  if (tier !== "high" && tier !== "ultra") return preset;
  const best = tier === "ultra";
  preset.veg.shadowR = best ? 100 : 80;
  return Object.assign(preset, {
    shadowMapSize: 2048,
    shadowNearR: best ? 18 : 16,
    shadowFarSize: best ? 2048 : 1024,
    shadowFarR: best ? 100 : 80,
    shadowFarEvery: 2,
    pixelRatioMax: 1.5,
    skyHires: false,
    waterReflections: best,
  });
}

let current = qualityPreset("high", false);

/**
 * Preset of the world on show, for code that adapts as soon as the quality changes. Builders use the `preset` of their
 * `BuildSite` instead.
 */
export const currentQuality = (): QualityPreset => current;
export function setCurrentQuality(preset: QualityPreset): void {
  current = preset;
}

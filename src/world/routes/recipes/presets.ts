import type { ScatterRules } from "../../records";
import type { WanderOptions } from "../routeBuilder";

export const left = -1;
export const right = 1;

// What grows beside a stretch, on top of the theme's own rules.
export const denseWoods: Partial<ScatterRules> = { forestCover: 0.78, forestDensity: 0.68 };
export const openLand: Partial<ScatterRules> = { forestCover: 0.1, openDensity: 0.01 };
export const meadowLand: Partial<ScatterRules> = { forestCover: 0.22, openDensity: 0.02 };
export const heath: Partial<ScatterRules> = { forestCover: 0.12, openDensity: 0.008, rocks: 0.01, bushes: 0.09 };
export const pineWoods: Partial<ScatterRules> = { forestCover: 0.7, forestDensity: 0.62, pine: 0.8, poplar: 0.05 };
export const poplarMeadow: Partial<ScatterRules> = { forestCover: 0.18, openDensity: 0.02, pine: 0.05, poplar: 0.45 };
export const openFields: Partial<ScatterRules> = { forestCover: 0.05, openDensity: 0.004, bushes: 0.02 };
export const parkland: Partial<ScatterRules> = { forestCover: 0.1, openDensity: 0.045, pine: 0, poplar: 0.05 };
export const vinePoplars: Partial<ScatterRules> = {
  forestCover: 0.06,
  openDensity: 0.006,
  pine: 0,
  poplar: 0.6,
  bushes: 0.06,
};
export const orchardLand: Partial<ScatterRules> = { forestCover: 0.12, openDensity: 0.035, pine: 0, poplar: 0.1 };
export const mixedWoods: Partial<ScatterRules> = { forestCover: 0.6, forestDensity: 0.55, pine: 0.2, poplar: 0.05 };
export const coastPines: Partial<ScatterRules> = { forestCover: 0.04, openDensity: 0.004, pine: 0.7, bushes: 0.05 };
export const cliffTop: Partial<ScatterRules> = { forestCover: 0.05, openDensity: 0.004, rocks: 0.04, bushes: 0.06 };
export const barePlain: Partial<ScatterRules> = { forestCover: 0, openDensity: 0.004, rocks: 0.025, bushes: 0.05 };
export const rockPlateau: Partial<ScatterRules> = { forestCover: 0.02, openDensity: 0.003, rocks: 0.04, bushes: 0.03 };
export const gorge: Partial<ScatterRules> = { forestCover: 0.03, openDensity: 0.006, rocks: 0.06, bushes: 0.04 };
export const oasis: Partial<ScatterRules> = { forestCover: 0.25, openDensity: 0.03, pine: 0, poplar: 0.5 };
export const snowForest: Partial<ScatterRules> = { forestCover: 0.66, forestDensity: 0.55, pine: 0.95, poplar: 0 };
export const sparsePines: Partial<ScatterRules> = {
  forestCover: 0.12,
  openDensity: 0.008,
  pine: 0.9,
  rocks: 0.008,
  bushes: 0.01,
};
export const pineSlopes: Partial<ScatterRules> = { forestCover: 0.4, forestDensity: 0.35, pine: 0.85 };
export const cityBare: Partial<ScatterRules> = { forestCover: 0, openDensity: 0.004, bushes: 0.01 };
export const cityPark: Partial<ScatterRules> = {
  forestCover: 0.38,
  forestDensity: 0.3,
  openDensity: 0.03,
  pine: 0.03,
  poplar: 0.07,
};
export const cityTrees: Partial<ScatterRules> = {
  forestCover: 0,
  openDensity: 0.016,
  pine: 0,
  poplar: 0.4,
  bushes: 0.01,
};

// How a road winds through a kind of land.
export const lakeShore: WanderOptions = {
  dev: 14,
  rMin: 160,
  rMax: 450,
  sMin: 150,
  sMax: 500,
  roll: 4,
  rollLen: 380,
  rollGrade: 3,
  rollUp: true,
};
export const lakeHills: WanderOptions = {
  dev: 30,
  rMin: 90,
  rMax: 320,
  sMin: 80,
  sMax: 380,
  roll: 7,
  rollLen: 380,
  rollGrade: 4.5,
};
export const alpineValley: WanderOptions = {
  dev: 24,
  rMin: 130,
  rMax: 450,
  sMin: 150,
  sMax: 650,
  roll: 8,
  rollLen: 600,
  rollGrade: 4.5,
};
export const plateau: WanderOptions = {
  dev: 22,
  rMin: 180,
  rMax: 700,
  sMin: 400,
  sMax: 1100,
  roll: 10,
  rollLen: 700,
  rollGrade: 5,
};
export const canyonFloor: WanderOptions = {
  dev: 50,
  rMin: 70,
  rMax: 220,
  sMin: 50,
  sMax: 260,
  roll: 6,
  rollLen: 400,
  rollGrade: 5,
};
export const countryside: WanderOptions = {
  dev: 32,
  rMin: 90,
  rMax: 480,
  sMin: 150,
  sMax: 750,
  roll: 7,
  rollLen: 600,
  rollGrade: 5.5,
};
export const rollingHills: WanderOptions = {
  dev: 42,
  rMin: 70,
  rMax: 360,
  sMin: 70,
  sMax: 420,
  roll: 13,
  rollLen: 440,
  rollGrade: 8.5,
};
export const vineyardHills: WanderOptions = {
  dev: 38,
  rMin: 70,
  rMax: 320,
  sMin: 70,
  sMax: 420,
  roll: 9,
  rollLen: 420,
  rollGrade: 7,
};
export const snowyValley: WanderOptions = {
  dev: 30,
  rMin: 90,
  rMax: 380,
  sMin: 100,
  sMax: 480,
  roll: 8,
  rollLen: 450,
  rollGrade: 6,
};
export const cliffRoad: WanderOptions = { dev: 16, rMin: 120, rMax: 360, sMin: 120, sMax: 400 };

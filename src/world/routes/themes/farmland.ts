import type { ThemePreset } from "../../records";
import { plainGround } from "./defaults";

export const farmlandTheme: ThemePreset = {
  id: "farmland",
  sky: { sunElev: 40, sunAzim: 225 },
  light: { hemiSky: 0xD4E6FF, hemiGround: 0x7C7A48, hemi: 1.25, sun: 0xFFF0D6, sunIntensity: 2.35, exposure: 1 },
  fog: 0xD6E3EA,
  atmosphere: {
    hdri: "farmland_noon_puresky_1k.hdr",
    fogDensity: 0.001, fogBase: 10, fogFalloff: 110, hazeTint: 0,
  },
  ground: {
    ...plainGround,
    grass: 0x7FB24E, grass2: 0x6AA044, meadow: 0x9CC25C, dry: 0xC4BB74, forest: 0x4C7436,
    rock: 0x8F8A80, rock2: 0x77736B, sand: 0xD9C99A, snow: 0xF2F5F8,
    snowLine: 9999,
  },
  water: { shallow: 0x5AB0C0, deep: 0x2A6F8F, level: -999 },
  road: { shoulder: 0xB7A888 },
  leaves: [0x5E9A3E, 0x6FA846, 0x4F8A38, 0x7FB24E],
  pine: [0x2F6A46, 0x3A7650],
  mountains: { near: 0x8EA6B8, far: 0xB4C6D2, snow: false, height: [70, 220] },
  shape: {
    noiseAmp: 18, noiseScale: 520, microAmp: 1,
    rise: 0.04, riseStart: 150, riseCap: 40,
    ridgeAmp: 0, ridgeScale: 600,
  },
  scatter: {
    forestScale: 420, forestCover: 0.18, forestDensity: 0.55, openDensity: 0.006,
    pine: 0.1, poplar: 0.15, pineAbove: 9999, treeLine: 9999,
    rocks: 0.002, bushes: 0.015, grass: 0.5, flowers: 0.1, hedgerow: 0.18, crops: 1, dunes: 0,
  },
  fields: {
    width: 80, length: 160, angle: 12, margin: 2.5,
    crops: [
      { kind: "wheat", weight: 0.27, soil: 0xD8B85E, row: 0xC9A64E, spacing: 0.8 },
      { kind: "corn", weight: 0.2, soil: 0x6F9A3A, row: 0x4A7428, spacing: 1.5 },
      { kind: "green", weight: 0.15, soil: 0x8FB850, row: 0x7AA844, spacing: 0.7 },
      { kind: "plowed", weight: 0.14, soil: 0x7A5A3E, row: 0x5E4430, spacing: 1.2 },
      { kind: "rapeseed", weight: 0.08, soil: 0xE2CF3A, row: 0xC9B830, spacing: 0.8 },
      { kind: "pasture", weight: 0.16, soil: 0x7FB24E, row: 0x7FB24E, spacing: 0 },
    ],
  },
  village: {
    walls: [0xF1ECE1, 0xE9DCC0, 0xB5654A, 0xD9C3A0, 0xF4F1EA],
    roofs: [0x8C3B2B, 0xA8482F, 0x5D5A5F, 0x6E4A3A],
    barn: 0.3, models: 0.3,
  },
};

import type { ThemePreset } from "../../records";
import { noFields } from "./defaults";

export const winterTheme: ThemePreset = {
  id: "winter",
  sky: { sunElev: 18, sunAzim: 170 },
  light: { hemiSky: 0xDFE8F2, hemiGround: 0xA8B0B8, hemi: 1.35, sun: 0xFFF0E0, sunIntensity: 1.6, exposure: 0.9 },
  fog: 0xD0D9E3,
  atmosphere: {
    hdri: "snow_field_2_puresky_1k.hdr",
    fogDensity: 0.00055, fogBase: 10, fogFalloff: 140, hazeTint: 0,
  },
  ground: {
    grass: 0x8C9A78, grass2: 0x7A8A6A, meadow: 0x9AA486, dry: 0xA8A590, forest: 0x5A6250,
    rock: 0x8A8C90, rock2: 0x6E7076, sand: 0xCFD2D0, snow: 0xF4F7FB,
    snowLine: -100, beach: 2.4, sandPhoto: 0, snowPhoto: 1, soilPhoto: 0,
  },
  water: { shallow: 0xD8E9F0, deep: 0xB9D3E0, level: -999, ice: true },
  road: { shoulder: 0xB8BCC0, snowEdge: true },
  leaves: [0x6E7F5A, 0x7A8A64],
  pine: [0x2D4D3C, 0x335644, 0x29463A],
  mountains: { near: 0xA9B8C8, far: 0xCBD6E0, snow: true, height: [300, 900] },
  shape: {
    noiseAmp: 40, noiseScale: 340, microAmp: 1.4,
    rise: 0.16, riseStart: 100, riseCap: 180,
    ridgeAmp: 60, ridgeScale: 560,
  },
  scatter: {
    ...noFields,
    forestScale: 300, forestCover: 0.45, forestDensity: 0.55, openDensity: 0.03,
    pine: 0.75, poplar: 0.05, pineAbove: 9999, treeLine: 9999,
    rocks: 0.008, bushes: 0.025, grass: 0, flowers: 0,
  },
  village: {
    walls: [0x7A4B32, 0x8F3B2C, 0x6B4A36, 0xD8CBB4, 0x9A3E2E],
    roofs: [0xE9EEF3, 0xDDE5EC, 0xF1F4F7],
    barn: 0.15, models: 0.4,
  },
};

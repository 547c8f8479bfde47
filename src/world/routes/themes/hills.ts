import type { ThemePreset } from "../../records";
import { noFields, plainGround, villageColours } from "./defaults";

export const hillsTheme: ThemePreset = {
  id: "hills",
  sky: { sunElev: 22, sunAzim: 240 },
  light: { hemiSky: 0xD9E4F5, hemiGround: 0x7A6A40, hemi: 1.15, sun: 0xFFDCAE, sunIntensity: 2.4, exposure: 1 },
  fog: 0xE6DCCB,
  atmosphere: {
    hdri: "kloofendal_misty_morning_puresky_1k.hdr",
    fogDensity: 0.0011, fogBase: 10, fogFalloff: 110, hazeTint: 0,
  },
  ground: {
    ...plainGround,
    grass: 0x93B955, grass2: 0x7AA646, meadow: 0xB8C463, dry: 0xCDB46C, forest: 0x5D6F36,
    rock: 0x958B7A, rock2: 0x7D7465, sand: 0xD8C690, snow: 0xF2F5F8,
    snowLine: 9999,
  },
  water: { shallow: 0x5AA9B5, deep: 0x2A6F85, level: -999 },
  road: { shoulder: 0xBFA985 },
  leaves: [0xD9822B, 0xE3A63A, 0xB5532A, 0x8AA33F, 0x6B9A3A, 0xC9B03C, 0x9C3F2A],
  pine: [0x35603F, 0x3E6B44, 0x2D5439],
  mountains: { near: 0x8F9CAB, far: 0xBAC3C9, snow: false, height: [120, 340] },
  shape: {
    noiseAmp: 38, noiseScale: 360, microAmp: 1.6,
    rise: 0.06, riseStart: 140, riseCap: 70,
    ridgeAmp: 0, ridgeScale: 600,
  },
  scatter: {
    ...noFields,
    forestScale: 320, forestCover: 0.5, forestDensity: 0.6, openDensity: 0.03,
    pine: 0.22, poplar: 0.08, pineAbove: 9999, treeLine: 9999,
    rocks: 0.006, bushes: 0.04, grass: 0.5, flowers: 0.1,
  },
  village: { ...villageColours, barn: 0.18, models: 0.2 },
};

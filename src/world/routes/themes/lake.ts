import type { ThemePreset } from "../../records";
import { noFields, plainGround, villageColours } from "./defaults";

export const lakeTheme: ThemePreset = {
  id: "lake",
  sky: { sunElev: 34, sunAzim: 210 },
  light: { hemiSky: 0xCFE4FF, hemiGround: 0x6D7A4A, hemi: 1.25, sun: 0xFFF0D8, sunIntensity: 2.2, exposure: 1 },
  fog: 0xCFE2EC,
  atmosphere: {
    hdri: "kloofendal_48d_partly_cloudy_puresky_1k.hdr",
    fogDensity: 0.0011, fogBase: 10, fogFalloff: 110, hazeTint: 0,
  },
  ground: {
    ...plainGround,
    grass: 0x86B85A, grass2: 0x6EA24C, meadow: 0xA7C66A, dry: 0xC2B878, forest: 0x4F7D3C,
    rock: 0x8E8A80, rock2: 0x76736C, sand: 0xE5D6A6, snow: 0xF2F5F8,
    snowLine: 9999,
  },
  water: { shallow: 0x58B8C9, deep: 0x1F6F99, level: 0 },
  road: { shoulder: 0xB8AB8E },
  leaves: [0x5E9A3E, 0x6FA846, 0x4F8A38, 0x7FB24E, 0x8FBD57],
  pine: [0x2F6A46, 0x3A7650, 0x2A5E3F],
  mountains: { near: 0x7D9BB0, far: 0xA9C0D0, snow: false, height: [80, 260] },
  shape: {
    noiseAmp: 26, noiseScale: 420, microAmp: 1.2,
    rise: 0.05, riseStart: 120, riseCap: 60,
    ridgeAmp: 0, ridgeScale: 600,
  },
  scatter: {
    ...noFields,
    forestScale: 380, forestCover: 0.34, forestDensity: 0.5, openDensity: 0.025,
    pine: 0.2, poplar: 0.15, pineAbove: 9999, treeLine: 9999,
    rocks: 0.004, bushes: 0.03, grass: 0.55, flowers: 0.12,
  },
  village: { ...villageColours, barn: 0.18, models: 0.15 },
};

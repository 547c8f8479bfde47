import type { ThemePreset } from "../../records";
import { noFields } from "./defaults";

/** The city wears its own light and an almost flat ground; its skies and models are those of the lakes. */
export const cityLook: ThemePreset = {
  id: "lake",
  sky: { sunElev: 38, sunAzim: 200 },
  light: { hemiSky: 0xD3E2F5, hemiGround: 0x7A7468, hemi: 1.2, sun: 0xFFF0DC, sunIntensity: 2.3, exposure: 1 },
  fog: 0xD4DEE6,
  atmosphere: {
    hdri: "kloofendal_48d_partly_cloudy_puresky_1k.hdr",
    fogDensity: 0.0008, fogBase: 12, fogFalloff: 140, hazeTint: 0,
  },
  ground: {
    grass: 0x7FA65A, grass2: 0x6C944C, meadow: 0x95B06A, dry: 0xB7AD86, forest: 0x4F7D3C,
    rock: 0x8E8A80, rock2: 0x76736C, sand: 0xE5D6A6, snow: 0xF2F5F8,
    snowLine: 9999, beach: 1.2, sandPhoto: 0, snowPhoto: 0, soilPhoto: 0,
  },
  water: { shallow: 0x6F9C9C, deep: 0x2F5C68, level: 0 },
  road: { shoulder: 0xA9A49A },
  leaves: [0x5A9440, 0x6AA046, 0x4C8436, 0x78AC4C],
  pine: [0x2F6A46, 0x3A7650, 0x2A5E3F],
  mountains: { near: 0x8DA2B2, far: 0xB1C1CD, snow: false, height: [20, 70] },
  shape: {
    noiseAmp: 1.2, noiseScale: 600, microAmp: 0.2,
    rise: 0, riseStart: 9999, riseCap: 0,
    ridgeAmp: 0, ridgeScale: 600,
  },
  scatter: {
    ...noFields,
    forestScale: 260, forestCover: 0.06, forestDensity: 0.4, openDensity: 0.01,
    pine: 0.05, poplar: 0.1, pineAbove: 9999, treeLine: 9999,
    rocks: 0, bushes: 0.02, grass: 0.35, flowers: 0.05,
  },
  village: {
    walls: [0xE8DCC4, 0xD8B98C, 0xC9C3B6, 0xB98B6A, 0xE4E0D6, 0xC7A27A],
    roofs: [0x5D5A5F, 0x6B4A3C, 0x8C3B2B, 0x4F4D52],
    barn: 0,
  },
};

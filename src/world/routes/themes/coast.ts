import type { ThemePreset } from "../../records";

export const coastTheme: ThemePreset = {
  id: "coast",
  sky: { sunElev: 38, sunAzim: 200 },
  light: { hemiSky: 0xD2ECFF, hemiGround: 0xA89A6E, hemi: 1.3, sun: 0xFFF4E2, sunIntensity: 2.35, exposure: 1 },
  fog: 0xD8EBF2,
  atmosphere: {
    hdri: "aristea_wreck_puresky_1k.hdr",
    fogDensity: 0.0009, fogBase: 8, fogFalloff: 90, hazeTint: 0.15,
  },
  ground: {
    grass: 0x9CB865, grass2: 0x86A85A, meadow: 0xB9C27A, dry: 0xD6C98E, forest: 0x6A7D45,
    rock: 0x9B958A, rock2: 0x7F7A72, sand: 0xEEDCAE, snow: 0xF2F5F8,
    snowLine: 9999, beach: 7, sandPhoto: 1, snowPhoto: 0, soilPhoto: 0,
  },
  tufts: { base: 0x7D8F4A, tip: 0xC9C98A, dry: 0xE0D29A },
  water: { shallow: 0x3FC4C8, deep: 0x15669A, level: 0 },
  road: { shoulder: 0xD9C9A0 },
  leaves: [0x7FA64E, 0x6F9A48, 0x8DB35A, 0x9AA860],
  pine: [0x3C6B4A, 0x45754F, 0x355F42],
  mountains: { near: 0x8AA3B5, far: 0xB7CAD6, snow: false, height: [60, 200] },
  shape: {
    noiseAmp: 22, noiseScale: 380, microAmp: 1.4,
    rise: 0.05, riseStart: 140, riseCap: 50,
    ridgeAmp: 0, ridgeScale: 600,
  },
  scatter: {
    forestScale: 300, forestCover: 0.2, forestDensity: 0.4, openDensity: 0.012,
    pine: 0.45, poplar: 0.1, pineAbove: 9999, treeLine: 9999,
    rocks: 0.012, bushes: 0.05, grass: 0.45, flowers: 0.06, hedgerow: 0, crops: 0, dunes: 0.55,
  },
  village: {
    walls: [0xF6F4EE, 0xEEF0F0, 0xF3EAD8, 0xDFE9EE, 0xF4E7D0],
    roofs: [0x4D6A85, 0x3E5568, 0xB05A3A, 0x6B6F75],
    barn: 0.05, models: 0.4,
  },
};

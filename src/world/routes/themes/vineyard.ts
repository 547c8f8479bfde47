import type { ThemePreset } from "../../records";

export const vineyardTheme: ThemePreset = {
  id: "vineyard",
  sky: { sunElev: 21, sunAzim: 250 },
  light: { hemiSky: 0xF1D9BD, hemiGround: 0x8A6A40, hemi: 1.45, sun: 0xFFC890, sunIntensity: 2.8, exposure: 1.2 },
  fog: 0xF0D6B4,
  atmosphere: {
    hdri: "belfast_sunset_puresky_1k.hdr",
    fogDensity: 0.001, fogBase: 10, fogFalloff: 120, hazeTint: 0.2, sunMin: 26,
  },
  ground: {
    grass: 0xA8A858, grass2: 0x8E9A4C, meadow: 0xC0B466, dry: 0xD2B373, forest: 0x6C6A3A,
    rock: 0xB3A58C, rock2: 0x948670, sand: 0xD9C08E, snow: 0xF2F5F8,
    snowLine: 9999, beach: 2.4, sandPhoto: 0.6, snowPhoto: 0, soilPhoto: 0,
  },
  tufts: { base: 0x7A8040, tip: 0xC8BD72, dry: 0xD9BF7E },
  water: { shallow: 0x5FA9A8, deep: 0x2B6A7A, level: -999 },
  road: { shoulder: 0xC9AD84 },
  leaves: [0x6E8A3E, 0x7F9646, 0x5F7C38, 0x8AA050],
  pine: [0x2F4F33, 0x36573A, 0x2B4A30],
  mountains: { near: 0x9C8EA0, far: 0xC8B4B0, snow: false, height: [140, 380] },
  shape: {
    noiseAmp: 46, noiseScale: 330, microAmp: 1.4,
    rise: 0.07, riseStart: 120, riseCap: 80,
    ridgeAmp: 0, ridgeScale: 600,
  },
  scatter: {
    forestScale: 300, forestCover: 0.16, forestDensity: 0.45, openDensity: 0.02,
    pine: 0.05, poplar: 0.4, pineAbove: 9999, treeLine: 9999,
    rocks: 0.004, bushes: 0.03, grass: 0.4, flowers: 0.08, hedgerow: 0.2, crops: 1, dunes: 0,
  },
  fields: {
    width: 70, length: 110, angle: 23, margin: 3,
    crops: [
      { kind: "vines", weight: 0.58, soil: 0xA07A52, row: 0x5D7A2E, spacing: 2.6 },
      { kind: "vines", weight: 0.14, soil: 0x9B8A5E, row: 0x6A8634, spacing: 2.6 },
      { kind: "pasture", weight: 0.16, soil: 0xA8A858, row: 0xA8A858, spacing: 0 },
      { kind: "wheat", weight: 0.12, soil: 0xD4B36A, row: 0xC49E58, spacing: 0.9 },
    ],
  },
  village: {
    walls: [0xE7C79A, 0xD9A877, 0xF0DCB8, 0xE2B98D, 0xCF9E72],
    roofs: [0xB5562F, 0xA44A2A, 0xC0683C, 0x9A4428],
    barn: 0.08, models: 0.35,
  },
};

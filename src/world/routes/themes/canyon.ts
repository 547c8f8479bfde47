import type { ThemePreset } from "../../records";
import { noFields } from "./defaults";

export const canyonTheme: ThemePreset = {
  id: "canyon",
  sky: { sunElev: 48, sunAzim: 160 },
  light: { hemiSky: 0xDBE8FF, hemiGround: 0xA0583A, hemi: 1.2, sun: 0xFFF0D8, sunIntensity: 2.8, exposure: 1 },
  fog: 0xEAD7BD,
  atmosphere: {
    hdri: "syferfontein_18d_clear_puresky_1k.hdr",
    fogDensity: 0.0006, fogBase: 20, fogFalloff: 200, hazeTint: 0.35, envGain: 2.2,
  },
  ground: {
    grass: 0xB5714A, grass2: 0xA45F3C, meadow: 0xC58A5A, dry: 0xC9A070, forest: 0x8C5A3A,
    rock: 0xB0603C, rock2: 0x8A4630, sand: 0xD49A68, snow: 0xF2F5F8,
    snowLine: 9999, beach: 2.4, sandPhoto: 1, snowPhoto: 0, soilPhoto: 0.85,
  },
  tufts: { base: 0x8A7A48, tip: 0xC9B47A, dry: 0xD8C08A },
  water: { shallow: 0x5EA8A0, deep: 0x2C6670, level: -999 },
  road: { shoulder: 0xC08A62 },
  leaves: [0x8A9A4E, 0x9AA65A, 0x7C8C46],
  pine: [0x4E6A3E, 0x5A7444],
  mountains: { near: 0xB0705A, far: 0xD2A88A, snow: false, height: [180, 520] },
  shape: {
    noiseAmp: 34, noiseScale: 300, microAmp: 1.8,
    rise: 0.32, riseStart: 90, riseCap: 240,
    ridgeAmp: 170, ridgeScale: 420,
  },
  scatter: {
    ...noFields,
    forestScale: 260, forestCover: 0.05, forestDensity: 0.12, openDensity: 0.012,
    pine: 0.1, poplar: 0.35, pineAbove: 9999, treeLine: 9999,
    rocks: 0.03, bushes: 0.035, grass: 0.06, flowers: 0,
  },
  village: { walls: [0xD9A77C, 0xE3B98F, 0xC98E66, 0xEED3B0], roofs: [0x8A4A30, 0x6E3A28, 0xA35A36], barn: 0.1, models: 0.25 },
};

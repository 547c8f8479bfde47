import type { ThemePreset } from "../../records";
import { noFields, villageColours } from "./defaults";

export const alpineTheme: ThemePreset = {
  id: "alpine",
  sky: { sunElev: 42, sunAzim: 150 },
  light: { hemiSky: 0xD4E6FF, hemiGround: 0x5F6650, hemi: 1.2, sun: 0xFFF6E8, sunIntensity: 2.5, exposure: 1 },
  fog: 0xC9DDEF,
  atmosphere: {
    hdri: "alpine_noon_puresky_1k.hdr",
    fogDensity: 0.00075, fogBase: 40, fogFalloff: 260, hazeTint: 0,
  },
  ground: {
    grass: 0x7FAE58, grass2: 0x679A49, meadow: 0x9DBB5E, dry: 0xA8A06A, forest: 0x3F6A3A,
    rock: 0x8D877D, rock2: 0x6F6B66, sand: 0xC8BC98, snow: 0xC6CED8,
    snowLine: 640, beach: 2.4, sandPhoto: 0, snowPhoto: 0.8, soilPhoto: 0,
  },
  water: { shallow: 0x4FB3C4, deep: 0x1F5F86, level: -999 },
  road: { shoulder: 0xA39D90 },
  leaves: [0x6A9A42, 0x5C8A3C],
  pine: [0x2C5A3C, 0x356645, 0x274F36, 0x3C6B48],
  mountains: { near: 0x7E8FA6, far: 0xA8B9CC, snow: true, height: [500, 1400] },
  shape: {
    noiseAmp: 45, noiseScale: 300, microAmp: 2,
    rise: 0.42, riseStart: 70, riseCap: 520,
    ridgeAmp: 260, ridgeScale: 520,
  },
  scatter: {
    ...noFields,
    forestScale: 260, forestCover: 0.45, forestDensity: 0.55, openDensity: 0.04,
    pine: 0.92, poplar: 0, pineAbove: 120, treeLine: 430,
    rocks: 0.012, bushes: 0.03, grass: 0.4, flowers: 0.14,
  },
  village: { ...villageColours, barn: 0.18, models: 0.2 },
};

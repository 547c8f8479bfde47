import type { DayLight, TimeOfDay } from "./records";

export const timesOfDay: Readonly<Record<TimeOfDay, Readonly<DayLight>>> = {
  morning: {
    sunElev: 11, sunAzim: 95, lightElev: 20, lightAzim: 95, sunColor: 0xFFD6AE, sunIntensity: 1.95,
    hemiSky: 0xC6D6F0, hemiGround: 0x6F6A52, hemiIntensity: 0.42, envIntensity: 1.15, exposure: 0.96,
    sky: { zenith: 0x3672D0, horizon: 0xECCBA4, glow: 0xFFB878, gain: 0.98 },
    cloudLit: 0xFFF0E2, cloudShade: 0x8F96AB, stars: 0, moon: 0, sunDisc: 1, lampGlow: 0, daylight: 0.85,
  },
  noon: {
    sunElev: 40, sunAzim: 200, lightElev: 40, lightAzim: 200, sunColor: 0xFFF3E2, sunIntensity: 2.4,
    hemiSky: 0xD0E2FF, hemiGround: 0x6D7A4A, hemiIntensity: 0.2, envIntensity: 1, exposure: 1,
    sky: { zenith: 0x2F6ED2, horizon: 0xCDE2F2, glow: 0xFFF4DC, gain: 1.2 },
    cloudLit: 0xFFFFFF, cloudShade: 0x9AA6B8, stars: 0, moon: 0, sunDisc: 1, lampGlow: 0, daylight: 1,
  },
  evening: {
    sunElev: 4, sunAzim: 160, lightElev: 11, lightAzim: 160, sunColor: 0xFF9A4C, sunIntensity: 3.2,
    hemiSky: 0xCCB8C0, hemiGround: 0x74503A, hemiIntensity: 0.8, envIntensity: 1.4, exposure: 1.25,
    sky: { zenith: 0x3A5A92, horizon: 0xFFBD80, glow: 0xFF8C3C, gain: 0.82 },
    cloudLit: 0xFFC488, cloudShade: 0x7A6A88, stars: 0, moon: 0, sunDisc: 1, lampGlow: 0.1, daylight: 0.6,
  },
  dusk: {
    sunElev: -4, sunAzim: 262, lightElev: 8, lightAzim: 262, sunColor: 0xFF9A78, sunIntensity: 0.55,
    hemiSky: 0x7080B4, hemiGround: 0x3A3442, hemiIntensity: 1.05, envIntensity: 1.9, exposure: 1.4,
    sky: { zenith: 0x14245C, horizon: 0xB4827C, glow: 0xFF7A4C, gain: 0.55 },
    cloudLit: 0xEE9A82, cloudShade: 0x3C3D5C, stars: 0.35, moon: 0.45, sunDisc: 0, lampGlow: 0.85, daylight: 0.22,
  },
  night: {
    sunElev: -28, sunAzim: 300, lightElev: 34, lightAzim: 140, sunColor: 0xB6C4E8, sunIntensity: 0.5,
    hemiSky: 0x4A5A80, hemiGround: 0x1A1D24, hemiIntensity: 1.25, envIntensity: 1.7, exposure: 1.75,
    sky: { zenith: 0x03060F, horizon: 0x15223F, glow: 0x000000, gain: 0.4 },
    cloudLit: 0x5D6B8E, cloudShade: 0x121722, stars: 1, moon: 1, sunDisc: 0, lampGlow: 1, daylight: 0,
  },
};

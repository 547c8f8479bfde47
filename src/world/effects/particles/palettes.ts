import { linearColour } from "../../../core/colour";

/** Colour in which the world celebrates each kind of moment. */
export const momentColours = {
  sprint: 0x3df09a,
  kom: 0xff5a7a,
  gold: 0xffc83a,
  teal: 0x2de0c8,
  violet: 0xb48bff,
  sky: 0x8fe9ff,
  draft: 0x6fd3ff,
  pickup: 0xffd23a,
  boost: 0xffa23a,
  white: 0xffffff,
} as const;

export const confettiPalette = [0xffd23a, 0x2de0c8, 0xff4f8b, 0xff8a1e, 0x8b6bff, 0xffffff, 0x4fb3ff, 0x9be15d].map(
  linearColour,
);
export const rocketPalette = [0xffd23a, 0xff4f8b, 0x2de0c8, 0x8b6bff, 0xff8a1e, 0x9be15d, 0xffffff];

/** Most particles of each layer, by quality level. */
export const particleCaps = [
  { confetti: 220, glow: 260, sky: 300, soft: 120, snow: 160 },
  { confetti: 420, glow: 520, sky: 600, soft: 220, snow: 380 },
  { confetti: 800, glow: 900, sky: 1100, soft: 360, snow: 800 },
] as const;

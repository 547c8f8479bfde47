import { linearColour } from "../../../core/colour";

/** What each kind of moment looks like in the world. */
export const momentColours = {
  sprint: 0x3DF09A,
  kom: 0xFF5A7A,
  gold: 0xFFC83A,
  teal: 0x2DE0C8,
  violet: 0xB48BFF,
  sky: 0x8FE9FF,
  draft: 0x6FD3FF,
  pickup: 0xFFD23A,
  boost: 0xFFA23A,
  white: 0xFFFFFF,
} as const;

export const confettiPalette = [0xFFD23A, 0x2DE0C8, 0xFF4F8B, 0xFF8A1E, 0x8B6BFF, 0xFFFFFF, 0x4FB3FF, 0x9BE15D].map(linearColour);
export const rocketPalette = [0xFFD23A, 0xFF4F8B, 0x2DE0C8, 0x8B6BFF, 0xFF8A1E, 0x9BE15D, 0xFFFFFF];

/** Most particles of each layer, by quality level. */
export const particleCaps = [
  { confetti: 220, glow: 260, sky: 300, soft: 120, snow: 160 },
  { confetti: 420, glow: 520, sky: 600, soft: 220, snow: 380 },
  { confetti: 800, glow: 900, sky: 1100, soft: 360, snow: 800 },
] as const;

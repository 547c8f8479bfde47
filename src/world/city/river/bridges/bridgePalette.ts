/** Colours that the bridges share. */
export const bridgePalette = {
  chord: 0x8a9b90,
  truss: 0x6d7d73,
  stone: 0x9c907f,
  joint: 0x6a6155,
  trim: 0x7d7366,
  wet: 0x5c554c,
  trackDeck: 0x4c5052,
  trackBed: 0x6a625a,
  rail: 0x9a9590,
  railTop: 0xc4c2be,
  wire: 0x2e3133,
  darkSteel: 0x3d4245,
  path: 0xb3aa9a,
  pathTop: 0xa49a88,
  asphalt: 0x4a4c50,
  pavement: 0xa9a69e,
  line: 0xe8e8e2,
} as const;

/** Half of the width that bridges leave free for the road. Their own decks begin there. */
export const carriagewayHalfM = 6.3;

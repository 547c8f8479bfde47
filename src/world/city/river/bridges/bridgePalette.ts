/** Colours that the bridges share. */
export const bridgePalette = {
  chord: 0x8A9B90,
  truss: 0x6D7D73,
  stone: 0x9C907F,
  joint: 0x6A6155,
  trim: 0x7D7366,
  wet: 0x5C554C,
  trackDeck: 0x4C5052,
  trackBed: 0x6A625A,
  rail: 0x9A9590,
  railTop: 0xC4C2BE,
  wire: 0x2E3133,
  darkSteel: 0x3D4245,
  path: 0xB3AA9A,
  pathTop: 0xA49A88,
  asphalt: 0x4A4C50,
  pavement: 0xA9A69E,
  line: 0xE8E8E2,
} as const;

/** Half of the width that bridges leave free for the road. Their own decks begin there. */
export const carriagewayHalfM = 6.3;

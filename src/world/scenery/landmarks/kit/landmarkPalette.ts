import { stoneCellSpec } from "../../stone/stoneCells";

/** Colours that all landmarks share, so that they look like neighbours. */
export const landmarkPalette = {
  stone: 0xa39a8b,
  stoneLight: 0xc4baa8,
  stoneDark: 0x7d766c,
  stoneWarm: 0xb39c80,
  granite: 0x8f8c86,
  slate: 0x4d545c,
  roofRed: 0xa4503a,
  roofBrown: 0x6d4a35,
  copper: 0x5f9a86,
  wood: 0x8a5a36,
  woodDark: 0x5a3a24,
  woodGrey: 0x857b6e,
  plaster: 0xece4d4,
  white: 0xf2efe8,
  red: 0xb3362b,
  dark: 0x2a2522,
  iron: 0x3b3d40,
  gold: 0xd9b24c,
  sand: 0xb5633d,
  sandLight: 0xcf8a5a,
  snow: 0xf1f4f8,
  ice: 0xdbe9f2,
  /** Weathered by snow and sun. */
  timber: 0x94704c,
  /** Light of lamps behind panes. */
  warmLight: 0x8a5510,
} as const;

/**
 * Colours of harbour lights. Any lighter, they shine white at night: our tone mapping takes colour from what is bright.
 */
export const harbourLights = { red: 0x800000, green: 0x007000 } as const;

export const landmarkTiles = {
  rough: stoneCellSpec("STONE", 2.6),
  fine: stoneCellSpec("STONE", 1.6),
  plinth: stoneCellSpec("PLINTH", 2, 1.2),
  slate: stoneCellSpec("SLATE", 2.4),
  boards: stoneCellSpec("ROOF", 1.6, 2),
  plain: stoneCellSpec("PLAIN", 3),
  pave: stoneCellSpec("PAVE", 2.2),
  /** Natural rock: boulders, riprap, cliffs. */
  rock: stoneCellSpec("ROCK", 3.5),
  /** The same masonry as that of the road's own walls, which stand beside it. */
  rubble: stoneCellSpec("RUBBLE", 2),
} as const;

import { stoneCellSpec } from "../../stone/stoneCells";

/** What all landmarks share, so that they look like neighbours. */
export const landmarkPalette = {
  stone: 0xA39A8B, stoneLight: 0xC4BAA8, stoneDark: 0x7D766C, stoneWarm: 0xB39C80, granite: 0x8F8C86, slate: 0x4D545C, roofRed: 0xA4503A, roofBrown: 0x6D4A35,
  copper: 0x5F9A86, wood: 0x8A5A36, woodDark: 0x5A3A24, woodGrey: 0x857B6E, plaster: 0xECE4D4, white: 0xF2EFE8,
  red: 0xB3362B, dark: 0x2A2522, iron: 0x3B3D40, gold: 0xD9B24C, sand: 0xB5633D, sandLight: 0xCF8A5A, snow: 0xF1F4F8, ice: 0xDBE9F2,
  /** Weathered by snow and sun. */
  timber: 0x94704C,
  /** Light of lamps behind panes. */
  warmLight: 0x8A5510,
} as const;

/** Any lighter, they shine white at night: our tone mapping takes colour from what is bright. */
export const harbourLights = { red: 0x800000, green: 0x007000 } as const;

export const landmarkTiles = {
  rough: stoneCellSpec("STONE", 2.6),
  fine: stoneCellSpec("STONE", 1.6),
  plinth: stoneCellSpec("PLINTH", 2, 1.2),
  slate: stoneCellSpec("SLATE", 2.4),
  boards: stoneCellSpec("ROOF", 1.6, 2),
  plain: stoneCellSpec("PLAIN", 3),
  pave: stoneCellSpec("PAVE", 2.2),
  /** Grown rock: boulders, riprap, cliffs. */
  rock: stoneCellSpec("ROCK", 3.5),
  /** As the road's own walls, which stand beside it. */
  rubble: stoneCellSpec("RUBBLE", 2),
} as const;

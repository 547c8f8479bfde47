import { hexColour, linearColour, mixColours } from "../../../core/colour";

export const houseColours = {
  plinth: 0x8d877c,
  barnRed: 0xa8432e,
  frame: 0xf6f3ec,
  shutter: 0x3d6b4f,
  door: 0x6b4a32,
  barnTrim: 0xece3cf,
  barnDoor: 0x6e4630,
  chimney: 0x9a6b52,
  chimneyCap: 0x5c5a58,
  spire: 0x3f5f55,
  spireRod: 0xd4af37,
  clock: 0xf1efe8,
  glass: 0x9fb8cc,
  room: 0x50555a,
  curtain: 0xefe8da,
  gutter: 0x7c8184,
} as const;

const lichen = linearColour(0x5e564c);
/** Tiles carry lichen and dust: bare, their red would glow in the sun. */
export const oldTiles = (hex: number): number => hexColour(mixColours(linearColour(hex), lichen, 0.42));

const lime = linearColour(0xc4b498);
/** Stones at the edges of plaster have taken some of its lime: bare, red ones would shout. */
export const besidePlaster = (hex: number): number => hexColour(mixColours(linearColour(hex), lime, 0.5));

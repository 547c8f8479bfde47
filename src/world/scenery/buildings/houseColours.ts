import { hexColour, linearColour, mixColours } from "../../../core/colour";

export const houseColours = {
  plinth: 0x8D877C, barnRed: 0xA8432E, frame: 0xF6F3EC, shutter: 0x3D6B4F, door: 0x6B4A32, barnTrim: 0xECE3CF, barnDoor: 0x6E4630, chimney: 0x9A6B52, chimneyCap: 0x5C5A58,
  spire: 0x3F5F55, spireRod: 0xD4AF37, clock: 0xF1EFE8, glass: 0x9FB8CC, room: 0x50555A, curtain: 0xEFE8DA, gutter: 0x7C8184,
} as const;

const lichen = linearColour(0x5E564C);
/** Tiles carry lichen and dust: bare, their red would glow in the sun. */
export const oldTiles = (hex: number): number => hexColour(mixColours(linearColour(hex), lichen, 0.42));

const lime = linearColour(0xC4B498);
/** Stones at the edges of plaster have taken some of its lime: bare, red ones would shout. */
export const besidePlaster = (hex: number): number => hexColour(mixColours(linearColour(hex), lime, 0.5));

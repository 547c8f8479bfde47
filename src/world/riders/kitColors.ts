import { hexColour, linearColour, type LinearColour } from "../../core/colour";
import type { KitPattern, RiderLook } from "./looks";

export interface KitColors {
  jersey: number;
  accent: number;
  second: number;
  pattern: KitPattern;
  shorts: number;
  shortsAccent: number;
  helmet: number;
  helmetAccent: number;
  /** Frame of the glasses. */
  frame: number;
  lens: number;
  shoes: number;
  cleat: number;
  socks: number;
  gloves: number;
  hair: number;
}

/** How different two colours look, 0 to 3. */
export function colourDistance(a: number, b: number): number {
  const other = linearColour(b);
  return linearColour(a).reduce((sum, channel, i) => sum + Math.abs(channel - other[i]), 0);
}

export function lightness(colour: number): number {
  const channels = linearColour(colour);
  return (Math.max(...channels) + Math.min(...channels)) / 2;
}

export const darker = (colour: number, factor: number): number =>
  hexColour(linearColour(colour).map((channel) => channel * factor) as LinearColour);

/** Fills in what a look leaves open, so that everything can be told apart. */
export function kitLook(
  { jersey, accent, shorts, helmet, shoes }: RiderLook,
  given: Partial<KitColors> = {},
): KitColors {
  const isBright = lightness(helmet) > 0.6;
  return {
    jersey,
    accent,
    second: darker(jersey, 0.6),
    pattern: "plain",
    shorts,
    shortsAccent: accent,
    helmet,
    helmetAccent: colourDistance(helmet, accent) > 0.45 ? accent : isBright ? 0x24272c : 0xf2f2f2,
    frame: isBright ? 0x1d2024 : 0xf2f2f2,
    lens: accent,
    shoes,
    cleat: 0xc8342c,
    socks: 0xf2f2f2,
    gloves: 0x22252a,
    hair: 0x2e1d13,
    ...given,
  };
}

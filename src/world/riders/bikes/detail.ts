import { hexColour, linearColour, mixColours } from "../../../core/colour";
import { lightness } from "../kitColors";
import type { BikeLook } from "./bikeRecords";
import { palette } from "./bikeGeometry";

/** How finely a bike is built. */
export interface DetailSpec {
  lvl: 0 | 1 | 2;
  /** Whether it has brakes, cables, spokes and discs. */
  hi: boolean;
  /** Whether it has bolts, links and teeth as well. */
  hd: boolean;
  /**
   * Numbers of segments: around main tubes, along short and along bent ones, around a wheel and around small cylinders.
   */
  rad: number;
  ls: number;
  lc: number;
  wheel: number;
  cyl: number;
}

const specs: Readonly<Record<"low" | "medium" | "high", DetailSpec>> = {
  low: { lvl: 0, hi: false, hd: false, rad: 5, ls: 1, lc: 2, wheel: 20, cyl: 5 },
  medium: { lvl: 1, hi: true, hd: false, rad: 8, ls: 2, lc: 6, wheel: 32, cyl: 8 },
  high: { lvl: 2, hi: true, hd: true, rad: 16, ls: 6, lc: 14, wheel: 80, cyl: 16 },
};

export const detailSpec = (detail: string): DetailSpec =>
  detail === "high" || detail === "medium" ? specs[detail] : specs.low;

export const levelPick = <T>({ lvl }: DetailSpec, low: T, medium: T, high: T): T => [low, medium, high][lvl];

export interface BikeColours {
  frame: number;
  accent: number;
  tape: number;
  tan: boolean;
}

export function bikeColours({ color, accent, tape, tanWalls = false }: BikeLook): BikeColours {
  return {
    frame: color,
    accent: accent ?? (lightness(color) > 0.45 ? 0x16181c : 0xf2f2f2),
    tape: tape ?? 0x1b1c1f,
    tan: tanWalls,
  };
}

/** Colour of the letters on the rims. */
export const decalColour = ({ accent }: BikeColours): number =>
  lightness(accent) < 0.2 ? 0x3b3e44 : hexColour(mixColours(linearColour(accent), linearColour(palette.rim), 0.35));

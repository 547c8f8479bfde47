import { clamp } from "../../../core/numbers";
import { hudPalette, mixHex } from "../../kit/palette";

/** Colours of one layer of the landscape: its own, its lit and its dark side, and the haze in front of it. */
export interface ToneSet {
  base: string;
  lit: string;
  shade: string;
  haze: string;
}

export interface FlightPalette {
  sky: readonly (readonly [at: number, colour: string])[];
  stars: boolean;
  far: ToneSet;
  mid: ToneSet;
  hills: ToneSet;
  forest: ToneSet;
  ground: ToneSet;
  rock: ToneSet;
  storm: ToneSet;
  snow: string;
  /** Light on the crests. */
  rim: string;
  river: string;
  rockRim: string;
  grass: readonly [string, string];
  cloudLit: string;
  cloudShade: string;
  /** Red, green and blue, ready for `rgba()`. */
  beam: string;
}

const tones = (base: string, lit: string, shade: string, haze = base): ToneSet => ({ base, lit, shade, haze });

export const flightDayPalette: FlightPalette = {
  sky: [
    [0, "#4f63a8"],
    [0.42, "#b3839f"],
    [0.75, "#f39a72"],
    [1, "#ffd08e"],
  ],
  stars: false,
  far: tones("#8f74a0", "#f2a07e", "#62609a", "#f8bc92"),
  mid: tones("#80709a", "#e79a7c", "#54527e", "#f3ad8a"),
  hills: tones("#6f8f58", "#c3bf63", "#3f6247", "#e5ac84"),
  forest: tones("#3f6a45", "#7aa04e", "#294c38", "#b79a7a"),
  ground: tones("#5e8a4a", "#a6b65a", "#3c6040", "#c9a77c"),
  rock: tones("#6c6474", "#c99a86", "#3f3a4c"),
  storm: tones("#2b2544", "#5d5283", "#0f0b1d"),
  snow: "#ffe2cc",
  rim: "rgba(255,226,180,0.75)",
  river: "#b4dbe0",
  rockRim: "rgba(255,200,150,0.55)",
  grass: ["#7fa64a", "#4e7a3c"],
  cloudLit: "#ffe9d2",
  cloudShade: "#d9a0a0",
  beam: "255,214,150",
};

export const flightNightPalette: FlightPalette = {
  sky: [
    [0, "#05080e"],
    [0.38, "#0e1116"],
    [0.72, "#10233a"],
    [1, "#16404e"],
  ],
  stars: true,
  far: tones("#20354f", "#4f7295", "#111d30", "#1a3a50"),
  mid: tones("#152739", "#2f526c", "#0a1524", "#123044"),
  hills: tones("#13303a", "#26585e", "#0a1a24", "#143444"),
  forest: tones("#0c2028", "#1b4244", "#06121a", "#102a36"),
  ground: tones("#0f2329", "#1d4446", "#081419"),
  rock: tones("#1a2632", "#3a5468", "#0b1219"),
  storm: tones("#262142", "#5a5296", "#0a0817"),
  snow: "#9fb8d2",
  rim: "rgba(170,215,240,0.4)",
  river: "#1c6a70",
  rockRim: "rgba(45,212,191,0.55)",
  grass: ["#1f6b5e", "#124038"],
  cloudLit: "#3a5272",
  cloudShade: "#141f30",
  beam: "45,212,191",
};

export const flightPalette = (dark: boolean): FlightPalette => (dark ? flightNightPalette : flightDayPalette);

/** Colour of a layer in a given light, from its dark side at 0 to its lit one at 1. */
export function layerColour({ shade, base, lit }: Pick<ToneSet, "shade" | "base" | "lit">, light: number): string {
  const t = clamp(light, 0, 1);
  return t < 0.5 ? mixHex(shade, base, 2 * t) : mixHex(base, lit, 2 * t - 1);
}

export const flightGold = "#ffc36b";
/** Colour that only storms and the warnings of them have. */
export const dangerColour = "#f4ff3a";
export const flightCoral = "#ff8a5c";

/** Colours by the level of the multiplier. */
const comboColours = [
  hudPalette.tealHi,
  hudPalette.tealHi,
  hudPalette.teal,
  flightGold,
  flightCoral,
  hudPalette.violet,
] as const;
export const flightComboColour = (level: number): string => comboColours[clamp(level, 0, 5)];

import { clamp } from "../../../../core/numbers";
import { mixHex } from "../../../kit/palette";

/** Something lit from one side. */
export interface Tones {
  base: string;
  lit: string;
  shade: string;
}

export interface RangeTones extends Tones {
  /** Colour of the haze in front of the mountains, and its opacity at their tops and at their foot. */
  haze: string;
  hazeTop: number;
  hazeBot: number;
  /** Colour of edges that face the sun. */
  rim: string;
}

export interface SprintPalette {
  sky: readonly (readonly [at: number, colour: string])[];
  disc: string;
  discLit: string;
  glow: string;
  cloudTop: string;
  cloudBot: string;
  cloudAlpha: number;
  far: RangeTones;
  mid: RangeTones;
  near: RangeTones;
  tree: Tones & { trunk: string };
  grass: readonly [far: string, mid: string, near: string];
  /** Tints of the facets that are laid over the grass. */
  facets: readonly string[];
  road: readonly [far: string, mid: string, near: string];
  shoulder: string;
  line: string;
  dash: string;
  haze: string;
  rock: Tones & { rim: string };
  tuft: readonly [string, string, string];
  arch: string;
  archCore: string;
  shadow: string;
  post: string;
}

const range = (
  base: string,
  lit: string,
  shade: string,
  haze: string,
  hazeTop: number,
  hazeBot: number,
  rim: string,
): RangeTones => ({ base, lit, shade, haze, hazeTop, hazeBot, rim });
const tree = (lit: string, shade: string, trunk: string) => ({ base: mixHex(shade, lit, 0.5), lit, shade, trunk });

const evening: SprintPalette = {
  sky: [
    [0, "#c9707c"],
    [0.4, "#ec8a6c"],
    [0.78, "#ffad74"],
    [1, "#ffd29a"],
  ],
  disc: "#fff3d2",
  discLit: "#ffffff",
  glow: "#ffc36b",
  cloudTop: "#f09a8a",
  cloudBot: "#ffd59c",
  cloudAlpha: 0.85,
  far: range("#8a7aa6", "#d9998c", "#666598", "#f6b08c", 0.18, 0.78, "#ffd6aa"),
  mid: range("#6c7598", "#c88c7c", "#4f5a86", "#f2a888", 0.1, 0.62, "#ffc890"),
  near: range("#6f9448", "#b5be58", "#45703e", "#ecb47c", 0.08, 0.5, "#f2dc7c"),
  tree: tree("#6f9a44", "#3c6438", "#5a4636"),
  grass: ["#b9ad6a", "#86a64a", "#4f7d34"],
  facets: ["rgba(255,236,150,0.16)", "rgba(255,246,190,0.07)", "rgba(30,70,25,0.10)", "rgba(25,55,30,0.20)"],
  road: ["#9a7c84", "#5a5060", "#2e2b37"],
  shoulder: "#8d7c6c",
  line: "#f4f5f7",
  dash: "rgba(244,245,247,0.8)",
  haze: "#f6b08a",
  rock: { lit: "#ecc8b0", base: "#b49692", shade: "#6f5f76", rim: "#ffe2c2" },
  tuft: ["#5d8c36", "#9fbc48", "#e8d46c"],
  arch: "#2dd4bf",
  archCore: "#d9fff8",
  shadow: "rgba(46,24,56,0.32)",
  post: "#f4f5f7",
};

const night: SprintPalette = {
  sky: [
    [0, "#0b0e14"],
    [0.5, "#121a26"],
    [0.85, "#16303a"],
    [1, "#1f4048"],
  ],
  disc: "#efe3c2",
  discLit: "#fff6dc",
  glow: "#bfeee4",
  cloudTop: "#18202e",
  cloudBot: "#2a4a58",
  cloudAlpha: 0.7,
  far: range("#1d2840", "#2f4c68", "#141b2e", "#1d3a44", 0.12, 0.6, "#4fc9bb"),
  mid: range("#17223a", "#24425a", "#0f1727", "#1a3340", 0.08, 0.48, "#2fbfae"),
  near: range("#123029", "#1e4b42", "#0b1e1d", "#183a3e", 0.05, 0.38, "#2dd4bf"),
  tree: tree("#1d4a40", "#0c2220", "#191a22"),
  grass: ["#1c3a3c", "#153330", "#0d2420"],
  facets: ["rgba(80,220,200,0.06)", "rgba(120,240,220,0.03)", "rgba(0,0,0,0.12)", "rgba(0,10,10,0.22)"],
  road: ["#26343e", "#1a222c", "#11151c"],
  shoulder: "#28303a",
  line: "#cfd8e0",
  dash: "rgba(207,216,224,0.65)",
  haze: "#1e3e46",
  rock: { lit: "#4f6c82", base: "#32455a", shade: "#1a2335", rim: "#5fe3d2" },
  tuft: ["#0f3a30", "#1c5a48", "#3bb8a0"],
  arch: "#2dd4bf",
  archCore: "#e6fffb",
  shadow: "rgba(0,0,0,0.38)",
  post: "#cfd8e0",
};

export const sprintPalette = (dark: boolean): SprintPalette => (dark ? night : evening);

/** Colour in a given light, from the shade (0) over the plain colour to the light (1). */
export function toneAt({ base, lit, shade }: Tones, light: number): string {
  const v = clamp(light, 0, 1);
  return v < 0.5 ? mixHex(shade, base, 2 * v) : mixHex(base, lit, 2 * v - 1);
}

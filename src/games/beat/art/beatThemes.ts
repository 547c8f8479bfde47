import { mixHex } from "../../kit/palette";

export interface BeatTheme {
  sky: readonly (readonly [at: number, colour: string])[];
  stars: number;
  /** Mountains, from far to near. */
  ranges: readonly [string, string, string];
  /** Colour of faces that are turned to the sun. */
  light: string;
  haze: string;
  groundFar: string;
  groundNear: string;
  roadFar: string;
  roadNear: string;
  beam: string;
  beamA: number;
  glow: string;
  vignette: number;
  grid: string;
  grid2: string;
  /** Colours of the sun, from top to bottom. */
  sun: readonly [string, string, string, string];
  halo: string;
  rider: string;
}

const night: BeatTheme = {
  sky: [
    [0, "#05030d"],
    [0.35, "#140a2e"],
    [0.7, "#3a1055"],
    [1, "#a3226e"],
  ],
  stars: 120,
  ranges: ["#2a0f4a", "#1c0b36", "#120824"],
  light: "#ff4fd8",
  haze: "#5a1a6e",
  groundFar: "#1a0b33",
  groundNear: "#07040f",
  roadFar: "#1d1236",
  roadNear: "#05030b",
  beam: "#ff4fd8",
  beamA: 0.1,
  glow: "#ff3d9a",
  vignette: 0.55,
  grid: "#ff4fd8",
  grid2: "#2de2ff",
  sun: ["#fff3a8", "#ffc36b", "#ff5a8a", "#c21a9a"],
  halo: "#ff5aa0",
  rider: "#0b0618",
};

const day: BeatTheme = {
  sky: [
    [0, "#4f63d6"],
    [0.42, "#9a7fe6"],
    [0.75, "#ff9fc6"],
    [1, "#ffd9a8"],
  ],
  stars: 0,
  ranges: ["#9b7fe0", "#7556c8", "#53389f"],
  light: "#fff0fb",
  haze: "#ffb3d6",
  groundFar: "#6e4fb8",
  groundNear: "#2a1960",
  roadFar: "#3b2a78",
  roadNear: "#120b2e",
  beam: "#ffffff",
  beamA: 0.16,
  glow: "#ffb07a",
  vignette: 0.22,
  grid: "#ffe3f6",
  grid2: "#7af0ff",
  sun: ["#fffbe0", "#ffe08a", "#ff9a7a", "#ff4f9a"],
  halo: "#ffd08a",
  rider: "#1c0f3d",
};

const feverNight: BeatTheme = {
  sky: [
    [0, "#010a14"],
    [0.35, "#03283f"],
    [0.7, "#06645f"],
    [1, "#3fd08a"],
  ],
  stars: 120,
  ranges: ["#0b4a4c", "#07343a", "#042228"],
  light: "#8ff36b",
  haze: "#127a66",
  groundFar: "#052c30",
  groundNear: "#020b10",
  roadFar: "#0a2a33",
  roadNear: "#02070a",
  beam: "#8ff36b",
  beamA: 0.12,
  glow: "#4fe08a",
  vignette: 0.55,
  grid: "#2dd4bf",
  grid2: "#8ff36b",
  sun: ["#ffffe0", "#f2ff8a", "#8ff36b", "#12a38a"],
  halo: "#a8f36b",
  rider: "#01100f",
};

const feverDay: BeatTheme = {
  sky: [
    [0, "#0a7fb0"],
    [0.42, "#22bcb4"],
    [0.75, "#9be89a"],
    [1, "#fff3a0"],
  ],
  stars: 0,
  ranges: ["#49b8a8", "#1f8f8c", "#0f6670"],
  light: "#f4ffd8",
  haze: "#b8f0a8",
  groundFar: "#1f8a80",
  groundNear: "#07353f",
  roadFar: "#17505a",
  roadNear: "#051c24",
  beam: "#ffffff",
  beamA: 0.18,
  glow: "#e8ff8a",
  vignette: 0.22,
  grid: "#eaffd8",
  grid2: "#ffe14a",
  sun: ["#fffff0", "#fff58a", "#ffd24a", "#ff9a3a"],
  halo: "#fff08a",
  rider: "#032a2c",
};

export const beatTheme = (dark: boolean): BeatTheme => (dark ? night : day);
/** Colours of the whole world during the fever, the time of double points. */
export const feverTheme = (dark: boolean): BeatTheme => (dark ? feverNight : feverDay);

export const beatColours = {
  orange: "#ff5a2e",
  coral: "#ff8a5c",
  gold: "#ffc36b",
  teal: "#2dd4bf",
  tealHi: "#8ff3e3",
  off: "#f4f5f7",
  magenta: "#ff4fd8",
  salmon: "#ff8d84",
  panel: "rgba(14,10,28,0.72)",
} as const;

export const laneColours = [beatColours.teal, beatColours.coral, beatColours.gold, beatColours.orange] as const;
export const stageColours = [beatColours.teal, beatColours.gold, beatColours.coral, beatColours.magenta] as const;
export const feverRainbow = [
  "#2de2ff",
  "#2dd4bf",
  "#8ff36b",
  "#ffe14a",
  "#ffc36b",
  "#ff8a5c",
  "#ff4f7b",
  "#ff4fd8",
  "#b46bff",
] as const;

export const rainbowAt = (time: number): string => feverRainbow[Math.floor(6 * time) % feverRainbow.length];
/**
 * Colour in which the road, the sun and numbers shine: it follows the multiplier, and runs through all colours during
 * the fever.
 */
export const beatMultiplierColour = (multiplier: number, inFever: boolean, time: number): string =>
  inFever ? rainbowAt(time) : stageColours[multiplier - 1];

const readable = new Map(
  [...stageColours, ...feverRainbow].map((colour) => [colour as string, mixHex(colour, "#ffffff", 0.35)]),
);
/** A lighter shade of an accent colour, in which numbers are easier to read. */
export const lighterAccent = (accent: string): string => readable.get(accent) ?? accent;

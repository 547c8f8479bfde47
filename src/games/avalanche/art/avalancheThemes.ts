import { hudPalette } from "../../kit/palette";

/**
 * Colours of a range of mountains: faces in the sun and in the shade, the haze in front of them, and the sunlit rim of
 * their ridge.
 */
export interface RangeColours {
  rockLit: string;
  rockShade: string;
  snowLit: string;
  snowShade: string;
  haze: string;
  rim: string;
}
export interface PineColours {
  trunk: string;
  shade: string;
  lit: string;
  snowLit: string;
  snowShade: string;
  haze: string;
}
/** Four shades of a colour, from light to dark. */
export type FourShades = readonly [string, string, string, string];

export interface AvalancheTheme {
  /** Colours of the sky, from the top down to the horizon. */
  sky: readonly (readonly [at: number, colour: string])[];
  glow: string;
  /** Colour of the sun's disc; none at night. */
  sunCore?: string;
  stars: number;
  cloudLit: string;
  cloudShade: string;
  cloudAlpha: number;
  far: RangeColours;
  mid: RangeColours;
  hill: RangeColours;
  bank: RangeColours;
  pine: PineColours;
  slopeTop: string;
  slopeMid: string;
  slopeDeep: string;
  slopeLit: string;
  slopeShade: string;
  sparkle: string;
  road: string;
  edge: string;
  edgeLow: string;
  rock: FourShades;
  wood: readonly [top: string, middle: string, bottom: string, end: string, heart: string];
  wall: readonly [shade: string, lit: string];
  stone: readonly [face: string, joint: string];
  /** The avalanche, its haze and its glow. */
  av: FourShades;
  avHaze: string;
  avGlow: string;
}

const sameSnow = (lit: string, shade: string, haze: string, rim: string): RangeColours => ({
  rockLit: lit,
  rockShade: shade,
  snowLit: lit,
  snowShade: shade,
  haze,
  rim,
});

const day: AvalancheTheme = {
  sky: [
    [0, "#4f5d97"],
    [0.3, "#8a78a6"],
    [0.6, "#e48a7c"],
    [0.82, "#ffa874"],
    [1, "#ffd39a"],
  ],
  glow: "#ffc36b",
  sunCore: "#fff3d6",
  stars: 0,
  cloudLit: "#ffd2a0",
  cloudShade: "#c98a98",
  cloudAlpha: 0.85,
  far: {
    rockLit: "#e2b2b0",
    rockShade: "#8c8fc4",
    snowLit: "#ffe6d2",
    snowShade: "#b7b9e3",
    haze: "#f2b7a2",
    rim: "rgba(255,222,170,0.9)",
  },
  mid: {
    rockLit: "#c99a9c",
    rockShade: "#5d6aa6",
    snowLit: "#fff0e2",
    snowShade: "#a9b6e0",
    haze: "#d9a6aa",
    rim: "rgba(255,206,150,0.95)",
  },
  hill: sameSnow("#fbeee6", "#b8c4e6", "#dcc2cc", "rgba(255,240,220,0.9)"),
  bank: sameSnow("#eef1fa", "#9fb0d8", "#8a9cc8", "rgba(255,244,230,0.95)"),
  pine: {
    trunk: "#4a3a3a",
    shade: "#1f3f4f",
    lit: "#3f6f62",
    snowLit: "#fff3e6",
    snowShade: "#bccbe8",
    haze: "#cdb9cc",
  },
  slopeTop: "#fbf3ec",
  slopeMid: "#dfe6f5",
  slopeDeep: "#a3b3da",
  slopeLit: "#fff0e0",
  slopeShade: "#8fa1d0",
  sparkle: "rgba(255,250,240,0.95)",
  road: "#3a3c52",
  edge: "#f4f5f7",
  edgeLow: "rgba(244,245,247,0.45)",
  rock: ["#d8b4a6", "#a1909c", "#6f6b86", "#57566f"],
  wood: ["#b98a62", "#8a5a3c", "#5e3a28", "#e2b07e", "#a8724a"],
  wall: ["#6b4a3d", "#a8714e"],
  stone: ["#a497ad", "#786c88"],
  av: ["#ffffff", "#f1f4fb", "#d5dcef", "#a3afd3"],
  avHaze: "#dee6f6",
  avGlow: "#fff4e8",
};

const night: AvalancheTheme = {
  sky: [
    [0, "#0b0e14"],
    [0.4, "#141824"],
    [0.72, "#1f2645"],
    [0.9, "#3a3460"],
    [1, "#5a3c5c"],
  ],
  glow: "#ff8a5c",
  stars: 260,
  cloudLit: "#3b3f66",
  cloudShade: "#1c2140",
  cloudAlpha: 0.35,
  far: {
    rockLit: "#5a5a8a",
    rockShade: "#2f3762",
    snowLit: "#9aa2d4",
    snowShade: "#4b5486",
    haze: "#3a3460",
    rim: "rgba(255,160,120,0.55)",
  },
  mid: {
    rockLit: "#3f4474",
    rockShade: "#1f2649",
    snowLit: "#b5bfe8",
    snowShade: "#46518a",
    haze: "#2a2d52",
    rim: "rgba(255,170,130,0.6)",
  },
  hill: sameSnow("#7f8bc0", "#3d4778", "#262c50", "rgba(200,215,255,0.55)"),
  bank: sameSnow("#8e9bd0", "#2c3563", "#1a2042", "rgba(200,215,255,0.7)"),
  pine: {
    trunk: "#1d1820",
    shade: "#0d1d2a",
    lit: "#1d3a44",
    snowLit: "#c3cdf0",
    snowShade: "#5b6797",
    haze: "#262c50",
  },
  slopeTop: "#c5cdec",
  slopeMid: "#7d89bf",
  slopeDeep: "#283160",
  slopeLit: "#dfe5ff",
  slopeShade: "#4a558a",
  sparkle: "rgba(220,232,255,0.9)",
  road: "#1e2133",
  edge: "#dfe6ff",
  edgeLow: "rgba(223,230,255,0.35)",
  rock: ["#8a8fb8", "#5d6390", "#40466c", "#2e3354"],
  wood: ["#7a5a46", "#5a3c2c", "#3a261c", "#a07c5c", "#6e4c36"],
  wall: ["#3a2a2a", "#5e4034"],
  stone: ["#3a3f66", "#262a4a"],
  av: ["#f4f6ff", "#d3dbf4", "#a6b2de", "#7783b8"],
  avHaze: "#a0aedc",
  avGlow: "#bee6ff",
};

export const avalancheTheme = (dark: boolean): AvalancheTheme => (dark ? night : day);

/** Shades of the avalanche while it is frozen. */
export const avalancheIce: FourShades = ["#ffffff", "#dff7ff", "#a6def0", "#74bfd8"];

const riderDay = {
  jersey: hudPalette.orange,
  jerseyShade: "#c23c18",
  jerseyLit: "#ffd0b4",
  shorts: "#1c2232",
  frame: "#27304a",
  frameLit: "#9fb4dc",
  helmet: hudPalette.teal,
  helmetLit: "#e4fffa",
  skin: "#e2a77f",
  skinShade: "#b47a5a",
  tire: "#141821",
  rim: "#b4bdcc",
  rimLight: "rgba(255,222,170,1)",
};
export type RiderColours = Readonly<Record<keyof typeof riderDay, string>>;

const riderNight: RiderColours = {
  ...riderDay,
  jerseyShade: "#a8331a",
  frameLit: "#7f93c4",
  skin: "#c9937a",
  skinShade: "#8f6250",
  rimLight: "rgba(190,210,255,0.9)",
};

export const avalancheRiderColours = (dark: boolean): RiderColours => (dark ? riderNight : riderDay);

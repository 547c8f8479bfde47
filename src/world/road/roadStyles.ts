import type { Side, ThemeId } from "../records";

export type RoadStyleId = "land" | "berg" | "winter" | "kueste" | "wueste" | "wein" | "radweg" | "stadt" | "verbinder";

/** How a road looks. Colours are 0xRRGGBB, all other numbers but `besideM` 0 to 1. */
export interface RoadStyle {
  id: RoadStyleId;
  tint: number;
  grain: number;
  wear: number;
  patches: number;
  cracks: number;
  /** How wet the road is even without rain, most in the wheel tracks. */
  wet: number;
  /** Colour of the dust that is blown in from the edges. */
  dust: number;
  dustAmt: number;
  paintWear: number;
  lines: readonly StyleLine[];
  shoulder: "gravel" | "snow" | "sand" | "curb";
  delineators: boolean;
  /** How high trees, houses or land usually rise beside the road, in metres: wet roads mirror them. */
  besideM: number;
}

/** A painted line, in metres. */
export interface StyleLine {
  /** Distance of the line's middle from that of the road, positive to the right. */
  lat: number;
  width: number;
  /** Length of a dash in metres; 0 for a solid line. */
  dash: number;
  gap: number;
  color: number;
  edge?: Side;
  solidInCurves?: boolean;
}

const white = 0xf1f1ec;

const edgeLines = (width: number, inset: number): StyleLine[] =>
  ([-1, 1] as const).map((edge) => ({
    lat: edge * (4.6 - inset - width / 2),
    width,
    dash: 0,
    gap: 0,
    color: white,
    edge,
  }));

/** The paint's mask texture has gaps twice as long as its dashes. */
const centreLine = (dash: number, width = 0.12, solidInCurves = true): StyleLine => ({
  lat: 0,
  width,
  dash,
  gap: 2 * dash,
  color: white,
  solidInCurves,
});

const roadStyles: Readonly<Record<RoadStyleId, RoadStyle>> = {
  land: {
    id: "land",
    tint: 0x55575c,
    grain: 0.85,
    wear: 0.7,
    patches: 0.55,
    cracks: 0.5,
    wet: 0,
    dust: 0x8a7f6a,
    dustAmt: 0.25,
    paintWear: 0.25,
    besideM: 8,
    shoulder: "gravel",
    delineators: true,
    lines: [centreLine(6), ...edgeLines(0.15, 0.3)],
  },
  berg: {
    id: "berg",
    tint: 0x4c4d51,
    grain: 1,
    wear: 0.55,
    patches: 0.85,
    cracks: 0.85,
    wet: 0,
    dust: 0x8c8a84,
    dustAmt: 0.3,
    paintWear: 0.4,
    besideM: 11,
    shoulder: "gravel",
    delineators: true,
    lines: [centreLine(4), ...edgeLines(0.12, 0.25)],
  },
  winter: {
    id: "winter",
    tint: 0x4e5055,
    grain: 0.9,
    wear: 0.6,
    patches: 0.7,
    cracks: 0.7,
    wet: 0.3,
    dust: 0xc9ccd0,
    dustAmt: 0.55,
    paintWear: 0.55,
    besideM: 10,
    shoulder: "snow",
    delineators: true,
    lines: [centreLine(4), ...edgeLines(0.12, 0.25)],
  },
  kueste: {
    id: "kueste",
    tint: 0x5f6064,
    grain: 0.8,
    wear: 0.5,
    patches: 0.4,
    cracks: 0.45,
    wet: 0,
    dust: 0xcdbb92,
    dustAmt: 0.5,
    paintWear: 0.35,
    besideM: 4,
    shoulder: "sand",
    delineators: true,
    lines: [centreLine(6), ...edgeLines(0.15, 0.3)],
  },
  wueste: {
    id: "wueste",
    tint: 0x5e5450,
    grain: 0.9,
    wear: 0.45,
    patches: 0.45,
    cracks: 0.75,
    wet: 0,
    dust: 0xb07a55,
    dustAmt: 0.5,
    paintWear: 0.35,
    besideM: 2,
    shoulder: "sand",
    delineators: false,
    lines: [
      { lat: -0.11, width: 0.1, dash: 0, gap: 0, color: 0xf0c23a },
      { lat: 0.11, width: 0.1, dash: 0, gap: 0, color: 0xf0c23a },
      ...edgeLines(0.12, 0.35),
    ],
  },
  wein: {
    id: "wein",
    tint: 0x5b5a5a,
    grain: 0.85,
    wear: 0.5,
    patches: 0.8,
    cracks: 0.6,
    wet: 0,
    dust: 0x9c8a6c,
    dustAmt: 0.35,
    paintWear: 0.45,
    besideM: 4,
    shoulder: "gravel",
    delineators: true,
    lines: edgeLines(0.1, 0.35),
  },
  radweg: {
    id: "radweg",
    tint: 0x5c5e63,
    grain: 0.7,
    wear: 0.3,
    patches: 0.3,
    cracks: 0.3,
    wet: 0,
    dust: 0x9a9078,
    dustAmt: 0.25,
    paintWear: 0.2,
    besideM: 7,
    shoulder: "gravel",
    delineators: false,
    lines: [centreLine(1, 0.1, false)],
  },
  stadt: {
    id: "stadt",
    tint: 0x515359,
    grain: 0.85,
    wear: 0.75,
    patches: 0.75,
    cracks: 0.45,
    wet: 0,
    dust: 0x8a8781,
    dustAmt: 0.2,
    paintWear: 0.3,
    besideM: 12,
    shoulder: "curb",
    delineators: false,
    lines: [centreLine(3)],
  },
  verbinder: {
    id: "verbinder",
    tint: 0x56585d,
    grain: 0.9,
    wear: 0.5,
    patches: 0.6,
    cracks: 0.6,
    wet: 0,
    dust: 0x8a7f6a,
    dustAmt: 0.3,
    paintWear: 0.3,
    besideM: 7,
    shoulder: "gravel",
    delineators: false,
    lines: [],
  },
};

const themeRoadStyle: Readonly<Record<ThemeId, RoadStyleId>> = {
  lake: "radweg",
  hills: "land",
  farmland: "land",
  alpine: "berg",
  winter: "winter",
  coast: "kueste",
  canyon: "wueste",
  vineyard: "wein",
};

export function roadStyle(id: RoadStyleId): RoadStyle {
  return roadStyles[id];
}

export function roadStyleFor(theme: ThemeId, isCity: boolean): RoadStyle {
  return roadStyles[isCity ? "stadt" : themeRoadStyle[theme]];
}

import { formatNumber } from "../../../i18n/format";
import { translateFormat } from "../../../i18n/translate";
import { NumberText } from "../../kit/numberText";
import { hudPalette } from "../../kit/palette";
import type { Sprite } from "../../kit/sprites";
import { hudUnit } from "../../kit/text";
import { racerName } from "../opponents";
import { newPhotoFinish, type PhotoFinish } from "./photoFinish";

const [metres, watts] = [(value: number) => `${value} m`, (value: number) => `${value} W`];
const tenths = (value: number) => `${formatNumber(value / 10, 1)} s`;

const newTexts = () => ({
  heat: new NumberText((heat) => translateFormat("Lauf {n} von {m}", { n: Math.floor(heat / 100), m: heat % 100 })),
  toGo: new NumberText(metres),
  place: new NumberText((place) => `${place}.`),
  score: new NumberText(String),
  speed: new NumberText(String),
  power: new NumberText(watts),
  gear: new NumberText(String),
  cadence: new NumberText(String),
  /** Tenths of a second to the nearest rival. */
  gap: new NumberText(tenths),
  behind: new NumberText((id) => translateFormat("hinter {name}", { name: racerName(id) })),
  before: new NumberText((id) => translateFormat("vor {name}", { name: racerName(id) })),
});

export interface ResultRow {
  id: number;
  place: string;
  name: string;
  time: string;
}

/**
 * Colours for racers ahead of the rider and behind them. With an arrow, they tell which is which everywhere; there is
 * never a plus or minus.
 */
export const gapColours = { ahead: "#ff9a8a", behind: hudPalette.good } as const;

/** What the display remembers from frame to frame. */
export interface SprintDisplay {
  /** Unit in layout pixels, for all sizes. */
  u: number;
  w: number;
  h: number;
  time: number;
  calm: boolean;
  /** Whether the screen is so narrow that the bar at the top takes its whole width, and the board stands below it. */
  isNarrow: boolean;
  /** Upper edge of the speed panel. Above it stands what to press. */
  speedTop: number;
  readonly texts: ReturnType<typeof newTexts>;
  /**
   * Racers who are still riding but not to be seen: behind the camera or beside the picture. Whoever draws the racers
   * fills it before each display, which empties it.
   */
  readonly hidden: number[];
  /** Photo of the finish. `takePhoto` starts a new one when the rider crosses the line. */
  readonly photo: PhotoFinish;
  /** How much of the instruments shows, 0 to 1. They fade once the rider is over the line. */
  riding: number;
  /** Seconds for which the results of the last heat have been showing. */
  resultsS: number;
  rows: readonly ResultRow[];
  /** Pictures of the start lights, by colour. */
  lamps: readonly (Sprite | null)[];
  lampSize: number;
}

export const createSprintDisplay = (): SprintDisplay => ({
  u: 20,
  w: 1280,
  h: 720,
  time: 0,
  calm: false,
  isNarrow: false,
  speedTop: 0,
  texts: newTexts(),
  hidden: [],
  photo: newPhotoFinish(),
  riding: 1,
  resultsS: 0,
  rows: [],
  lamps: [],
  lampSize: 0,
});

/** Rounds to whole pixels: fractions would be garbage in each call, and blur the edges of panels. */
export const px = Math.round;
/** Size of a text in whole pixels, never so small that it can't be read on a bike. */
export const atLeast = (size: number): number => px(Math.max(11, size));

/** Unit of the display and of texts over the road, in layout pixels. */
export const sprintUnit = (w: number, h: number): number => hudUnit(w, h) * (w < 600 ? 1.2 : 1);

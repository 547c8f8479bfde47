import { formatElapsed, formatNumber } from "../../../i18n/format";
import { translateFormat } from "../../../i18n/translate";
import { NumberText } from "../../kit/numberText";
import { hudFont } from "../../kit/text";
import type { FlightLayout } from "../flightLayout";

const watts = (value: number) => `${value} W`;

/**
 * Place and font of a text that doesn't move. As arguments of calls, fractional coordinates would leave garbage in each
 * frame.
 */
export interface Spot {
  x: number;
  y: number;
  font: string;
  align: CanvasTextAlign;
}

const spotNames = [
  "score",
  "manyPoints",
  "points",
  "row",
  "factor",
  "timeLabel",
  "time",
  "firstShield",
  "secondShield",
  "key",
  "shield",
  "power",
  "manyWatts",
  "watt",
] as const;

/** Place of a panel in whole pixels: edges look sharp, and integers need no memory on the heap. */
export interface Panel {
  x: number;
  y: number;
  w: number;
  h: number;
  r: number;
}

const panelNames = ["score", "time", "shield", "power"] as const;

export const hudMargin = (a: number) => 1.2 * a;
const timeWidth = (a: number) => 8.5 * a;
/** Width of the panel with the score. On the narrowest screens it makes room for the time. */
const scoreWidth = ({ w, hu: a }: FlightLayout) => Math.min(11 * a, w - 2 * hudMargin(a) - 9 * a);

export interface FlightHud {
  layout: FlightLayout | null;
  panels: Record<(typeof panelNames)[number], Panel>;
  spots: Record<(typeof spotNames)[number], Spot>;
  /** Unit that the fonts were made for. */
  a: number;
  label: string;
  strong: string;
  warning: string;
  ring: string;
  /** Where the watts to ride stand; `half` is 0 when they don't. */
  wayPill: { x: number; y: number; half: number };
  score: NumberText;
  factor: NumberText;
  row: NumberText;
  time: NumberText;
  power: NumberText;
  ringPower: NumberText;
  top: NumberText;
  bottom: NumberText;
}

export const createFlightHud = (): FlightHud => ({
  layout: null,
  spots: Object.fromEntries(
    spotNames.map((name) => [name, { x: 0, y: 0, font: "", align: "left" }]),
  ) as FlightHud["spots"],
  panels: Object.fromEntries(panelNames.map((name) => [name, { x: 0, y: 0, w: 0, h: 0, r: 0 }])) as FlightHud["panels"],
  a: 0,
  label: "",
  strong: "",
  warning: "",
  ring: "",
  wayPill: { x: 0, y: 0, half: 0 },
  score: new NumberText(formatNumber),
  factor: new NumberText((level) => `x${level}`),
  row: new NumberText((n) => translateFormat("{n} in Folge", { n })),
  time: new NumberText(formatElapsed),
  power: new NumberText(String),
  ringPower: new NumberText(watts),
  top: new NumberText(watts),
  bottom: new NumberText(watts),
});

export function fitHud(hud: FlightHud, layout: FlightLayout): void {
  if (hud.layout === layout) return;
  const { hu: a, w, h, hudTop } = layout;
  const [label, strong, value, many] = [
    hudFont(0.95 * a, 700),
    hudFont(1.15 * a, 800),
    hudFont(2.1 * a, 800),
    hudFont(1.6 * a, 800),
  ];
  Object.assign(hud, {
    layout,
    a,
    label,
    strong,
    warning: hudFont(Math.min(1.8 * a, w / 23), 900),
    ring: hudFont(2 * a, 800),
  });
  const left = hudMargin(a) + 0.8 * a;
  const scoreRight = hudMargin(a) + scoreWidth(layout) - 0.8 * a;
  const timeX = w - hudMargin(a) - timeWidth(a);
  const powerX = w - hudMargin(a) - 9 * a;
  const powerY = h - hudMargin(a) - 0.85 * a;
  const set = (name: keyof FlightHud["spots"], x: number, y: number, font: string, align: CanvasTextAlign = "left") => {
    hud.spots[name] = { x, y, font, align };
  };
  const place = (name: keyof FlightHud["panels"], x: number, y: number, width: number, height: number) => {
    hud.panels[name] = {
      x: Math.round(x),
      y: Math.round(y),
      w: Math.round(width),
      h: Math.round(height),
      r: Math.round(0.9 * a),
    };
  };
  place("score", hudMargin(a), hudTop, scoreWidth(layout), 4.6 * a);
  place("time", timeX, hudTop, timeWidth(a), 4.6 * a);
  place("shield", timeX + 1.1 * a, hudTop + 5 * a, timeWidth(a) - 1.1 * a, 2.4 * a);
  place("power", powerX, h - hudMargin(a) - 3.2 * a, 9 * a, 3.2 * a);
  set("points", left, hudTop + 1.45 * a, label);
  set("score", left, hudTop + 3.7 * a, hudFont(1.9 * a, 800));
  set("manyPoints", left, hudTop + 3.7 * a, many);
  set("row", scoreRight, hudTop + 1.45 * a, label, "right");
  set("factor", scoreRight, hudTop + 3.4 * a, many, "right");
  set("timeLabel", timeX + 0.8 * a, hudTop + 1.45 * a, label);
  set("time", timeX + 0.8 * a, hudTop + 3.7 * a, value);
  set("firstShield", timeX + timeWidth(a) - 1.25 * a, hudTop + 1.4 * a, "");
  set("secondShield", timeX + timeWidth(a) - 1.25 * a, hudTop + 3.25 * a, "");
  set("key", timeX + 2.4 * a, hudTop + 6.62 * a, strong, "center");
  set("shield", timeX + 3.8 * a, hudTop + 6.62 * a, strong);
  set("power", powerX + 5.1 * a, powerY, value, "right");
  set("manyWatts", powerX + 5.1 * a, powerY, many, "right");
  set("watt", powerX + 5.35 * a, powerY, strong);
}

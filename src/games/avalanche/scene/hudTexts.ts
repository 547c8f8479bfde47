import { formatElapsed, formatNumber } from "../../../i18n/format";
import { translate, translateFormat } from "../../../i18n/translate";
import { NumberText } from "../../kit/numberText";

const metres = (value: number) => `${formatNumber(value)} m`;
const watts = (value: number) => `${formatNumber(value)} W`;

/** Texts of one run's display, and how large it is. */
export interface AvalancheHud {
  /** Unit of all lengths in the display, in pixels. */
  o: number;
  w: number;
  h: number;
  isTall: boolean;
  /** Sizes of the panels in whole pixels: edges look sharp, and integers need no memory on the heap. */
  scoreW: number;
  summitW: number;
  panelH: number;
  corner: number;
  score: NumberText;
  streak: NumberText;
  toSummit: NumberText;
  gap: NumberText;
  frozen: NumberText;
  tailwind: NumberText;
  grade: NumberText;
  speed: NumberText;
  power: NumberText;
  wanted: NumberText;
  spare: NumberText;
  /** Texts of the prompts outside the display: distance to the next obstacle, and the lead at the summit. */
  obstacle: NumberText;
  lead: NumberText;
}

export const createAvalancheHud = (): AvalancheHud => ({
  o: 13.5,
  w: 0,
  h: 0,
  isTall: false,
  scoreW: 0,
  summitW: 0,
  panelH: 0,
  corner: 0,
  score: new NumberText(formatNumber),
  streak: new NumberText((n) => translateFormat("Serie {n}", { n })),
  toSummit: new NumberText((n) => translateFormat("Gipfel in {n} m", { n })),
  gap: new NumberText(metres),
  frozen: new NumberText((s) => translateFormat("Lawine steht: {n}", { n: formatElapsed(s) })),
  tailwind: new NumberText((s) => translateFormat("Rückenwind: {n}", { n: formatElapsed(s) })),
  grade: new NumberText((pct) => `${formatNumber(pct, 1)} %`),
  speed: new NumberText((kmh) => `${formatNumber(kmh)} km/h`),
  power: new NumberText(watts),
  wanted: new NumberText((w) => translateFormat("Nötig: {n} W", { n: w })),
  spare: new NumberText((w) => `${w < 0 ? "−" : "+"}${watts(Math.abs(w))}`),
  obstacle: new NumberText(metres),
  lead: new NumberText((m) => `${translate("Vorsprung")} ${metres(m)}`),
});

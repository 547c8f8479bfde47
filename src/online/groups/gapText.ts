import { finiteOr } from "../../core/numbers";
import { formatElapsed, formatNumber } from "../../i18n/format";

/** Text for a gap between riders, with more decimals the smaller it is. */
export function splitGap(seconds: number): { text: string; unit: "s" | "min" } {
  const gapS = finiteOr(seconds, 0);
  const size = Math.abs(gapS);
  const sign = gapS < 0 ? "-" : "+";
  if (size >= 59.95) return { text: sign + formatElapsed(Math.round(size)), unit: "min" };
  return { text: sign + formatNumber(size, size < 9.9995 ? 3 : 1), unit: "s" };
}

export function formatGap(seconds: number): string {
  const { text, unit } = splitGap(seconds);
  return `${text} ${unit}`;
}

import { formatNumber } from "../../i18n/format";
import { translateFormat, type TextKey } from "../../i18n/translate";
import type { Space } from "../client/adminStats";
import { byteSize, splitUptime, type HealthLevel } from "../client/serverHealth";

export const healthLevelText: Record<HealthLevel, TextKey> = { bad: "Kritisch", warn: "Erhöht", ok: "Gut" };
export const healthSummaryText: Record<HealthLevel, TextKey> = {
  bad: "Jetzt handeln",
  warn: "Im Blick behalten",
  ok: "Alles im grünen Bereich",
};

export const percentText = (share: number): string => `${formatNumber(share * 100)} %`;

export function bytesText(bytes: number): string {
  const { value, unit } = byteSize(bytes);
  return `${formatNumber(value, unit === "GB" ? 1 : 0)} ${unit}`;
}

export const usedText = ({ total, free }: Space): string =>
  translateFormat("{a} von {b}", { a: bytesText(total - free), b: bytesText(total) });

export function uptimeText(seconds: number): string {
  const { days, hours, minutes } = splitUptime(seconds);
  return days > 0
    ? translateFormat("{d} T {h} Std.", { d: days, h: hours })
    : translateFormat("{h} Std. {m} Min.", { h: hours, m: minutes });
}

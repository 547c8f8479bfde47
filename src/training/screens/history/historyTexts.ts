import { formatDate } from "../../../i18n/format";
import { translate, translateFormat } from "../../../i18n/translate";
import { formatHourMinute } from "../../analysis/rideTexts";

export const dayMonthText = (timeMs: number): string => formatDate(timeMs, { day: "numeric", month: "numeric" });
export const shortMonthText = (timeMs: number): string => formatDate(timeMs, { month: "short" });
export const monthYearText = (timeMs: number): string => formatDate(timeMs, { month: "long", year: "numeric" });

/** "1:05 h" */
export const hoursText = (seconds: number): string => `${formatHourMinute(seconds)} h`;

export const rideWhenText = (timeMs: number): string =>
  `${formatDate(timeMs, { weekday: "short", day: "numeric", month: "short" })}, ${formatDate(timeMs, { hour: "2-digit", minute: "2-digit" })}`;

export const rideCountText = (count: number): string =>
  count === 1 ? translate("1 Fahrt") : translateFormat("{n} Fahrten", { n: count });

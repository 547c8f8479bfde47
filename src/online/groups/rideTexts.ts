import { formatDate } from "../../i18n/format";
import { translate, translateFormat, type TextKey } from "../../i18n/translate";
import type { phraseCount } from "./protocol/messages";
import type { titleCount } from "./protocol/rides";

/**
 * Titles that a ride can have. Only an index is sent, as for the phrases below, so that everybody reads them in their
 * own language: never reorder the lists. The service knows their lengths, so raise `titleCount` and `phraseCount` with
 * them.
 */
export const rideTitles = [
  "Gruppenfahrt",
  "Feierabendrunde",
  "Morgenrunde",
  "Wochenendausfahrt",
  "Lockere Runde",
  "Grundlagenfahrt",
  "Bergtraining",
  "Tempofahrt",
] as const satisfies { length: typeof titleCount } & readonly TextKey[];

export const chatPhrases = [
  "Hallo zusammen",
  "Bin dabei",
  "Bin gleich da",
  "Bin bereit",
  "Kurz warten, bitte",
  "Etwas langsamer, bitte",
  "Gutes Tempo",
  "Los geht's",
  "Super Fahrt",
  "Danke fürs Mitfahren",
  "Bis zum nächsten Mal",
  "Schaffe es heute nicht",
] as const satisfies { length: typeof phraseCount } & readonly TextKey[];

export const rideTitle = (index: number): string => translate(rideTitles[index] ?? rideTitles[0]);
export const chatPhrase = (index: number): string => (index in chatPhrases ? translate(chatPhrases[index]) : "");

const isSameDay = (one: number, other: number) => new Date(one).toDateString() === new Date(other).toDateString();

export function dayLabel(timeMs: number, nowMs: number): string {
  if (isSameDay(timeMs, nowMs)) return translate("Heute");
  // Not 24 hours later: where clocks change, a day is longer or shorter.
  const tomorrow = new Date(nowMs);
  if (isSameDay(timeMs, tomorrow.setDate(tomorrow.getDate() + 1))) return translate("Morgen");
  return dateLabel(timeMs);
}

const dateLabel = (timeMs: number): string =>
  formatDate(timeMs, { weekday: "short", day: "numeric", month: "numeric" });

export const timeLabel = (timeMs: number): string => formatDate(timeMs, { hour: "2-digit", minute: "2-digit" });
const soonMin = 15;

/** Text for a ride that one can set out on now, or in a few minutes; undefined for later ones. */
export function startsSoonText(title: string, startMs: number, nowMs: number): string | undefined {
  const minutes = Math.ceil((startMs - nowMs) / 60_000);
  if (minutes <= 0) return translateFormat("{title} läuft, jetzt einsteigen", { title });
  return minutes <= soonMin ? translateFormat("{title} startet in {n} min", { title, n: minutes }) : undefined;
}

/** Date and time without "today" or "tomorrow", for a text that somebody may read on another day. */
export const fixedWhenLabel = (timeMs: number): string => `${dateLabel(timeMs)} ${timeLabel(timeMs)}`;
export const whenLabel = (timeMs: number, nowMs: number): string => `${dayLabel(timeMs, nowMs)} ${timeLabel(timeMs)}`;

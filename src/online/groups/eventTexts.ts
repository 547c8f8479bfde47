import { formatElapsed } from "../../i18n/format";
import { translate, translateFormat, type TextKey } from "../../i18n/translate";
import type { EventTemplate } from "./protocol/events";
import { ridePhase } from "./protocol/rides";

const titles: Readonly<Record<string, TextKey>> = {
  feierabend: "Feierabendrunde",
  abendrennen: "Abendrennen",
  wochenende: "Wochenendausfahrt",
  probe: "Probefahrt",
};

export const eventTitle = (tplId: string): string =>
  translate(Object.hasOwn(titles, tplId) ? titles[tplId] : "Ausfahrt");
export const eventKindLabel = (kind: EventTemplate["kind"]): string =>
  translate(kind === "race" ? "Rennen" : "Gruppenfahrt");

export const eventStatus = ridePhase;

const [minuteMs, dayMs] = [60_000, 24 * 3_600_000];

export function eventStatusText(status: ReturnType<typeof eventStatus>, startMs: number, nowMs: number): string {
  const leftMs = startMs - nowMs;
  if (status === "open") return translateFormat("Start in {t}", { t: formatElapsed(Math.ceil(leftMs / 1000)) });
  if (status === "running")
    return translateFormat("Läuft seit {m} min, Einstieg noch möglich", { m: Math.floor(-leftMs / minuteMs) });
  if (status === "over") return translate("Vorbei");
  if (leftMs >= dayMs) return "";
  const minutes = Math.floor(leftMs / minuteMs);
  return minutes >= 60
    ? translateFormat("in {h} h {m} min", { h: Math.floor(minutes / 60), m: minutes % 60 })
    : translateFormat("in {t}", { t: formatElapsed(leftMs / 1000) });
}

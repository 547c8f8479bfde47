import { formatNumber } from "../../../i18n/format";
import { translate, translateFormat, type TextKey } from "../../../i18n/translate";
import type { GroupError } from "../client/groupCalls";
import { ridePhase, type GroupPace } from "../protocol/rides";

const errors: Readonly<Partial<Record<GroupError, TextKey>>> = {
  offline: "Gruppenfahrten brauchen Internet",
  gone: "Fahrt nicht gefunden oder abgesagt",
  full: "Die Fahrt ist voll",
  forbidden: "Das geht leider nicht",
  limit: "Zu viele Anfragen. Bitte gleich noch einmal.",
  rate: "Zu viele Anfragen. Bitte gleich noch einmal.",
  input: "Bitte Eingaben prüfen",
};

export const groupErrorText = (error: GroupError): string =>
  translate(errors[error] ?? "Gerade nicht möglich. Bitte später noch einmal.");

export const paceLabel = (pace: GroupPace): string =>
  pace.m === "t"
    ? translate("Zusammen bleiben")
    : translateFormat("{a} bis {b} W/kg", { a: formatNumber(pace.lo, 1), b: formatNumber(pace.hi, 1) });

export function countdownParts(
  startMs: number,
  nowMs: number,
): { days: number; hours: number; minutes: number; seconds: number } {
  const left = Math.max(0, Math.ceil((startMs - nowMs) / 1000));
  return {
    days: Math.floor(left / 86_400),
    hours: Math.floor(left / 3600) % 24,
    minutes: Math.floor(left / 60) % 60,
    seconds: left % 60,
  };
}

export function countdownText(startMs: number, nowMs: number): string {
  const { days, hours, minutes, seconds } = countdownParts(startMs, nowMs);
  if (days > 0) return translateFormat("in {d} T {h} h", { d: days, h: hours });
  if (hours > 0) return translateFormat("in {h} h {m} min", { h: hours, m: minutes });
  return [minutes, seconds].map((part) => String(part).padStart(2, "0")).join(":");
}

/** Unit for a countdown of less than an hour, whose digits look like a time of day; empty otherwise. */
export function countdownUnit(startMs: number, nowMs: number): string {
  const { days, hours } = countdownParts(startMs, nowMs);
  return startMs > nowMs && days === 0 && hours === 0 ? "min" : "";
}

export function rideStatusText(startMs: number, nowMs: number): string {
  const phase = ridePhase(startMs, nowMs);
  if (phase === "over") return translate("Vorbei");
  return phase === "running"
    ? translate("Läuft, Einsteigen noch möglich")
    : translateFormat("Start {t}", { t: countdownText(startMs, nowMs) });
}

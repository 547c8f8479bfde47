import { beforeAll, expect, it } from "vitest";
import { setLanguage } from "../../../i18n/translate";
import { eventStatus, eventStatusText } from "../eventTexts";
import { rideStatusText } from "./groupTexts";

beforeAll(() => setLanguage("de"));
const startMs = Date.UTC(2026, 6, 1, 18);

it.each([
  { left: 1500, ride: "Start in 1 T 1 h", event: "" },
  { left: 90, ride: "Start in 1 h 30 min", event: "in 1 h 30 min" },
  { left: 20, ride: "Start 20:00", event: "in 20:00" },
  { left: 2, ride: "Start 02:00", event: "Start in 2:00" },
  { left: -3, ride: "Läuft, Einsteigen noch möglich", event: "Läuft seit 3 min, Einstieg noch möglich" },
  { left: -11, ride: "Vorbei", event: "Vorbei" },
])("says $left min before a start: $ride", ({ left, ride, event }) => {
  const nowMs = startMs - left * 60_000;
  expect([rideStatusText(startMs, nowMs), eventStatusText(eventStatus(startMs, nowMs), startMs, nowMs)]).toEqual([ride, event]);
});

import { beforeAll, expect, it } from "vitest";
import { setLanguage } from "../../../i18n/translate";
import { eventStatus, eventStatusText } from "../eventTexts";
import { countdownUnit, paceLabel, rideStatusText } from "./groupTexts";

beforeAll(() => setLanguage("de"));
const startMs = Date.UTC(2026, 6, 1, 18);

it.each([
  { left: 1500, ride: "Start in 1 T 1 h", event: "" },
  { left: 90, ride: "Start in 1 h 30 min", event: "in 1 h 30 min" },
  { left: 20, ride: "Start 20:00 min", event: "in 20:00" },
  { left: 2, ride: "Start 02:00 min", event: "Start in 2:00" },
  { left: -3, ride: "Läuft, Einsteigen noch möglich", event: "Läuft seit 3 min, Einstieg noch möglich" },
  { left: -11, ride: "Vorbei", event: "Vorbei" },
])("says $left min before a start: $ride", ({ left, ride, event }) => {
  const nowMs = startMs - left * 60_000;
  const status = `${rideStatusText(startMs, nowMs)} ${countdownUnit(startMs, nowMs)}`.trim();
  expect([status, eventStatusText(eventStatus(startMs, nowMs), startMs, nowMs)]).toEqual([ride, event]);
});

it("says how hard a ride will be", () => {
  expect([paceLabel({ m: "t" }), paceLabel({ m: "w", lo: 2.5, hi: 3 })]).toEqual([
    "Zusammen bleiben",
    "2,5 bis 3,0 W/kg",
  ]);
});

import { beforeAll, expect, it } from "vitest";
import { setLanguage } from "../../i18n/translate";
import { appointmentText, nextAppointment, noteRidden } from "./appointments";
import { groupRoomId, type GroupRide } from "./protocol/rides";

beforeAll(() => setLanguage("de"));

const minuteMs = 60_000;
const now = Date.UTC(2026, 6, 1, 12);
const joined = (code: string, minutes: number) => ({ code, start: now + minutes * minuteMs, title: 1, route: "spiegelsee" });
const bens = (minutes: number, isJoined = false): GroupRide =>
  ({ ...joined("BEN234", minutes), laps: 1, pace: { m: "t" }, org: "Ben", mine: false, joined: isJoined, riders: [], chat: [], ridden: false });
/** At 18:00 in Germany, four hours ahead. */
const evening = "ev-feierabend-202607011600";

it.each([
  { rides: [joined("ADA234", 300)], events: [evening], friends: [], next: evening },
  { rides: [joined("ADA234", 20)], events: [evening], friends: [bens(10)], next: "BEN234" },
  { rides: [joined("ADA234", -10), joined("ADA567", 30)], events: [], friends: [], next: "ADA234" },
  { rides: [joined("ADA234", -11)], events: ["ev-nonsense"], friends: [bens(25 * 60)], next: undefined },
  // Left a moment ago, or not yet heard that it was joined.
  { rides: [], events: [], friends: [bens(10, true)], next: undefined },
])("next comes $next", ({ rides, events, friends, next }) => {
  const appointment = nextAppointment(now, { rides }, events, friends);
  expect(appointment && (appointment.code ?? evening)).toBe(next);
});

it("says when, and the minutes once there are few", () => {
  const at = (minutes: number) => appointmentText({ title: "Abendrennen", startMs: now + minutes * minuteMs, why: "" }, now);
  expect([at(15), at(-1)]).toEqual(["Abendrennen startet in 15 min", "Abendrennen läuft, jetzt einsteigen"]);
  expect(at(16)).toMatch(/^Abendrennen: Heute \d\d:\d\d$/);
});

it("doesn't call back to a ride that was just ended, but to one that was left before its start", () => {
  const rides = [joined("CAR234", -5), joined("CAR567", 5)];
  const next = () => nextAppointment(now, { rides }, [], [])?.code;
  expect(next()).toBe("CAR234");
  for (const { code, start } of rides) noteRidden({ id: groupRoomId(code), startAt: start }, now);
  expect(next()).toBe("CAR567");
});

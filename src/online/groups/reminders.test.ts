import { afterEach, expect, it, vi } from "vitest";
import { FakeStorage } from "../../../tests/tools/fakeStorage";
import { sessionOf } from "../../../tests/tools/scriptedAccount";

const now = Date.UTC(2026, 6, 1, 16);
const minuteMs = 60_000;
const ride = (code: string, minutes: number) => ({
  code,
  start: now + minutes * minuteMs,
  title: 1,
  route: "spiegelsee",
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * Opens the page of somebody who has joined some rides, of which "GAANE2" was cancelled. Unless `isOnline`, all other
 * requests fail.
 */
async function openPage({ signedIn = true, notify = true, aheadMs = 0, isOnline = false } = {}) {
  vi.useFakeTimers({ now: now + aheadMs });
  const machine = { aheadMs };
  const told: string[] = [];
  const notification = Object.assign(
    function (title: string, { body, tag }: NotificationOptions) {
      told.push(`${title}: ${body} ${tag}`);
    },
    { permission: "granted" },
  );
  vi.stubGlobal("Notification", notification);
  vi.stubGlobal("location", { protocol: "https:", host: "tarnwell.test" });
  const store = {
    key: "a".repeat(32),
    notify,
    rides: [ride("SEEN22", -9), ride("GAANE2", 2), ride("DUEAT2", 10), ride("NEXT22", 11), ride("PAST22", -10)],
  };
  // A sign-out removes only the last of these entries.
  vi.stubGlobal(
    "localStorage",
    new FakeStorage({
      "tarnwell.konto.raum.v1": "ada",
      "konto:ada:tarnwell.groups.v1": JSON.stringify(store),
      ...(signedIn && { "tarnwell.konto.zuletzt.v1": JSON.stringify({ me: sessionOf("ada").me, onlineAt: now }) }),
    }),
  );
  const fetched = vi.fn(async (url: string) => {
    if (url.endsWith("GAANE2")) return new Response('{"error":"gone"}', { status: 404 });
    if (isOnline) return Response.json({ rides: [], now: Date.now() - machine.aheadMs });
    throw new TypeError("offline");
  });
  vi.stubGlobal("fetch", fetched);
  vi.resetModules();
  const [{ checkRideReminders }, { groupStore }, { groupHomeCard }] = await Promise.all([
    import("./reminders"),
    import("./client/groupStore"),
    import("./groupHomeCard"),
  ]);
  // Two checks may overlap, and still remind only once.
  await Promise.all([checkRideReminders(), checkRideReminders()]);
  return {
    told,
    fetched,
    machine,
    checkRideReminders,
    codes: groupStore().rides.map(({ code }) => code),
    card: groupHomeCard().sub,
  };
}

it.each([
  { when: "without a connection" },
  { when: "on a machine whose clock is three days ahead", isOnline: true, aheadMs: 3 * 24 * 60 * minuteMs },
  { when: "on a machine whose clock is a day behind", isOnline: true, aheadMs: -24 * 60 * minuteMs },
])(
  "reminds once of each ride that is about to start or has just started, $when, and forgets those that were cancelled",
  async (machine) => {
    const { told, fetched, codes, card } = await openPage(machine);
    expect(told).toEqual([
      `Feierabendrunde: Startet jetzt. Tarnwell öffnen und losfahren. SEEN22@${now - 9 * minuteMs}`,
      `Feierabendrunde: Startet in 10 min. Tarnwell öffnen und losfahren. DUEAT2@${now + 10 * minuteMs}`,
    ]);
    expect([fetched.mock.calls.filter(([url]) => url.includes("/ride/")).length, codes]).toEqual([
      3,
      ["SEEN22", "DUEAT2", "NEXT22", "PAST22"],
    ]);
    expect(card).toBe("Feierabendrunde läuft, jetzt einsteigen");
  },
);

it("reminds in time after the system has corrected its clock", async () => {
  const { told, machine, checkRideReminders } = await openPage({ isOnline: true, aheadMs: 60 * minuteMs });
  machine.aheadMs = 0;
  vi.setSystemTime(now + 2 * minuteMs);
  await checkRideReminders();
  expect(told.slice(2)).toEqual([
    `Feierabendrunde: Startet in 9 min. Tarnwell öffnen und losfahren. NEXT22@${now + 11 * minuteMs}`,
  ]);
});

it("asks the service for its time once, and not for rides long over: that would keep a profile that nobody uses", async () => {
  const soon = await openPage({ isOnline: true });
  const before = soon.fetched.mock.calls.length;
  await soon.checkRideReminders();
  const { fetched } = await openPage({ isOnline: true, aheadMs: 100 * 24 * 60 * minuteMs });
  expect([soon.fetched.mock.calls.length, fetched.mock.calls.length]).toEqual([before, 0]);
});

it("is silent for whoever wants no reminders, and on the sign-in screen", async () => {
  const unasked = await openPage({ notify: false });
  expect([unasked.told, unasked.codes.length]).toEqual([[], 4]);
  const signedOut = await openPage({ signedIn: false });
  expect([signedOut.told, signedOut.fetched.mock.calls.length]).toEqual([[], 0]);
});

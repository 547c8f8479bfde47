import { dirname, join } from "node:path";
import { expect, it, onTestFinished, vi } from "vitest";
import { accountCalls, newRider } from "../tests/tools/accountCalls";
import { startService } from "../tests/tools/service";
import { watchClock } from "./clearing";
import { openDatabase } from "./storage/database";

const hourMs = 3_600_000;
const dayMs = 24 * hourMs;

/**
 * A rider with a session, a friend code and a ride tomorrow, at a service whose clocks stand still until somebody turns
 * them.
 */
async function startWithRider() {
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"] });
  const clock = { steady: 0, lead: Date.UTC(2026, 0, 1) };
  const service = await startService({ now: () => clock.lead + clock.steady, steadyNow: () => clock.steady });
  const database = openDatabase(join(dirname(service.mailFolder), "tarnwell.db"));
  onTestFinished(async () => {
    database.close();
    await service.close();
    vi.useRealTimers();
  });

  const account = accountCalls(service.url);
  let { refreshToken } = await newRider(account, "ada@tarnwell.test");
  const ask = async (path: string, body: object) =>
    (
      await fetch(`${service.url}/api/groups/${path}`, {
        method: "POST",
        headers: { "Content-Type": "application/json" },
        body: JSON.stringify({ key: "a".repeat(32), name: "Ada", ...body }),
      })
    ).json();
  await ask("me", {});
  await ask("create", { ride: { title: 0, route: "rebenhang", start: clock.lead + dayMs, laps: 1, pace: { m: "t" } } });
  const count = (table: string) =>
    database.prepare<{ rows: number }>(`SELECT count(*) AS rows FROM ${table}`).get()?.rows;
  const left = () => ["sessions", "mailLinks", "groupMembers", "groupRides"].map(count);

  /** Moves the clocks on, and then runs the hourly job. */
  function pass(ms: number): void {
    clock.steady += ms;
    vi.advanceTimersByTime(hourMs);
  }

  async function refresh(): Promise<number> {
    const { status, data } = await account("POST", "/refresh", { body: { refreshToken } });
    if (status === 200) ({ refreshToken } = data as { refreshToken: string });
    return status;
  }

  return { clock, left, pass, refresh };
}

it.each([
  { clock: "a year ahead", jumpMs: 400 * dayMs, meanwhile: 503 },
  { clock: "a year behind", jumpMs: -400 * dayMs, meanwhile: 200 },
])(
  "loses nothing and signs nobody out while the machine's clock is $clock for an hour",
  async ({ jumpMs, meanwhile }) => {
    const { clock, pass, refresh, left } = await startWithRider();
    pass(hourMs);
    clock.lead += jumpMs;
    expect(await refresh()).toBe(meanwhile);
    pass(hourMs);
    clock.lead -= jumpMs;
    expect(await refresh()).toBe(200);
    for (let hour = 0; hour < 30; hour++) pass(hourMs);
    expect([await refresh(), left()]).toEqual([200, [1, 1, 1, 1]]);
  },
);

it("trusts no clock right after a start", () => {
  let steady = 0;
  const isTrusted = watchClock({ now: () => steady, steadyNow: () => steady });
  expect(isTrusted()).toBe(false);
  steady += hourMs;
  expect(isTrusted()).toBe(true);
});

it("forgets in time what nobody has used for long", async () => {
  const { pass, refresh, left } = await startWithRider();
  pass(32 * dayMs);
  expect(left()).toEqual([1, 0, 1, 0]);
  pass(60 * dayMs);
  expect([left(), await refresh()]).toEqual([[0, 0, 1, 0], 401]);
  pass(90 * dayMs);
  expect(left()).toEqual([0, 0, 0, 0]);
});

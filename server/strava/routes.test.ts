import { createHash, randomBytes } from "node:crypto";
import { afterAll, beforeAll, expect, it } from "vitest";
import { startFakeStrava } from "../../tests/tools/fakeStrava";
import { startService } from "../../tests/tools/service";
import { limitExchange } from "./limitExchange";

let clock = 0;
let strava: Awaited<ReturnType<typeof startFakeStrava>>;
let service: Awaited<ReturnType<typeof startService>>;
let without: typeof service;
beforeAll(async () => {
  strava = await startFakeStrava();
  [service, without] = await Promise.all([
    startService({ steadyNow: () => clock, exchangeStrava: strava.exchange }),
    startService(),
  ]);
});
afterAll(async () => {
  strava.close();
  await Promise.all([service.close(), without.close()]);
});

const verifier = randomBytes(32).toString("base64url");
const proof = createHash("sha256").update(verifier).digest("base64url");
const allowed = { code: "code-1", scope: "read,activity:write" };

async function comeBack(query: Record<string, string>, { url } = service): Promise<URL> {
  const reply = await fetch(`${url}/strava/callback?${new URLSearchParams({ state: `w.${proof}`, ...query })}`, {
    redirect: "manual",
  });
  return new URL(reply.headers.get("Location") ?? "about:blank", "http://site.test");
}
const answerIn = ({ hash }: URL) => Object.fromEntries(new URLSearchParams(hash.slice(1)));

async function claim(body: unknown): Promise<[number, unknown]> {
  const reply = await fetch(`${service.url}/strava/claim`, {
    method: "POST",
    headers: { "Content-Type": "application/json", Origin: "app://tarnwell" },
    body: JSON.stringify(body),
  });
  expect(reply.headers.get("Access-Control-Allow-Origin")).toBe("app://tarnwell");
  return [reply.status, await reply.json()];
}

it.each([
  { case: "the rider cancels", query: { error: "access_denied" }, error: "denied" },
  { case: "Strava has a fault", query: { error: "server_error" }, error: "exchange" },
  { case: "uploads aren't allowed", query: { ...allowed, scope: "read" }, error: "scope" },
  { case: "the code is no good", query: { ...allowed, code: "worn" }, error: "exchange" },
])("says why there is no link when $case", async ({ query, error }) => {
  expect(answerIn(await comeBack(query as Record<string, string>))).toEqual({
    strava: "1",
    state: `w.${proof}`,
    error,
  });
});

it("says whether riders can link here", async () => {
  const status = async ({ url }: typeof service) => (await fetch(`${url}/strava/status`)).json();
  expect([await status(service), await status(without)]).toEqual([{ ok: true }, { ok: false }]);
  expect(answerIn(await comeBack(allowed, without)).error).toBe("config");
});

it("leads back to where the rider came from", async () => {
  expect((await comeBack(allowed)).href).toMatch(/^http:\/\/site.test\/app\/#strava=1&state=w\./);
  for (const letter of ["a", "d"]) {
    expect((await comeBack({ ...allowed, state: `${letter}.${proof}` })).href).toMatch(
      new RegExp(`^tarnwell://strava\\?strava=1&state=${letter}\\.`),
    );
  }
  expect((await comeBack({ ...allowed, state: "x.//evil.test" })).href).toBe("about:blank");
});

it("hands the tokens out once, in time, to the one who asked for them", async () => {
  const { key } = answerIn(await comeBack(allowed));
  expect(await claim({ key, verifier: randomBytes(32).toString("base64url") })).toEqual([404, { error: "not_found" }]);
  const tokens = {
    access_token: expect.stringMatching(/^access-/),
    refresh_token: expect.stringMatching(/^refresh-/),
    expires_at: expect.any(Number),
    athlete: "Ada Berg",
  };
  expect(await claim({ key, verifier })).toEqual([200, tokens]);
  expect(await claim({ key, verifier })).toEqual([404, { error: "not_found" }]);
  const late = answerIn(await comeBack(allowed));
  clock += 10 * 60_000;
  expect(await claim({ key: late.key, verifier })).toEqual([404, { error: "not_found" }]);
});

it("asks Strava for many riders of one network, but not for somebody with made-up codes", async () => {
  const failures = async (count: number, code: string) => {
    const backs = await Promise.all(Array.from({ length: count }, () => comeBack({ ...allowed, code })));
    return backs.filter((back) => answerIn(back).error === "exchange").length;
  };
  clock += 15 * 60_000;
  for (let rider = 0; rider < 60; rider += 10) expect(await failures(10, "code-1")).toBe(0);
  const askedBefore = strava.asked.length;
  expect([await failures(50, "made-up"), strava.asked.length - askedBefore, await failures(1, "code-1")]).toEqual([
    50, 20, 1,
  ]);
  clock += 15 * 60_000;
  expect(await failures(1, "code-1")).toBe(0);
});

it("doesn't ask on while Strava has too many questions already", async () => {
  let asked = 0;
  const exchange = limitExchange(
    async () => {
      asked++;
      return "failed";
    },
    () => clock,
  );
  for (let time = 0; time < 30; time++) expect(await exchange({ code: "made-up" }, "home")).toBe("failed");
  expect(asked).toBe(20);
});

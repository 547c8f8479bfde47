import { readFile } from "node:fs/promises";
import { dirname, join } from "node:path";
import { afterAll, beforeAll, beforeEach, expect, it } from "vitest";
import type { SessionReply } from "../../src/account/client/sessionReply";
import { accountCalls, newRider, type CallAccount } from "../../tests/tools/accountCalls";
import { startService } from "../../tests/tools/service";
import type { StravaTokens } from "../../src/account/client/stravaTokens";

const hour = 3600;
let clock = 1_800_000_000;
const asked: string[] = [];
let strava: () => Promise<StravaTokens | "refused" | "failed">;
let service: Awaited<ReturnType<typeof startService>>;
let call: CallAccount;
let token: string;
let refreshToken: string;
beforeAll(async () => {
  service = await startService({
    now: () => clock * 1000,
    async exchangeStrava(grant) {
      asked.push("refreshToken" in grant ? grant.refreshToken : "a code");
      const answer = await strava();
      return typeof answer === "string" ? answer : { tokens: answer, athlete: "" };
    },
  });
  call = accountCalls(service.url);
});
afterAll(() => service.close());
let riders = 0;
beforeEach(async () => {
  ({ accessToken: token, refreshToken } = await newRider(call, `rider${++riders}@tarnwell.test`));
  asked.length = 0;
  strava = async () => ({ accessToken: "fresh-access", refreshToken: "fresh-refresh", expiresAt: clock + 6 * hour });
});

const link = {
  refreshToken: "first-refresh",
  accessToken: "first-access",
  expiresAt: 0,
  athlete: " Ada\u200b ",
  scope: "activity:write",
};
const ask = async (method: string, path: string, body?: unknown) => {
  const { status, data } = await call(method, path, { token, body });
  return [status, data];
};

it("links, hands out the stored token while it lasts, and unlinks", async () => {
  expect(await ask("POST", "/strava/access")).toEqual([404, { error: "not_found" }]);
  expect(await ask("PUT", "/strava", { ...link, expiresAt: clock + hour })).toEqual([
    200,
    { linked: true, athlete: "Ada" },
  ]);
  expect(await ask("GET", "/strava")).toEqual([200, { linked: true, athlete: "Ada" }]);
  expect(await ask("POST", "/strava/access")).toEqual([200, { accessToken: "first-access", expiresAt: clock + hour }]);
  const files = await Promise.all(
    ["tarnwell.db", "tarnwell.db-wal"].map((name) => readFile(join(dirname(service.mailFolder), name), "latin1")),
  );
  expect(files.join()).toContain("Ada");
  expect(files.join()).not.toContain("first-access");
  expect([await ask("DELETE", "/strava"), await ask("DELETE", "/strava"), asked]).toEqual([
    [204, undefined],
    [404, { error: "not_found" }],
    [],
  ]);
});

it("renews a token in its last 10 minutes, once for all who ask, and keeps the new refresh token", async () => {
  await ask("PUT", "/strava", { ...link, expiresAt: clock + 599 });
  const fresh = [200, { accessToken: "fresh-access", expiresAt: clock + 6 * hour }];
  const answer = strava;
  let second: Promise<unknown> | undefined;
  strava = async () => {
    second ??= ask("POST", "/strava/access");
    // Sent after the second device's call: once this is answered, the service has received that as well.
    await ask("GET", "/strava");
    return answer();
  };
  expect([await ask("POST", "/strava/access"), await second]).toEqual([fresh, fresh]);
  clock += 6 * hour;
  // The rider's own session has to be renewed by now as well.
  token = (await call("POST", "/refresh", { body: { refreshToken } }).then(({ data }) => data as SessionReply))
    .accessToken;
  await ask("POST", "/strava/access");
  expect(asked).toEqual(["first-refresh", "fresh-refresh"]);
});

it.each([
  { answer: "refused", reply: [409, { error: "conflict" }] },
  { answer: "failed", reply: [503, { error: "server" }] },
] as const)("says so when Strava $answer, and keeps the link", async ({ answer, reply }) => {
  await ask("PUT", "/strava", { ...link, expiresAt: clock });
  strava = async () => answer;
  expect(await ask("POST", "/strava/access")).toEqual(reply);
  expect(await ask("GET", "/strava")).toEqual([200, { linked: true, athlete: "Ada" }]);
});

it("stops asking Strava for an account with a made-up token", async () => {
  await ask("PUT", "/strava", { ...link, expiresAt: clock });
  strava = async () => "refused";
  const replies = [];
  for (let time = 0; time < 21; time++) replies.push((await ask("POST", "/strava/access"))[0]);
  expect([replies.slice(-2), asked.length]).toEqual([[409, 503], 20]);
});

it("doesn't bring back what was unlinked meanwhile, and prefers a newer link", async () => {
  await ask("PUT", "/strava", { ...link, expiresAt: clock });
  strava = async () => {
    await ask("DELETE", "/strava");
    return { accessToken: "late-access", refreshToken: "late-refresh", expiresAt: clock + hour };
  };
  expect(await ask("POST", "/strava/access")).toEqual([404, { error: "not_found" }]);
  await ask("PUT", "/strava", { ...link, expiresAt: clock });
  strava = async () => {
    await ask("PUT", "/strava", { ...link, accessToken: "newer-access", expiresAt: clock + hour });
    return { accessToken: "late-access", refreshToken: "late-refresh", expiresAt: clock + hour };
  };
  expect(await ask("POST", "/strava/access")).toEqual([200, { accessToken: "newer-access", expiresAt: clock + hour }]);
});

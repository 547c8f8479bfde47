import { afterEach, expect, it, vi } from "vitest";
import { scriptedAccount, sessionOf, type Answer } from "../../../tests/tools/scriptedAccount";
import { heldVault } from "../session/vaults";
import { AccountClient } from "./accountClient";
import type { ClientKind } from "./protocol";

const now = 1_800_000_000_000;

afterEach(() => {
  vi.useRealTimers();
});

async function signedIn(
  answers: Record<string, Answer> = {},
  { client = "windows" as ClientKind, expiresAt = now + 900_000 } = {},
) {
  const service = scriptedAccount({ "POST /login": [200, sessionOf("ada", { expiresAt })], ...answers });
  const vault = heldVault();
  const account = new AccountClient({ base: "", client, fetch: service.fetch, vault, now: () => now });
  let lost = 0;
  account.lost.on(() => {
    lost++;
  });
  await account.login("ada@tarnwell.test", "zwölf Kurbeln");
  service.asked.length = 0;
  return { account, vault, asked: service.asked, answers: service.answers, lost: () => lost };
}

it("refreshes once for all who find the token about to end", async () => {
  const { account, asked, vault } = await signedIn(
    {
      "POST /refresh": [
        200,
        sessionOf("ada", { accessToken: "access-new", refreshToken: "refresh-new", expiresAt: now + 900_000 }),
      ],
      "GET /data/settings": async ({ headers }) => Response.json(headers),
      "GET /strava": [200, {}],
    },
    { expiresAt: now + 60_000 },
  );
  const [data] = await Promise.all([account.getData("settings"), account.stravaStatus()]);
  expect(asked).toEqual(["POST /refresh", "GET /data/settings", "GET /strava"]);
  expect(data.data).toMatchObject({ Authorization: "Bearer access-new" });
  expect(await vault.load()).toBe("refresh-new");
});

it.each([
  { answer: [503, "<html>Bad gateway"], call: 503, keeps: true },
  { answer: [429], call: 503, keeps: true },
  { answer: [200, { me: "?" }], call: 503, keeps: true },
  { answer: [204], call: 503, keeps: true },
  { answer: [403, "<!doctype html>"], call: 503, keeps: true },
  { answer: [408], call: 503, keeps: true },
  { answer: "nothing", call: 0, keeps: true },
  { answer: [400], call: 401, keeps: false },
  { answer: [401], call: 401, keeps: false },
  { answer: [403], call: 401, keeps: false },
] as const)(
  "a refresh answered with $answer: the call fails with $call, the stored token stays: $keeps",
  async ({ answer, call, keeps }) => {
    const { account, vault, lost } = await signedIn({ "POST /refresh": answer }, { expiresAt: now });
    expect(await account.fetchMe()).toMatchObject({ ok: false, status: call });
    expect(await vault.load()).toBe(keeps ? "refresh-ada" : null);
    expect(lost()).toBe(keeps ? 0 : 1);
  },
);

it("a wrong password keeps the session, a token rejected twice ends it", async () => {
  const { account, lost, asked } = await signedIn({
    "DELETE /me": [401, { error: "bad_credentials" }],
    "GET /me": [401, { error: "token_expired" }],
    "POST /refresh": [200, sessionOf("ada", { expiresAt: now + 900_000 })],
  });
  expect(await account.deleteAccount("falsch")).toMatchObject({ ok: false, error: "bad_credentials" });
  expect([account.me?.id, lost(), asked]).toEqual(["ada", 0, ["DELETE /me"]]);
  expect(await account.fetchMe()).toMatchObject({ ok: false, error: "token_expired" });
  expect([account.me, account.hasAccess, lost()]).toEqual([null, false, 1]);
});

it("sends a web session's cookie to its own origin only, and never keeps its token", async () => {
  const sent: RequestInit[] = [];
  const { account, vault } = await signedIn(
    {
      "POST /refresh": async (init) => {
        sent.push(init);
        return Response.json(sessionOf("ada"));
      },
    },
    { client: "web" },
  );
  expect(await account.refresh()).toBe("ok");
  expect(sent[0]).toMatchObject({
    body: "{}",
    credentials: "same-origin",
    headers: { Accept: "application/json", "Content-Type": "application/json" },
  });
  expect(sent[0].headers).not.toHaveProperty("X-Tarnwell-Client");
  expect(await vault.load()).toBeNull();
});

it("gives years of rides the time that a slow line needs, there and back, and a line that goes dead 15 s", async () => {
  vi.useFakeTimers();
  const stored = { rev: 1, value: { rides: "x".repeat(600_000) } };
  /** Carries bytes at 32 kbit/s; fails when the client gives up. */
  const carry = (bytes: number, { signal }: RequestInit) =>
    new Promise<void>((resolve, reject) => {
      setTimeout(resolve, bytes / 4);
      signal!.onabort = () => {
        reject(new Error("given up"));
      };
    });
  /**
   * A reply without a `Content-Length`, as compressing proxies send it. After `wholeParts` parts of 32 KB the line is
   * dead.
   */
  const arriving = (init: RequestInit, wholeParts: number) =>
    new Response(
      new ReadableStream({
        async start(reader) {
          for (const [i, part] of JSON.stringify(stored)
            .match(/.{1,32000}/g)!
            .entries()) {
            await carry(i < wholeParts ? part.length : 1e9, init);
            reader.enqueue(new TextEncoder().encode(part));
          }
          reader.close();
        },
      }),
    );
  const { account } = await signedIn({
    "PUT /data/progress": async (init) =>
      carry((init.body as string).length, init).then(() => Response.json({ rev: 1 })),
    "GET /data/progress": async (init) => arriving(init, Infinity),
    "GET /data/rider": async (init) => arriving(init, 10),
    "GET /data/settings": async (init) => arriving(init, 0),
    "GET /me": async (init) => carry(1e9, init).then(() => Response.json({})),
  });
  const startMs = Date.now();
  const ended = [
    account.putData("progress", 0, stored.value),
    account.getData("progress"),
    account.getData("rider"),
    account.getData("settings"),
    account.fetchMe(),
  ].map((call) =>
    call.then(({ status, data }) => ({ status, data, afterS: Math.round((Date.now() - startMs) / 1000) })),
  );
  await vi.advanceTimersByTimeAsync(200_000);
  expect(await Promise.all(ended)).toEqual([
    { status: 200, data: { rev: 1 }, afterS: 150 },
    { status: 200, data: stored, afterS: 150 },
    { status: 0, data: null, afterS: 95 },
    { status: 0, data: null, afterS: 15 },
    { status: 0, data: null, afterS: 15 },
  ]);
});

it("a reply that broke off counts as none, also where the browser takes it for whole; an empty one and a proxy's failure are replies", async () => {
  const { account } = await signedIn({
    "GET /data/progress": async () =>
      new Response('{"rev":1,"value":{"ri', { headers: { "Content-Type": "application/json" } }),
    "POST /verify/send": [202],
    "GET /me": async () =>
      new Response("Bad gateway", { status: 502, headers: { "Content-Type": "application/json" } }),
  });
  expect([await account.getData("progress"), await account.sendVerifyMail(), await account.fetchMe()]).toMatchObject([
    { status: 0, error: "offline" },
    { ok: true, status: 202, data: null },
    { status: 502, error: "server" },
  ]);
});

it("takes nothing for done where a network's sign-in page has answered", async () => {
  const answer = async () => new Response("<!doctype html>", { headers: { "Content-Type": "text/html" } });
  const { account } = await signedIn({
    "PUT /data/settings": answer,
    "POST /verify/send": answer,
    "DELETE /me": answer,
  });
  expect([
    await account.putData("settings", 1, {}),
    await account.sendVerifyMail(),
    await account.deleteAccount("vierzehn Kurbeln"),
  ]).toMatchObject(Array(3).fill({ ok: false, error: "bad_reply" }));
  expect(account.me).not.toBe(null);
});

const [taken, wrong] = [
  [409, { error: "email_taken" }],
  [401, { error: "bad_credentials" }],
] as const;
const open = [200, sessionOf("ada", { expiresAt: now + 900_000 })] as const;

it.each([
  { first: "nothing", login: open, second: { ok: true } },
  { first: [504, "<html>"], login: open, second: { ok: true } },
  { first: "nothing", login: wrong, second: { error: "email_taken" } },
  { first: taken, login: open, second: { error: "email_taken" } },
] as const)(
  "who registers again after $first, and has an account that answers $login, gets $second",
  async ({ first, login, second }) => {
    const { account, answers } = await signedIn({ "POST /register": first, "POST /login": login });
    const register = () => account.register("ada@tarnwell.test", "zwölf Kurbeln", "Ada");
    expect((await register()).ok).toBe(false);
    answers["POST /register"] = taken;
    expect(await register()).toMatchObject(second);
  },
);

it("a new password that the service has taken without being heard is the new one", async () => {
  const { account, answers } = await signedIn({ "POST /password": "nothing" });
  const change = () => account.changePassword("zwölf Kurbeln", "vierzehn Kurbeln");
  expect(await change()).toMatchObject({ error: "offline" });
  answers["POST /password"] = async ({ body }) => {
    const [status, data] = JSON.parse(body as string).oldPassword === "vierzehn Kurbeln" ? open : wrong;
    return Response.json(data, { status });
  };
  expect(await change()).toMatchObject({ ok: true });
});

it.each([
  { filter: "this request", me: [200, sessionOf("ada").me] },
  { filter: "all requests", me: [204] },
] as const)("an account isn't deleted where a filter takes $filter", async ({ me }) => {
  const { account } = await signedIn({ "DELETE /me": [204], "GET /me": me });
  expect(await account.deleteAccount("zwölf Kurbeln")).toMatchObject({ ok: false, error: "bad_reply" });
  expect(account.me?.id).toBe("ada");
});

import { readdir } from "node:fs/promises";
import { afterAll, beforeAll, expect, it } from "vitest";
import { parseAdminStats } from "../../src/account/client/adminStats";
import type { SessionReply } from "../../src/account/client/sessionReply";
import { accountCalls, goodPassword, newestMail, newRider, type CallAccount } from "../../tests/tools/accountCalls";
import { startService } from "../../tests/tools/service";

const printed: string[] = [];
let clock = Date.UTC(2026, 0, 1);
let service: Awaited<ReturnType<typeof startService>>;
let call: CallAccount;
beforeAll(async () => {
  service = await startService({
    administrators: ["ada@tarnwell.test"],
    now: () => clock,
    print: (text) => printed.push(text),
  });
  call = accountCalls(service.url);
});
afterAll(() => service.close());

const tokenIn = async (email: string, after = 0) =>
  (await newestMail(service.mailFolder, email, { after })).link.hash.slice(1);
const confirm = async (token: string) => (await call("POST", "/verify/confirm", { body: { token } })).status;

it("makes an administrator of one who has confirmed the address", async () => {
  const { accessToken: token, me } = await newRider(call, "ada@tarnwell.test");
  const { text, link } = await newestMail(service.mailFolder, me.email);
  expect(text).toContain("Subject: Bitte bestätige deine E-Mail");
  expect(link.origin + link.pathname).toBe("https://tarnwell.test/bestaetigen");
  expect(printed.join()).toContain(link.href);
  expect((await readdir(service.mailFolder)).join()).not.toContain("ada");
  expect(me).not.toHaveProperty("admin");
  expect(me.mails).toBe(false);
  expect((await call("GET", "/admin/stats", { token })).data).toEqual({ error: "not_found" });

  expect([await confirm(link.hash.slice(1)), await confirm(link.hash.slice(1))]).toEqual([204, 404]);
  expect((await call("GET", "/me", { token })).data).toEqual({ ...me, emailVerified: true, admin: true });
  const stats = parseAdminStats((await call("GET", "/admin/stats", { token })).data);
  expect(stats).toMatchObject({
    at: clock,
    konten: {
      total: 1,
      verified: 1,
      new: { d1: 1, d7: 1, d30: 1 },
      active: { d1: 1, d7: 1, d30: 1 },
      strava: 0,
      sessions: { web: 0, android: 0, windows: 1 },
    },
    fahrten: { clients: 0, rooms: 0, events: 0, groupRides: 0 },
    server: { node: process.version },
  });
});

it("writes in the rider's language, and each link has its time", async () => {
  const email = "ben@tarnwell.test";
  const registered = await call("POST", "/register", {
    body: { email, password: goodPassword, name: "Ben", lang: "en" },
  });
  const { accessToken: token } = registered.data as SessionReply;
  const first = await newestMail(service.mailFolder, email);
  expect([first.text.includes("Please confirm"), first.link.pathname]).toEqual([true, "/en/confirm"]);
  clock += 7 * 24 * 3_600_000;
  expect(await confirm(first.link.hash.slice(1))).toBe(404);
  const again = await call("POST", "/refresh", {
    body: { refreshToken: (registered.data as Required<SessionReply>).refreshToken },
  });
  expect((await call("POST", "/verify/send", { token })).status).toBe(401);
  expect((await call("POST", "/verify/send", { token: (again.data as SessionReply).accessToken })).status).toBe(204);
  const second = await tokenIn(email, 1);
  clock += 6 * 24 * 3_600_000;
  expect(await confirm(second)).toBe(204);
});

it("leads who forgot the password back in, once, and everybody else out", async () => {
  const email = "cleo@tarnwell.test";
  const { accessToken, refreshToken } = await newRider(call, email);
  const known = await call("POST", "/password/forgot", { body: { email: " Cleo@Tarnwell.test" } });
  const unknown = await call("POST", "/password/forgot", { body: { email: "nobody@tarnwell.test" } });
  expect(known).toEqual(unknown);
  // Without a mail server, only whoever runs the service gets the link.
  expect([known.status, known.data]).toEqual([200, { mails: false }]);
  const token = await tokenIn(email, 1);
  const reset = async (password: string) => (await call("POST", "/password/reset", { body: { token, password } })).data;
  const confirmable = await confirm(token);
  const password = "Kettenblatt & Ritzel";
  expect([
    confirmable,
    await reset("short"),
    await reset("qwertzuiop"),
    await reset(password),
    await reset(goodPassword),
  ]).toEqual([404, { error: "bad_request" }, { error: "weak_password" }, undefined, { error: "not_found" }]);
  expect((await call("GET", "/me", { token: accessToken })).status).toBe(401);
  expect((await call("POST", "/refresh", { body: { refreshToken } })).status).toBe(401);
  expect((await call("POST", "/login", { body: { email, password } })).status).toBe(200);
  await call("POST", "/password/forgot", { body: { email } });
  const late = await tokenIn(email, 2);
  clock += 3_600_000;
  expect((await call("POST", "/password/reset", { body: { token: late, password } })).status).toBe(404);
});

import { afterAll, beforeAll, expect, it } from "vitest";
import type { ClientKind } from "../../src/account/client/protocol";
import type { SessionReply } from "../../src/account/client/sessionReply";
import { accountCalls, goodPassword, newRider, type CallAccount } from "../../tests/tools/accountCalls";
import { startService } from "../../tests/tools/service";
import { withoutCookie } from "./sessionTokens";

const dayMs = 24 * 3_600_000;
const email = "ada@tarnwell.test";
let clock = Date.UTC(2026, 0, 1);
let service: Awaited<ReturnType<typeof startService>>;
let call: CallAccount;
beforeAll(async () => {
  service = await startService({ now: () => clock, steadyNow: () => clock });
  call = accountCalls(service.url);
  await newRider(call, email);
});
afterAll(() => service.close());

async function signIn(client: ClientKind = "windows") {
  const { data, cookies } = await call("POST", "/login", { client, body: { email, password: goodPassword } });
  return { ...(data as Required<SessionReply>), cookie: cookies[0]?.split(";")[0], cookieRules: cookies[0] };
}
const refresh = async (refreshToken: string) => {
  const { status, data } = await call("POST", "/refresh", { body: { refreshToken } });
  return { status, ...(data as Required<SessionReply>) };
};
const isIn = async (token: string) => (await call("GET", "/me", { token })).status === 200;

/** `shows` lists the refresh tokens that a device sends, numbered in the order in which the service gave them. */
it.each([
  { device: "gets every reply", shows: [0, 1, 2], statuses: [200, 200, 200] },
  { device: "misses a reply", shows: [0, 0, 2, 3], statuses: [200, 200, 200, 200] },
  {
    device: "misses all replies for a while",
    shows: [0, 0, 0, 0, 0, 0, 6],
    statuses: [200, 200, 200, 200, 200, 200, 200],
  },
  { device: "gets a reply that it had given up", shows: [0, 0, 1], statuses: [200, 200, 200] },
  { device: "has had its token copied", shows: [0, 1, 0, 2], statuses: [200, 200, 401, 401] },
  { device: "shares its token with a copy", shows: [0, 0, 1, 2, 3], statuses: [200, 200, 200, 401, 401] },
])("a device that $device shows $shows: $statuses", async ({ shows, statuses }) => {
  const tokens = [(await signIn()).refreshToken];
  const seen: number[] = [];
  for (const number of shows) {
    const { status, refreshToken } = await refresh(tokens[number]);
    if (status === 200) tokens.push(refreshToken);
    seen.push(status);
  }
  expect(seen).toEqual(statuses);
});

it("keeps an access token for 15 minutes, also after a refresh, and a session for 90 days from its last use", async () => {
  const first = await signIn();
  const second = await refresh(first.refreshToken);
  expect([await isIn(first.accessToken), await isIn(second.accessToken), first.expiresAt - clock]).toEqual([
    true,
    true,
    15 * 60_000,
  ]);
  clock += 15 * 60_000;
  expect(await isIn(first.accessToken)).toBe(false);
  clock += 89 * dayMs;
  const third = await refresh(second.refreshToken);
  clock += 89 * dayMs;
  const fourth = await refresh(third.refreshToken);
  clock += 91 * dayMs;
  expect([third.status, fourth.status, (await refresh(fourth.refreshToken)).status]).toEqual([200, 200, 401]);
});

it("gives a browser its token in a cookie that no script sees, and nowhere else", async () => {
  const { cookie, cookieRules, refreshToken } = await signIn("web");
  expect(cookieRules).toMatch(/^tarnwell=\S+; Max-Age=7776000; HttpOnly; Secure; SameSite=Strict; Path=\/konto\/v1$/);
  const reply = await call("POST", "/refresh", { client: "web", cookie, body: {} });
  expect([refreshToken, reply.status, Object.keys(reply.data as object)]).toEqual([
    undefined,
    200,
    ["me", "accessToken", "expiresAt"],
  ]);
  // A script can't have the cookie's token read out to it by posing as an app.
  expect((await call("POST", "/refresh", { client: "windows", cookie, body: {} })).status).toBe(401);
  const renewed = reply.cookies[0].split(";")[0];
  expect((await call("POST", "/logout", { client: "web", cookie: renewed, body: {} })).cookies[0]).toMatch(
    /^tarnwell=; Max-Age=0;/,
  );
  expect((await call("POST", "/refresh", { client: "web", cookie: renewed, body: {} })).status).toBe(401);
});

it.each([
  ["https://ride.example", true],
  [undefined, true],
  ["http://ride.example", true],
  ["http://localhost.ride.example", true],
  ["http://localhost:5180", false],
  ["http://127.0.0.1:5180", false],
])("for a page of %s, the cookie is secure: %s", (origin, isSecure) => {
  expect(withoutCookie({ origin })["Set-Cookie"].includes("; Secure;")).toBe(isSecure);
});

it.each(["newest", "replaced", "access"])("ends a session by its %s token", async (which) => {
  const first = await signIn();
  const second = await refresh(first.refreshToken);
  const third = await refresh(second.refreshToken);
  const body = which === "access" ? {} : { refreshToken: which === "newest" ? third.refreshToken : first.refreshToken };
  const left = await call("POST", "/logout", { body, token: which === "access" ? first.accessToken : undefined });
  expect([left.status, await isIn(third.accessToken), (await refresh(third.refreshToken)).status]).toEqual([
    204,
    false,
    401,
  ]);
});

it("signs all other devices out when the password changes, and this one stays in, even without the reply", async () => {
  const [mine, other] = [await signIn(), await signIn("web")];
  const newPassword = "Kettenblatt & Ritzel";
  const body = { oldPassword: goodPassword, newPassword };
  expect(
    (await call("POST", "/password", { token: mine.accessToken, body: { ...body, oldPassword: "wrong one" } })).data,
  ).toEqual({ error: "bad_credentials" });
  const changed = await call("POST", "/password", { token: mine.accessToken, body });
  expect([changed.status, await isIn(mine.accessToken), await isIn(other.accessToken)]).toEqual([200, true, false]);
  expect((await refresh(mine.refreshToken)).status).toBe(200);
  expect((await call("POST", "/login", { body: { email, password: goodPassword } })).data).toEqual({
    error: "bad_credentials",
  });
  const back = await call("POST", "/login", { body: { email, password: newPassword } });
  const { accessToken } = back.data as SessionReply;
  const changedBack = await call("POST", "/password", {
    token: accessToken,
    body: { oldPassword: newPassword, newPassword: goodPassword },
  });
  expect((await refresh((changedBack.data as Required<SessionReply>).refreshToken)).status).toBe(200);
});

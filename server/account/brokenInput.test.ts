import { afterAll, beforeAll, expect, it } from "vitest";
import type { SessionReply } from "../../src/account/client/sessionReply";
import { accountCalls, goodPassword, newRider, type CallAccount } from "../../tests/tools/accountCalls";
import { startService } from "../../tests/tools/service";

const faults: string[] = [];
let service: Awaited<ReturnType<typeof startService>>;
let call: CallAccount;
let rider: SessionReply;
beforeAll(async () => {
  service = await startService({ log: (line) => faults.push(line) });
  call = accountCalls(service.url);
  rider = await newRider(call, "ada@tarnwell.test");
});
afterAll(() => service.close());

const email = "new@tarnwell.test";
const strava = {
  refreshToken: "refresh-token",
  accessToken: "access-token",
  expiresAt: 1.8e9,
  athlete: "Ada",
  scope: "activity:write",
};

/**
 * Every route that reads a body, with a valid body; `more` holds further ones to refuse. For documents with unknown
 * names, no body is valid.
 */
const routes = [
  {
    method: "POST",
    path: "/login",
    body: { email, password: goodPassword },
    more: [{ email: "a@b\0.de", password: goodPassword }],
  },
  { method: "POST", path: "/register", body: { email, password: goodPassword, name: "Ada" } },
  { method: "POST", path: "/refresh", body: { refreshToken: "a.refresh-token" } },
  { method: "POST", path: "/logout", body: {}, more: [{ refreshToken: true }] },
  {
    method: "POST",
    path: "/password/forgot",
    body: { email },
    more: [{ email: "a@b\0.de" }, { email: "a@b.de,c@d.de" }],
  },
  { method: "POST", path: "/password/reset", body: { token: "a-token", password: goodPassword } },
  { method: "POST", path: "/verify/confirm", body: { token: "a-token" } },
  { method: "PATCH", path: "/me", body: { name: "Ada" } },
  { method: "DELETE", path: "/me", body: { password: goodPassword } },
  { method: "POST", path: "/password", body: { oldPassword: goodPassword, newPassword: "another password" } },
  {
    method: "PUT",
    path: "/data/settings",
    body: { baseRev: 0, value: {} },
    more: [
      { baseRev: 1.5, value: {} },
      { baseRev: -1, value: {} },
    ],
  },
  { method: "PUT", path: "/data/unknown", body: {}, more: [{ baseRev: 0, value: {} }] },
  { method: "PUT", path: "/data/a%00b", body: {}, more: [{ baseRev: 0, value: {} }] },
  {
    method: "PUT",
    path: "/strava",
    body: strava,
    more: [
      { ...strava, scope: "read" },
      { ...strava, accessToken: "a b" },
    ],
  },
];

const wrong = [undefined, null, true, 5, {}, [1], ""];
/** Members with values from `wrong` that are valid all the same. */
const fine = [
  ["athlete", ""],
  ["expiresAt", 5],
  ["value", {}],
].map((pair) => JSON.stringify(pair));

it.each(routes)("refuses whatever is wrong for $method $path", async ({ method, path, body, more = [] }) => {
  const token = ["/login", "/register", "/refresh", "/logout"].includes(path) ? undefined : rider.accessToken;
  const pairs = Object.keys(body)
    .flatMap((name) => wrong.map((value) => [name, value] as const))
    .filter((pair) => !fine.includes(JSON.stringify(pair)));
  const broken = [null, [], "text", 7, true, ...more, ...pairs.map(([name, value]) => ({ ...body, [name]: value }))];
  const replies = await Promise.all(
    broken.map(async (sent) => ({ sent, status: (await call(method, path, { body: sent, token })).status })),
  );
  expect(replies.filter(({ status }) => status < 400 || status >= 500)).toEqual([]);
});

it.each([
  {
    nested: "as deeply as allowed, with other brackets in a text",
    depth: 18,
    text: `${"[{".repeat(20)}\\" `,
    status: 409,
  },
  { nested: "a level deeper", depth: 19, text: "", status: 400 },
  { nested: "so deeply that nobody could write it again", depth: 100_000, text: "", status: 400 },
])("answers a document that is nested $nested with $status", async ({ depth, text, status }) => {
  const body = `{"baseRev":1,"value":{"text":${JSON.stringify(text)},"lists":${"[".repeat(depth)}${"]".repeat(depth)}}}`;
  const reply = await fetch(`${service.url}/konto/v1/data/rider`, {
    method: "PUT",
    body,
    headers: { "Content-Type": "application/json", Authorization: `Bearer ${rider.accessToken}` },
  });
  expect(reply.status).toBe(status);
});

it("has lived on, as if nothing had been sent", async () => {
  const me = await call("GET", "/me", { token: rider.accessToken });
  const documents = await Promise.all(
    ["settings", "rider", "unknown"].map((key) => call("GET", `/data/${key}`, { token: rider.accessToken })),
  );
  const link = await call("GET", "/strava", { token: rider.accessToken });
  expect([me.data, documents.map(({ status }) => status), link.data]).toEqual([
    rider.me,
    [404, 404, 404],
    { linked: false, athlete: "" },
  ]);
  expect((await call("POST", "/login", { body: { email, password: goodPassword } })).status).toBe(401);
  expect(faults).toEqual([]);
});

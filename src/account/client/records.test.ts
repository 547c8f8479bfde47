import { expect, it } from "vitest";
import { parseAccountUser } from "./accountUser";
import { parseAdminStats } from "./adminStats";
import { errorCodeOf } from "./errors";
import { cleanAccountName, isValidEmail, isValidName, isValidPassword } from "./inputRules";
import { byteSize, gradeServerHealth, splitUptime } from "./serverHealth";
import { accountBaseUrl } from "./serviceAddress";
import { parseSessionReply } from "./sessionReply";

const user = {
  id: "7",
  email: "ada@tarnwell.test",
  name: "Ada",
  emailVerified: true,
  createdAt: "2027-01-02T03:04:05Z",
};

it.each([
  { received: {}, gives: { createdAt: 1_798_859_045_000 } },
  { received: { id: 42, admin: "true", mails: true }, gives: { id: "42" } },
  {
    received: { admin: true, emailVerified: 1, mails: false },
    gives: { admin: true, emailVerified: false, mails: false },
  },
  // A name has at most 24 UTF-16 units, so only half of the emoji would fit.
  { received: { name: `A\u200Dd\na${"x".repeat(20)}🚴` }, gives: { name: `Ada${"x".repeat(20)}` } },
  { received: { createdAt: "soon" }, gives: { createdAt: 0 } },
])("a user with $received", ({ received, gives }) => {
  expect(parseAccountUser({ ...user, ...received })).toEqual({ ...user, createdAt: 1_798_859_045_000, ...gives });
});

it.each([",", ";", "<", ">", "(", ")", '"', "\\"])(
  "no address with a %s, by which a mail could reach somebody else",
  (mark) => {
    expect([`a${mark}b@x.test`, `a@b${mark}x.test`, `a@b.test${mark}`].map(isValidEmail)).toEqual([
      false,
      false,
      false,
    ]);
  },
);

it.each([{ id: "a b" }, { id: "x".repeat(65) }, { id: -1 }, { email: "x".repeat(255) }, { name: null }])(
  "no user with %j",
  (received) => {
    expect(parseAccountUser({ ...user, ...received })).toBeNull();
  },
);

it.each([
  { expiresAt: 1_700_000_000, ms: 1_700_000_000_000 },
  { expiresAt: 1_700_000_000_000, ms: 1_700_000_000_000 },
  { expiresAt: "2027-01-02T03:04:05Z", ms: 1_798_859_045_000 },
  { expiresAt: undefined, ms: 900_005 },
  { expiresAt: "soon", ms: 900_005 },
])("a session until $expiresAt", ({ expiresAt, ms }) => {
  const reply = { me: user, accessToken: "0123.abc", expiresAt, refreshToken: "not a token" };
  expect(parseSessionReply(reply, 5)).toEqual({ me: parseAccountUser(user), accessToken: "0123.abc", expiresAt: ms });
  expect(parseSessionReply({ ...reply, accessToken: "short" }, 5)).toBeNull();
});

it.each([
  [400, { error: "weak_password" }, "weak_password"],
  [400, { error: "constructor" }, "bad_request"],
  [403, null, "bad_request"],
  [403, "<html>", "bad_request"],
  [409, [], "conflict"],
  [502, "<html>", "server"],
] as const)("status %i with %j is %s", (status, body, code) => expect(errorCodeOf(status, body)).toBe(code));

it("takes what riders type", () => {
  expect(
    [
      "ada@x.test",
      " Ada@X.test ",
      "ada@x",
      "a b@x.test",
      "a@b@x.test",
      "ada@x.",
      "a\0@x.test",
      `${"a".repeat(250)}@x.test`,
    ].map(isValidEmail),
  ).toEqual([true, true, false, false, false, false, false, false]);
  expect(["Ada ", " \u200B A", "A\t B"].map(isValidName)).toEqual([true, false, true]);
  // Cleaning a clean name changes nothing, or the name form would always offer to save.
  expect(cleanAccountName(`${"x".repeat(23)} yz`)).toBe("x".repeat(23));
  expect(isValidPassword("Ada@Tarnwell.test ", "ada@tarnwell.test")).toBe(false);
  expect(isValidPassword("Ada@Tarnwell.test ")).toBe(true);
  expect([9, 10, 200, 201].map((length) => isValidPassword("x".repeat(length), "ada@x.test"))).toEqual([
    false,
    true,
    true,
    false,
  ]);
});

it.each([
  ["https://konto.tarnwell.test/konto/v1/ ", "https://konto.tarnwell.test/konto/v1"],
  ["http://localhost:9/konto/v1", "http://localhost:9/konto/v1"],
  ["http://konto.tarnwell.test/konto/v1", "http://localhost:5180/konto/v1"],
  ["https://konto.tarnwell.test/?a", "http://localhost:5180/konto/v1"],
  [undefined, "http://localhost:5180/konto/v1"],
])("an app set to %s talks to %s", (configured, address) => {
  expect(accountBaseUrl("windows", configured)).toBe(address);
  expect(accountBaseUrl("web", configured)).toBe("/konto/v1");
});

const days = { d1: 1, d7: 2, d30: 3 };
const stats = {
  at: 1,
  konten: { total: 3, verified: 2, new: days, active: days, strava: 0, sessions: { web: 4 } },
  fahrten: { clients: 1, rooms: 2 },
  server: {
    load: [3.2, 1, 1],
    cpus: 4,
    mem: { total: 8, free: 9 },
    uptimeS: 5,
    node: "v20",
    process: { rss: 1, heapUsed: 1, uptimeS: 1 },
    disk: { total: 0, free: 0 },
  },
};

it("reads the figures for administrators", () => {
  expect(parseAdminStats(stats)).toEqual({
    ...stats,
    konten: { ...stats.konten, sessions: { web: 4, android: 0, windows: 0 } },
    fahrten: null,
    server: { ...stats.server, mem: { total: 8, free: 8 }, disk: null },
  });
  expect(parseAdminStats({ ...stats, konten: { ...stats.konten, sessions: { web: "4" } } })).toBeNull();
  expect(parseAdminStats({ ...stats, server: { ...stats.server, cpus: 0 } })).toBeNull();
});

it("grades the server by its worst figure", () => {
  const server = {
    ...stats.server,
    load: [3.2, 0, 0] as [number, number, number],
    mem: { total: 100, free: 50 },
    disk: null,
  };
  expect(gradeServerHealth(server)).toEqual({
    load: { value: 0.8, level: "warn" },
    memory: { value: 0.5, level: "ok" },
    disk: null,
    overall: "warn",
  });
  expect(gradeServerHealth({ ...server, load: [4.4, 0, 0] }).overall).toBe("bad");
  expect(gradeServerHealth({ ...server, disk: { total: 100, free: 5 } }).overall).toBe("bad");
  expect([1.5 * 1024 ** 3, 512 * 1024 ** 2].map(byteSize)).toEqual([
    { value: 1.5, unit: "GB" },
    { value: 512, unit: "MB" },
  ]);
  expect(splitUptime(90_061.9)).toEqual({ days: 1, hours: 1, minutes: 1 });
});

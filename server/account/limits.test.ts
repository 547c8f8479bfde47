import { afterEach, beforeEach, expect, it } from "vitest";
import { accountCalls, goodPassword, newRider, type CallAccount } from "../../tests/tools/accountCalls";
import { startService } from "../../tests/tools/service";
import { Limit, networkOf } from "../http/limit";
import { openLimits, usualLimits } from "./limits";

let clock: number;
let service: Awaited<ReturnType<typeof startService>>;
let call: CallAccount;
beforeEach(async () => {
  clock = 1e12;
  const limits = {
    ...usualLimits,
    passwordsPerAccount: 2,
    passwordsPerAddress: 3,
    registrationsPerAddress: 2,
    mails: 1,
    mailsPerAddress: 3,
  };
  service = await startService({ steadyNow: () => clock, limits });
  call = accountCalls(service.url);
});
afterEach(() => service.close());

const email = "ada@tarnwell.test";
const login = async (name: string, password = goodPassword) =>
  (await call("POST", "/login", { body: { email: name, password } })).status;

it("lets nobody go on guessing passwords, not even many at once", async () => {
  const { accessToken: token } = await newRider(call, email);
  for (const _ of ["right ones", "don't count"]) expect(await login(email)).toBe(200);
  const guesses = await Promise.all(
    [email, email.toUpperCase(), email, email.toUpperCase()].map((typed) => login(typed, "a guess")),
  );
  expect(guesses.filter((status) => status === 429)).toHaveLength(2);
  expect([await login(email), await login("ben@tarnwell.test"), await login("cleo@tarnwell.test")]).toEqual([
    429, 401, 429,
  ]);
  clock += 15 * 60_000;
  expect(await login(email)).toBe(200);
  // Nobody can go on guessing at a page that its rider has left open, either.
  const remove = async () => (await call("DELETE", "/me", { token, body: { password: "a guess" } })).status;
  const change = async () =>
    (await call("POST", "/password", { token, body: { oldPassword: "a guess", newPassword: "elf Kurbeln und eine" } }))
      .status;
  expect([await remove(), await change(), await remove()]).toEqual([401, 401, 429]);
});

it("lets riders in at home while somebody elsewhere guesses their password", () => {
  const limits = openLimits({ ...usualLimits, passwordsPerAccount: 1 }, () => clock);
  expect(
    ["192.0.2.1", "192.0.2.1", "192.0.2.2"].map((address) => limits.tryPassword(email, address) !== undefined),
  ).toEqual([true, false, true]);
});

it("doesn't let one network hold up everybody who signs in: who would wait too long hears it at once, and it was no guess", async () => {
  const usual = await startService({ limits: usualLimits });
  const ask = accountCalls(usual.url);
  await newRider(ask, email);
  const signIn = (password: string) => ask("POST", "/login", { body: { email, password } });
  const replies = await Promise.all(Array.from({ length: 30 }, () => signIn("wrong one")));
  const busy = replies.filter(({ status }) => status === 503);
  expect(busy.length).toBeGreaterThan(20);
  expect([busy[0].data, (await signIn(goodPassword)).status]).toEqual([{ error: "server" }, 200]);
  await usual.close();
});

it.each([
  { one: "2001:db8:1:ab01::1", other: "2001:db8:1:abff:9:9:9:9", same: true },
  { one: "2001:db8:1:ab01::1", other: "2001:db8:1:ac01::1", same: false },
  { one: "2001:db8:1:1::1", other: "2001:db8:1:ff::1", same: true },
  { one: "2001:db8::5:6:7:8", other: "2001:db8::1", same: true },
  { one: "2001:db8::1", other: "2001:db8:1::1", same: false },
  { one: "::ffff:192.0.2.1", other: "::ffff:192.0.2.2", same: false },
])("counts $one and $other as one home: $same", ({ one, other, same }) => {
  expect(networkOf(one) === networkOf(other)).toBe(same);
});

// Each proxy adds the address that asked it to the end of the list. What stands before is the caller's own invention.
it.each([
  { way: "no proxy", proxies: 0, one: "192.0.2.1", other: "192.0.2.2", same: true },
  { way: "one proxy", proxies: 1, one: "192.0.2.1, 192.0.2.9", other: "192.0.2.2, 192.0.2.9", same: true },
  { way: "one proxy", proxies: 1, one: "192.0.2.9, 192.0.2.1", other: "192.0.2.9, 192.0.2.2", same: false },
  { way: "two proxies", proxies: 2, one: "192.0.2.1, 192.0.2.9", other: "192.0.2.2, 192.0.2.9", same: false },
])("behind $way, takes $one and $other for the same caller: $same", async ({ proxies, one, other, same }) => {
  const behind = await startService({ proxies, limits: { ...usualLimits, mailsPerAddress: 1 } });
  const forgot = async (name: string, forwardedFor: string) =>
    (await accountCalls(behind.url)("POST", "/password/forgot", { body: { email: name }, forwardedFor })).status;
  const statuses = [await forgot(email, one), await forgot("ben@tarnwell.test", other)];
  await behind.close();
  expect(statuses).toEqual([200, same ? 429 : 200]);
});

it("limits registrations and mails", async () => {
  const { accessToken: token } = await newRider(call, email);
  await newRider(call, "ben@tarnwell.test");
  await expect(newRider(call, "cleo@tarnwell.test")).rejects.toThrow("429");
  const forgot = async (name: string) => (await call("POST", "/password/forgot", { body: { email: name } })).status;
  expect([
    await forgot(email),
    await forgot(email),
    await forgot("nobody@tarnwell.test"),
    await forgot("nobody@tarnwell.test"),
  ]).toEqual([200, 429, 200, 429]);
  expect((await call("POST", "/verify/send", { token })).status).toBe(429);
  expect([await forgot("one@tarnwell.test"), await forgot("one too many@tarnwell.test".replaceAll(" ", "-"))]).toEqual([
    200, 429,
  ]);
});

it("counts anew 15 minutes after the first time", () => {
  const limit = new Limit(2, () => clock);
  const taken = [0, 10, 14, 15, 16, 29, 30].map((minute) => {
    clock = minute * 60_000;
    return limit.take("a");
  });
  expect(taken).toEqual([true, true, false, true, true, false, true]);
});

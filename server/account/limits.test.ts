import { afterEach, beforeEach, expect, it } from "vitest";
import { accountCalls, goodPassword, newRider, type CallAccount } from "../../tests/tools/accountCalls";
import { startService } from "../../tests/tools/service";
import { Limit } from "./limits";

let clock: number;
let service: Awaited<ReturnType<typeof startService>>;
let call: CallAccount;
beforeEach(async () => {
  clock = 1e12;
  service = await startService({ now: () => clock, limits: { passwordsPerAccount: 2, passwordsPerAddress: 3, registrationsPerAddress: 2, mails: 1 } });
  call = accountCalls(service.url);
});
afterEach(() => service.close());

const email = "ada@tarnwell.test";
const login = async (name: string, password = goodPassword) => (await call("POST", "/login", { body: { email: name, password } })).status;

it("lets nobody go on guessing passwords, not even many at once", async () => {
  await newRider(call, email);
  for (const _ of ["right ones", "don't count"]) expect(await login(email)).toBe(200);
  const guesses = await Promise.all(["a", "b", "c", "d"].map((guess) => login(email, guess)));
  expect(guesses.filter((status) => status === 429)).toHaveLength(2);
  expect([await login(email), await login("ben@tarnwell.test"), await login("cleo@tarnwell.test")]).toEqual([429, 401, 429]);
  clock += 15 * 60_000;
  expect(await login(email)).toBe(200);
});

it("limits registrations and mails", async () => {
  const { accessToken: token } = await newRider(call, email);
  await newRider(call, "ben@tarnwell.test");
  await expect(newRider(call, "cleo@tarnwell.test")).rejects.toThrow("429");
  const forgot = async (name: string) => (await call("POST", "/password/forgot", { body: { email: name } })).status;
  expect([await forgot(email), await forgot(email), await forgot("nobody@tarnwell.test"), await forgot("nobody@tarnwell.test")]).toEqual([204, 429, 204, 429]);
  expect((await call("POST", "/verify/send", { token })).status).toBe(429);
});

it("counts anew 15 minutes after the first time", () => {
  const limit = new Limit(2, () => clock);
  const taken = [0, 10, 14, 15, 16, 29, 30].map((minute) => {
    clock = minute * 60_000;
    return limit.take("a");
  });
  expect(taken).toEqual([true, true, false, true, true, false, true]);
});

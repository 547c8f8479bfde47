import { once } from "node:events";
import { readdir, readFile } from "node:fs/promises";
import { request, type IncomingMessage } from "node:http";
import { dirname, join } from "node:path";
import { afterAll, beforeAll, expect, it } from "vitest";
import { accountCalls, goodPassword, newestMail, newRider, type CallAccount } from "../../tests/tools/accountCalls";
import { startService } from "../../tests/tools/service";
import { revisionHeader } from "../../src/account/client/protocol";
import { membersOf } from "../../src/account/client/values";

let service: Awaited<ReturnType<typeof startService>>;
let call: CallAccount;
let token: string;
let passedMs = 0;
beforeAll(async () => {
  service = await startService({ now: () => Date.now() + passedMs });
  call = accountCalls(service.url);
  token = (await newRider(call, "ada@tarnwell.test")).accessToken;
});
afterAll(() => service.close());

const put = async (key: string, baseRev: number, value: unknown) => {
  const { status, data } = await call("PUT", `/data/${key}`, { token, body: { baseRev, value } });
  return { status, data };
};
const get = async (key: string) => (await call("GET", `/data/${key}`, { token })).data;

it("counts the revisions of each document, and hands back what is newer", async () => {
  const value = { theme: "dark", "ü\0": [1.5, null, "\ud83d"] };
  expect(await put("settings", 0, { theme: "light" })).toEqual({ status: 200, data: { rev: 1 } });
  expect(await put("settings", 1, value)).toEqual({ status: 200, data: { rev: 2 } });
  expect(await get("settings")).toEqual({ rev: 2, value });
  expect(await put("settings", 1, {})).toEqual({ status: 409, data: { error: "conflict", rev: 2, value } });
  expect(await put("rider", 3, {})).toEqual({ status: 409, data: { error: "conflict", rev: 0, value: null } });
  expect(await get("rider")).toEqual({ error: "not_found" });
});

it("lets one of two win who write at once", async () => {
  const replies = await Promise.all([put("rider", 0, { by: 1 }), put("rider", 0, { by: 2 })]);
  const lost = replies.find(({ status }) => status === 409);
  expect(replies.filter(({ status }) => status === 200)).toHaveLength(1);
  expect(lost?.data).toEqual({ error: "conflict", ...((await get("rider")) as object) });
});

/** Sends the beginning of a document. `finish` sends the rest, `leave` breaks off. */
function sendSlowly(text: string, headers = {}) {
  const sending = request(`${service.url}/konto/v1/data/rider`, {
    method: "PUT",
    headers: {
      "Content-Type": "application/json",
      "Content-Length": text.length,
      Authorization: `Bearer ${token}`,
      ...headers,
    },
  }).on("error", () => {});
  sending.write(text.slice(0, 5));
  return {
    status: once(sending, "response").then(
      ([reply]) => (reply as IncomingMessage).resume().statusCode,
      () => "gone",
    ),
    finish: () => sending.end(text.slice(5)),
    leave: () => sending.destroy(),
  };
}

it("takes one change of a document at a time, whoever leaves meanwhile, and lets other documents pass", async () => {
  const { rev: baseRev } = (await get("rider")) as { rev: number };
  const first = sendSlowly(JSON.stringify({ baseRev, value: { by: 3 } }));
  await get("rider");
  const second = sendSlowly(JSON.stringify({ baseRev, value: { by: 4 } }));
  const third = put("rider", baseRev, { by: 5 });
  expect(await Promise.race([third, get("rider")])).toMatchObject({ rev: baseRev });
  expect((await put("progress", 9, {})).status).toBe(409);
  second.leave();
  first.finish();
  expect([await first.status, await second.status, await third]).toEqual([
    200,
    "gone",
    { status: 409, data: { error: "conflict", rev: baseRev + 1, value: { by: 3 } } },
  ]);
});

it("refuses an outdated document before it has come", async () => {
  const outdated = sendSlowly(JSON.stringify({ baseRev: 0, value: {} }), { [revisionHeader]: 0 });
  expect(await outdated.status).toBe(409);
  outdated.leave();
});

it("keeps years of rides once the address is confirmed, about a thousand before, and never everything", async () => {
  const tooLarge = { status: 413, data: { error: "too_large" } };
  expect(await put("progress", 0, { ledger: "x".repeat(1024 * 1024) })).toEqual(tooLarge);
  expect((await put("progress", 0, { ledger: "x".repeat(1_000_000) })).status).toBe(200);
  const { link } = await newestMail(service.mailFolder, "ada@tarnwell.test");
  await call("POST", "/verify/confirm", { body: { token: link.hash.slice(1) } });
  const rides = { ledger: "x".repeat(8_000_000) };
  expect((await put("progress", 1, rides)).status).toBe(200);
  expect(await get("progress")).toEqual({ rev: 2, value: rides });
  expect(await put("progress", 2, { ledger: "x".repeat(8 * 1024 * 1024) })).toEqual(tooLarge);
});

it("forgets all of an account that is deleted, down to the last byte on the disk", async () => {
  const folder = dirname(service.mailFolder);
  const readable = async () => {
    const files = await Promise.all(
      (await readdir(folder))
        .filter((name) => name.startsWith("tarnwell.db"))
        .map((name) => readFile(join(folder, name))),
    );
    return ["ada's own words", "ada@tarnwell.test"].filter((text) => files.some((file) => file.includes(text)));
  };
  await put("settings", 2, { only: "ada's own words" });
  const other = await newRider(call, "ben@tarnwell.test");
  await call("PUT", "/data/rider", { token: other.accessToken, body: { baseRev: 0, value: { by: "ben" } } });
  const remove = (password: string) => call("DELETE", "/me", { token, body: { password } });
  expect((await remove("not this one")).data).toEqual({ error: "bad_credentials" });
  expect(await readable()).toHaveLength(2);
  // A device asks twice if the first answer comes too late or gets lost.
  expect((await Promise.all([remove(goodPassword), remove(goodPassword)])).map(({ status }) => status)).toEqual([
    204, 204,
  ]);
  await expect.poll(readable).toEqual([]);
  expect((await call("GET", "/me", { token })).data).toEqual({ error: "unauthorized" });
  token = (await newRider(call, "ada@tarnwell.test")).accessToken;
  expect(await get("rider")).toEqual({ error: "not_found" });
  expect((await call("GET", "/data/rider", { token: other.accessToken })).status).toBe(200);
});

it("gives those who never confirm their address room for another thousand rides each month", async () => {
  const body = { email: "cleo@tarnwell.test", password: goodPassword };
  await newRider(call, body.email);
  const statuses: number[] = [];
  for (const { month, megabytes, rev } of [
    { month: 0, megabytes: 1.1, rev: 0 },
    { month: 1, megabytes: 1.1, rev: 0 },
    { month: 1, megabytes: 2.1, rev: 1 },
    { month: 7, megabytes: 7.9, rev: 1 },
  ]) {
    passedMs = month * 30 * 24 * 3_600_000;
    token = String(membersOf((await call("POST", "/login", { body })).data).accessToken);
    statuses.push((await put("progress", rev, { ledger: "x".repeat(megabytes * 1024 * 1024) })).status);
  }
  expect(statuses).toEqual([413, 200, 413, 200]);
});

import { createElement, type FunctionComponent } from "react";
import { renderToStaticMarkup } from "react-dom/server";
import { afterAll, beforeAll, beforeEach, expect, it } from "vitest";
import { accountCalls, newRider } from "../../../tests/tools/accountCalls";
import { FakeStorage } from "../../../tests/tools/fakeStorage";
import { startFakeStrava, stravaProgram, type StravaMood } from "../../../tests/tools/fakeStrava";
import { startService } from "../../../tests/tools/service";
import { AccountClient } from "../../account/client/accountClient";
import { servicePath } from "../../account/client/protocol";
import { heldVault } from "../../account/session/vaults";
import { httpRequest } from "../../core/http";
import { TextStore } from "../../core/storage";
import { setLanguage } from "../../i18n/translate";
import type { RideRecord } from "../records";
import { Strava } from "./strava";
import { StravaRideCard } from "./StravaRideCard";
import { StravaSettingsCard } from "./StravaSettingsCard";
import { countTry } from "./uploadReplies";
import { StravaContext } from "./useStrava";

let fake: Awaited<ReturnType<typeof startFakeStrava>>;
let service: Awaited<ReturnType<typeof startService>>;
let nowMs = Date.now();
beforeAll(async () => {
  setLanguage("de");
  fake = await startFakeStrava();
  service = await startService({ now: () => nowMs, exchangeStrava: fake.exchange });
});
afterAll(async () => {
  setLanguage("system");
  fake.close();
  await service.close();
});

const startedAt = new Date(2026, 4, 3, 16).getTime();
const id = String(startedAt);
const rideOf = (rideId: string): RideRecord => ({
  id: rideId,
  kind: "free",
  title: "Freie Fahrt",
  startedAt: Number(rideId),
  ftpW: 0,
  durationS: 60,
  distanceM: 480,
  avgPowerW: 200,
  maxPowerW: 200,
  avgHr: null,
  ascentM: 0,
  kcal: 12,
  samples: Array.from({ length: 60 }, (_, s) => ({
    s,
    powerW: 200,
    cadenceRpm: 90,
    heartRateBpm: null,
    speedMs: 8,
    distanceM: s * 8,
    gradePct: 0,
    altM: 0,
    gear: 9,
  })),
});

let riders = 0;
let rides: Map<string, RideRecord>;
let passesMs: number[];
let texts: FakeStorage;
let client: AccountClient;
let strava: Strava;

const openStrava = (rider = riders) =>
  new Strava({
    config: { clientId: stravaProgram.id, address: fake.url, serviceOrigin: service.url, platform: "w" },
    texts: new TextStore(() => texts),
    client,
    ftpW: () => 250,
    // Nothing that an earlier test left running reaches Strava any more.
    http: (request) => (rider === riders ? httpRequest(request) : new Promise(() => {})),
    loadRide: async (rideId) => rides.get(rideId) ?? null,
    // Waiting takes no time, it only moves the clock.
    clock: {
      now: () => nowMs,
      async wait(ms) {
        if (rider !== riders) await new Promise(() => {});
        nowMs += ms;
      },
      later(ms, run) {
        if (rider !== riders) return () => {};
        passesMs.push(ms);
        const timer =
          passesMs.length < 60
            ? setTimeout(() => {
                if (rider === riders) {
                  nowMs += ms;
                  run();
                }
              })
            : undefined;
        return () => clearTimeout(timer);
      },
    },
  });

beforeEach(async () => {
  riders++;
  fake.mood = "well";
  fake.uploads.clear();
  fake.asked.length = 0;
  rides = new Map([[id, rideOf(id)]]);
  passesMs = [];
  texts = new FakeStorage();
  client = new AccountClient({
    base: service.url + servicePath,
    client: "android",
    fetch,
    vault: heldVault(),
    now: () => nowMs,
  });
  await client.adopt(await newRider(accountCalls(service.url), `rider${riders}@tarnwell.test`));
  strava = openStrava();
});

/** What the rider does on Strava's page, and the way back. */
async function connect(answer = "Authorize"): Promise<void> {
  const link = await strava.prepareConnect();
  strava.rememberAuth(link!);
  const page = await (await fetch(link!.url)).text();
  const [, back] = new RegExp(`href="([^"]+)">${answer}<`).exec(page)!;
  const reply = await fetch(back.replaceAll("&amp;", "&"), { redirect: "manual" });
  strava.takeReturn(reply.headers.get("Location")!.split("#")[1]);
  await expect.poll(() => strava.store.state.connecting).toBe(false);
}

const seen = (card: FunctionComponent) =>
  renderToStaticMarkup(createElement(StravaContext, { value: strava }, createElement(card)))
    .replace(/<[^>]+>/g, "|")
    .replace(/\|+/g, "|");
const rideCard = () => seen(() => createElement(StravaRideCard, { rideId: id }));
const settingsCard = () => seen(StravaSettingsCard);
const job = () => strava.store.state.jobs.get(id);

it("links, takes a ride along with file, title and text, and unlinks", async () => {
  await connect();
  await strava.checkServer();
  expect(settingsCard()).toContain(
    "|Mit Strava verbunden.|Verbunden als Ada Berg|Trennen|Automatisch hochladen|An|Aus|",
  );
  strava.takeRide({ id: "5", durationS: 59 });
  strava.takeRide(rides.get(id)!);
  await expect.poll(() => job()?.state).toBe("done");
  expect(rideCard()).toBe("|Strava|Bei Strava|Bei Strava ansehen|");
  const [{ fields, file }] = fake.uploads.values();
  expect(fields).toMatchObject({
    description: expect.stringContaining("IF 0,"),
    trainer: "1",
    data_type: "fit",
    external_id: `${id}.fit`,
  });
  expect([file.name, file.type, new TextDecoder().decode((await file.arrayBuffer()).slice(8, 12))]).toEqual([
    "Tarnwell_2026-05-03_1600.fit",
    "application/vnd.ant.fit",
    ".FIT",
  ]);

  const atHome = strava;
  strava = openStrava();
  strava.store.load();
  expect(rideCard()).toContain("|Bei Strava|");
  texts = new FakeStorage();
  const elsewhere = (strava = openStrava());
  await elsewhere.checkLink();
  expect(settingsCard()).toContain("|Verbunden als Ada Berg|");
  expect(await elsewhere.unlink()).toBe(true);
  await atHome.checkLink();
  expect([atHome.store.state.account, atHome.store.state.jobs.get(id)?.state]).toEqual([null, "done"]);
});

it.each<{ mood: StravaMood; text: string; state: string; passes?: number[] }>([
  { mood: "well", text: "|Strava|Bei Strava|Bei Strava ansehen|", state: "done" },
  { mood: "duplicate", text: "|Strava|Bei Strava|Bei Strava ansehen|", state: "done" },
  { mood: "old duplicate", text: "|Strava|Bei Strava|Bei Strava ansehen|", state: "done" },
  {
    mood: "unreadable",
    text: "|Strava hat die Fahrt abgelehnt.| (The file is malformed.)|Erneut versuchen|",
    state: "error",
  },
  {
    mood: "refuses",
    text: "|Strava hat die Fahrt abgelehnt.| (Bad Request: Upload data empty)|Erneut versuchen|",
    state: "error",
  },
  { mood: "deleted", text: "|Strava war mehrmals nicht erreichbar.|Erneut versuchen|", state: "error" },
  { mood: "slow", text: "|Strava war mehrmals nicht erreichbar.|Erneut versuchen|", state: "error" },
  {
    mood: "forgets",
    text: "|Strava war mehrmals nicht erreichbar.|Erneut versuchen|",
    state: "error",
    passes: Array<number>(6).fill(120_000),
  },
  {
    mood: "too many",
    text: "|Strava war mehrmals nicht erreichbar.|Erneut versuchen|",
    state: "error",
    passes: Array<number>(6).fill(120_000),
  },
  { mood: "down", text: "|Strava war mehrmals nicht erreichbar.|Erneut versuchen|", state: "error" },
  { mood: "talks nonsense", text: "|Strava war mehrmals nicht erreichbar.|Erneut versuchen|", state: "error" },
])("a Strava that is in the mood '$mood'", async ({ mood, text, state, passes }) => {
  await connect();
  fake.mood = mood;
  strava.requestUpload(id);
  await expect.poll(() => job()?.state).toBe(state);
  expect(rideCard()).toContain(text);
  if (passes) expect(passesMs).toEqual(passes);
  // Strava is asked about a file for an hour at most, whatever becomes of it.
  expect(fake.asked.length).toBeLessThan(400);
});

it.each([
  { state: "queued", at: 2000 },
  // Otherwise each failure would give the file another hour.
  { state: "processing", at: 1000 },
] as const)("a $state ride's last change after a failed try is that of $at ms", ({ state, at }) => {
  expect(countTry({ state, tries: 1, at: 1000 }, 2000)).toEqual({ state, tries: 2, at });
});

it("waits without counting while nobody answers, and goes on with the next ride while one is being read", async () => {
  await connect();
  for (const mood of ["silent", "cut off"] as const) {
    fake.mood = mood;
    strava.requestUpload(id);
    await expect.poll(() => passesMs.length).toBeGreaterThan(3);
    expect([new Set(passesMs), job()]).toEqual([
      new Set([300_000]),
      expect.objectContaining({ state: "queued", tries: 0 }),
    ]);
    passesMs = [];
  }
  fake.mood = "slow";
  const next = String(startedAt + 1);
  rides.set(next, rideOf(next));
  strava.requestUpload(next);
  await expect
    .poll(() => [...fake.uploads.values()].map(({ fields }) => fields.external_id))
    .toEqual([`${id}.fit`, `${next}.fit`]);
  expect(settingsCard()).toContain("|2 Fahrten warten auf das Hochladen.|");
});

it("asks to connect again once Strava has refused two tokens in a row, and then takes the waiting ride along", async () => {
  await connect();
  fake.mood = "revoked";
  strava.requestUpload(id);
  await expect.poll(() => strava.store.state.account?.expired).toBe(true);
  expect(fake.asked.filter((line) => line === "POST /api/v3/uploads")).toHaveLength(2);
  expect(settingsCard()).toMatch(/Trennen\|Verbindung abgelaufen. Bitte neu verbinden.\|Eine Fahrt wartet/);
  expect(rideCard()).toBe("|Strava|Wartet auf das Hochladen zu Strava.|");
  fake.mood = "well";
  await connect();
  await expect.poll(() => job()?.state).toBe("done");
});

it.each([
  { moment: "while the ride is sent", path: "POST /api/v3/uploads" },
  { moment: "while the file is being read", path: "GET /api/v3/uploads/" },
])("brings nothing back that was unlinked $moment, and gives the ride to nobody else", async ({ path }) => {
  await connect();
  fake.mood = "slow";
  const { state } = strava.store;
  const answer = fake.hold(path);
  strava.requestUpload(id);
  await answer.arrived;
  expect(await strava.unlink()).toBe(true);
  await connect();
  expect(strava.store.state.account).toEqual(state.account);
  const sent = fake.asked.length;
  answer.release();
  await expect.poll(() => passesMs).toEqual([]);
  await new Promise((resolve) => {
    setTimeout(resolve, 100);
  });
  expect([strava.store.state.jobs.size, fake.asked.slice(sent)]).toEqual([0, []]);
});

it.each([
  { answer: "Cancel", text: "Verbinden abgebrochen." },
  { answer: "Authorize without uploads", text: "Bitte erlaube das Hochladen von Aktivitäten." },
])("says what is missing after '$answer'", async ({ answer, text }) => {
  await strava.checkServer();
  await connect(answer);
  expect(settingsCard()).toContain(`|${text}|`);
  expect(settingsCard()).not.toContain("|Trennen|");
});

it("trusts only the return that this device is waiting for, for half an hour", async () => {
  const returned: string[] = [];
  strava.start(() => {
    returned.push(strava.store.state.authError ?? "none");
  });
  const { state, verifier } = (await strava.prepareConnect())!;
  strava.takeReturn(new URLSearchParams({ strava: "1", state, key: verifier }).toString());
  strava.rememberAuth((await strava.prepareConnect())!);
  nowMs += 31 * 60_000;
  const pending = JSON.parse(texts.getItem("tarnwell.strava.auth.v1")!) as { state: string };
  strava.takeReturn(new URLSearchParams({ strava: "1", state: pending.state, key: verifier }).toString());
  strava.takeReturn("strava=1&state=w.short&key=x");
  strava.takeReturn("tarnwell://group/ABC234");
  expect([returned, strava.store.state.returnSeq, strava.takeReturnFlag(), strava.takeReturnFlag()]).toEqual([
    ["state", "state"],
    2,
    true,
    false,
  ]);
});

it("moves a link that an older version kept on the device to the account", async () => {
  const tokens = { accessToken: "access-old", refreshToken: "refresh-1", expiresAt: Math.floor(nowMs / 1000) + 60 };
  texts.setItem("tarnwell.strava.v1", JSON.stringify({ tokens, athlete: "Ada", auto: false }));
  await strava.checkLink();
  expect([strava.store.state.account, texts.getItem("tarnwell.strava.v1")]).toEqual([
    { athlete: "Ada", auto: false, expired: false },
    null,
  ]);
  strava.takeRide(rides.get(id)!);
  expect(job()).toBeUndefined();
  strava.requestUpload(id);
  await expect.poll(() => job()?.state).toBe("done");
});

it("keeps the link while the rider's own session or connection is gone", async () => {
  await connect();
  await client.forget();
  nowMs += 6 * 3_600_000;
  strava.requestUpload(id);
  await expect.poll(() => passesMs.length).toBeGreaterThan(0);
  expect([strava.store.isLinked, job()?.state, await strava.unlink(), strava.store.isLinked]).toEqual([
    true,
    "queued",
    false,
    true,
  ]);
});

it("makes a usable list of any stored text", () => {
  for (const text of [
    "",
    "[1]",
    "null",
    '{"__proto__":{"state":"done"},"x":{"state":"done"},"7":{"state":"gone"},"8":5}',
  ]) {
    texts.setItem("tarnwell.strava.jobs.v1", text);
    texts.setItem("tarnwell.strava.konto.v1", text);
    strava.store.load();
    expect(strava.store.state.jobs.size).toBe(0);
  }
  texts.setItem("tarnwell.strava.jobs.v1", '{"8":{"state":"processing","uploadId":9,"tries":-2.5}}');
  strava.store.load();
  expect(strava.store.state.jobs.get("8")).toEqual({ state: "queued", tries: 0, at: 0 });
});

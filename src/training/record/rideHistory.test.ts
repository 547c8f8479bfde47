import type { Browser, BrowserContext, Page } from "playwright";
import { build, type Rolldown } from "vite";
import { afterAll, afterEach, beforeAll, beforeEach, expect, it } from "vitest";
import { launchBrowser } from "../../../tests/tools/browser";
import type * as History from "./rideHistory";

declare const rides: typeof History;

const address = "http://rides.test/";
let browser: Browser;
let context: BrowserContext;
let script: string;

beforeAll(async () => {
  const [launched, built] = await Promise.all([
    launchBrowser(),
    build({
      configFile: false,
      logLevel: "error",
      publicDir: false,
      build: {
        write: false,
        minify: false,
        lib: { entry: "src/training/record/rideHistory.ts", formats: ["iife"], name: "rides" },
      },
    }),
  ]);
  browser = launched;
  [{ code: script }] = (built as Rolldown.RolldownOutput[])[0].output;
});
afterAll(() => browser.close());
beforeEach(async () => {
  context = await browser.newContext();
  await context.route(`${address}**`, (route) => route.fulfill({ contentType: "text/html", body: "<!doctype html>" }));
});
afterEach(() => context.close());

async function openPage(): Promise<Page> {
  const page = await context.newPage();
  await page.goto(address);
  await page.addScriptTag({ content: script });
  return page;
}

/** Code for the page that defines `ride()`, which makes up a ride of the given length. */
const rideText = `globalThis.ride = (id, seconds, more = {}) => ({
  id, kind: "world", title: "", startedAt: Number(id), ftpW: 200, durationS: seconds, distanceM: seconds * 8, ...more,
  samples: Array.from({ length: seconds }, (_, s) => ({ s, powerW: 200, cadenceRpm: 90, heartRateBpm: 140, speedMs: 8.33, distanceM: s * 8.3, gradePct: 1.2, altM: 3.4, gear: 9 })),
})`;
declare const ride: (id: string, seconds: number, more?: object) => import("../records").RideRecord;

it("lists the newest first, finds the best of those that went all the way, and lets go when the data is deleted", async () => {
  const page = await openPage();
  await page.evaluate(rideText);
  expect(
    await page.evaluate(async () => {
      const onRoute = { routeId: "see" };
      const announced: string[] = [];
      rides.rideSaved.on(({ id }) => {
        announced.push(id);
        throw new Error("a listener's own fault");
      });
      const saved = [
        await rides.saveRide(ride("1", 100, { ...onRoute, distanceM: 1000 })),
        await rides.saveRide(ride("3", 95, { ...onRoute, distanceM: 980 })),
        await rides.saveRide(ride("2", 60, { ...onRoute, distanceM: 880 })),
      ];
      const best = await rides.bestRideOnRoute("see");
      await rides.deleteSavedRide("1");
      const left = (await rides.listSavedRides()).map(({ id }) => id);
      const deleted = await new Promise((resolve) => {
        const request = indexedDB.deleteDatabase("quenmark");
        request.onsuccess = () => resolve(true);
        request.onblocked = () => resolve("blocked");
      });
      return {
        saved,
        announced,
        best: [best?.id, best?.samples.length],
        left,
        deleted,
        afterwards: await rides.saveRide(ride("4", 60)),
        lost: await rides.loadSavedRide("1"),
      };
    }),
  ).toEqual({
    saved: [true, true, true],
    announced: ["1", "3", "2", "4"],
    best: ["3", 95],
    left: ["3", "2"],
    deleted: true,
    afterwards: true,
    lost: null,
  });
});

it("stores and lists rides also after a newer program in another tab has added a store", async () => {
  const [page, newerPage] = [await openPage(), await openPage()];
  await page.evaluate(rideText);
  await page.evaluate(() => rides.saveRide(ride("1", 60)));
  await newerPage.evaluate(
    () =>
      new Promise<void>((resolve) => {
        const request = indexedDB.open("quenmark", 99);
        request.onupgradeneeded = () => request.result.createObjectStore("later");
        request.onsuccess = () => resolve();
      }),
  );
  expect(
    await page.evaluate(async () => [
      await rides.saveRide(ride("2", 60)),
      (await rides.listSavedRides()).map(({ id }) => id),
    ]),
  ).toEqual([true, ["2", "1"]]);
});

it("gives a ride with negative metres back what its speeds tell", async () => {
  const page = await openPage();
  await page.evaluate(rideText);
  expect(
    await page.evaluate(async () => {
      await rides.saveRide(ride("1", 100, { distanceM: -74_800, routeId: "see" }));
      const [listed] = await rides.listSavedRides();
      const stored = await rides.loadSavedRide("1");
      return [
        listed.distanceM,
        listed.routeId,
        "samples" in listed,
        stored?.distanceM,
        stored?.samples.at(-1)?.distanceM,
        stored?.ascentM,
      ];
    }),
  ).toEqual([833, "see", false, 833, 833, 10]);
});

it.each<{ fault: string; meta?: object; samples?: unknown }>([
  { fault: "no date", meta: { startedAt: 1e300 } },
  { fault: "no seconds and negative metres", meta: { distanceM: -5 }, samples: "" },
  { fault: "broken seconds", samples: [null] },
])("hides no other ride behind one with $fault", async (broken) => {
  const page = await openPage();
  await page.evaluate(rideText);
  expect(
    await page.evaluate(async ({ meta, samples }) => {
      for (const id of ["1", "2", "3"]) await rides.saveRide(ride(id, 60));
      const database = await new Promise<IDBDatabase>((resolve) => {
        const request = indexedDB.open("quenmark");
        request.onsuccess = () => resolve(request.result);
      });
      const change = database.transaction(["rideMeta", "rideData"], "readwrite");
      const { samples: sound, ...head } = ride("2", 60, meta);
      change.objectStore("rideMeta").put(head);
      change.objectStore("rideData").put({ id: "2", samples: samples ?? sound });
      await new Promise((resolve) => {
        change.oncomplete = resolve;
      });
      const loaded = await rides.loadSavedRide("2");
      return [(await rides.listSavedRides()).map(({ startedAt }) => startedAt), loaded?.samples.length ?? null];
    }, broken),
  ).toEqual([[3, 2, 1], broken.samples === undefined ? 60 : null]);
});

it("has a ride whole or not at all when the page dies while saving, and whole once that was confirmed", async () => {
  const watcher = await openPage();
  for (let i = 0; i < 6; i++) {
    const page = await openPage();
    await page.evaluate(rideText);
    const confirmed = page.evaluate((id) => rides.saveRide(ride(id, 18_000)), String(i + 1)).catch(() => false);
    await new Promise((resolve) => {
      setTimeout(resolve, i * 25);
    });
    const session = await context.newCDPSession(page);
    const wasSaved = await Promise.race([
      confirmed,
      session.send("Page.crash").then(
        () => false,
        () => false,
      ),
    ]);
    await page.close();
    const [listed, samples] = await watcher.evaluate(
      async (id) =>
        [
          (await rides.listSavedRides()).some((meta) => meta.id === id),
          (await rides.loadSavedRide(id))?.samples.length ?? 0,
        ] as const,
      String(i + 1),
    );
    expect(samples).toBe(listed ? 18_000 : 0);
    if (wasSaved) expect(listed).toBe(true);
  }
});

it("says so when the disk is full", async () => {
  const page = await openPage();
  await page.evaluate(rideText);
  const session = await context.newCDPSession(page);
  await session.send("Storage.overrideQuotaForOrigin", { origin: address.slice(0, -1), quotaSize: 1 });
  expect(
    await page.evaluate(async () => [await rides.saveRide(ride("1", 3600)), (await rides.listSavedRides()).length]),
  ).toEqual([false, 0]);
});

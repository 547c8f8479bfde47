import type { Browser, BrowserContext, Page } from "playwright";
import { build, type Rolldown } from "vite";
import { afterAll, afterEach, beforeAll, beforeEach, expect, it } from "vitest";
import type * as Session from "../src/account/session/accountSession";
import type * as Program from "../src/account/session/programClient";
import type * as Settings from "../src/core/settings";
import type { RideRecord } from "../src/training/records";
import type * as Rides from "../src/training/record/rideHistory";
import { launchBrowser } from "./tools/browser";
import { startService } from "./tools/service";

declare global {
  /** What the page below keeps for the test. */
  var account: typeof Session & typeof Program & typeof Settings & typeof Rides;
}

const page = `<!doctype html><script type="module">
  import * as session from "/accountSession.js";
  import * as program from "/programClient.js";
  import * as settings from "/settings.js";
  import * as rides from "/rideHistory.js";
  window.account = { ...session, ...program, ...settings, ...rides };
  session.startAccountSession();
</script>`;

let service: Awaited<ReturnType<typeof startService>>;
let browser: Browser;
let files: Map<string, string>;
beforeAll(async () => {
  [service, browser, files] = await Promise.all([startService(), launchBrowser(), bundle()]);
});
afterAll(() => Promise.all([browser.close(), service.close()]));

async function bundle(): Promise<Map<string, string>> {
  const { output } = (await build({
    configFile: false,
    logLevel: "silent",
    build: {
      write: false,
      rolldownOptions: {
        input: [
          "account/session/accountSession.ts",
          "account/session/programClient.ts",
          "core/settings.ts",
          "training/record/rideHistory.ts",
        ].map((file) => `${import.meta.dirname}/../src/${file}`),
        preserveEntrySignatures: "strict",
        output: { entryFileNames: "[name].js", chunkFileNames: "[name].js" },
      },
    },
  })) as Rolldown.RolldownOutput;
  return new Map([
    ["/", page],
    ...output.map((file) => [`/${file.fileName}`, file.type === "chunk" ? file.code : ""] as const),
  ]);
}

const phaseOf = (tab: Page) =>
  tab
    .waitForFunction(() => {
      const state = globalThis.account?.getAccountState();
      return state && state.phase !== "checking" && `${state.phase} ${state.me?.name} ${state.expired}`;
    })
    .then((state) => state.jsonValue());

let context: BrowserContext;
beforeEach(async () => {
  context = await browser.newContext({ baseURL: service.url });
  await context.route(
    ({ pathname }) => files.has(pathname),
    (route) => {
      const { pathname } = new URL(route.request().url());
      return route.fulfill({
        body: files.get(pathname),
        contentType: pathname === "/" ? "text/html" : "text/javascript",
      });
    },
  );
});
afterEach(() => context.close());

it("tabs share one sign-in, until somebody else takes it over", async () => {
  const tabs = await Promise.all(Array.from({ length: 3 }, () => context.newPage()));
  const [first, second] = tabs;
  await first.goto("/");
  expect(await phaseOf(first)).toBe("signin undefined false");
  await first.evaluate(() => account.registerAccount("ada@tarnwell.test", "zwölf Kurbeln", "Ada", "de"));
  for (let i = 0; i < 3; i++) {
    await Promise.all(tabs.map((tab) => tab.goto("/")));
    expect(await Promise.all(tabs.map(phaseOf))).toEqual(tabs.map(() => "in Ada false"));
  }
  expect(await first.evaluate(() => document.cookie)).toBe("");

  await Promise.all([second.waitForEvent("load"), second.evaluate(() => void account.signOut())]);
  expect(await phaseOf(second)).toBe("signin undefined false");
  await second.evaluate(() => void account.registerAccount("bob@tarnwell.test", "zwölf Pedale", "Bob", "de"));
  await second.waitForFunction(() => globalThis.account?.getAccountState().me?.name === "Bob");
  expect(await first.evaluate(() => account.accountClient.fetchMe())).toMatchObject({ ok: false, status: 401 });
  expect(await phaseOf(first)).toBe("in Ada true");
  await first.evaluate(() => void account.signInAgain());
  await first.waitForFunction(() => globalThis.account?.getAccountState().me?.name === "Bob");
});

it("a tab in which somebody rides goes on when another one signs out, and keeps nothing when it deletes the account", async () => {
  const [first, second] = [await context.newPage(), await context.newPage()];
  await first.goto("/");
  await phaseOf(first);
  await first.evaluate(() => account.registerAccount("cleo@tarnwell.test", "zwölf Kurbeln", "Cleo", "de"));
  await second.goto("/");
  expect(await phaseOf(second)).toBe("in Cleo false");
  // Writes as often as it can, so that some of it comes while the other tab clears up.
  await second.evaluate(() => {
    const write = async (count: number): Promise<void> => {
      account.saveSettings(account.normaliseSettings({ riderKg: 50 + (count % 50) }));
      await account.saveRide({
        id: `ride ${count}`,
        startedAt: count,
        distanceM: 1,
        samples: [],
      } as Partial<RideRecord> as RideRecord);
      setTimeout(() => void write(count + 1));
    };
    void write(0);
  });
  const rides = () => second.evaluate(async () => (await account.listSavedRides()).length);

  await Promise.all([first.waitForEvent("load"), first.evaluate(() => void account.signOut())]);
  expect(await phaseOf(first)).toBe("signin undefined false");
  const before = await rides();
  await expect.poll(rides).toBeGreaterThan(before);

  await first.evaluate(() => account.signIn("cleo@tarnwell.test", "zwölf Kurbeln"));
  const reloads = [first, second].map((tab) => tab.waitForEvent("load"));
  await first.evaluate(() => void account.deleteAccountAndData("zwölf Kurbeln"));
  await Promise.all(reloads);
  expect(await Promise.all([first, second].map(phaseOf))).toEqual(["signin undefined false", "signin undefined false"]);
  expect(await first.evaluate(async () => [Object.keys(localStorage), await indexedDB.databases()])).toEqual([
    ["tarnwell.konto.altbestand.v1"],
    [],
  ]);
});

it("whoever signs in while another tab still waits for its sign-out stays signed in", async () => {
  const [first, second] = [await context.newPage(), await context.newPage()];
  await Promise.all([first.goto("/"), second.goto("/")]);
  await Promise.all([first, second].map(phaseOf));
  await first.evaluate(() => account.registerAccount("dora@tarnwell.test", "zwölf Kurbeln", "Dora", "de"));
  let goOn = () => {};
  const held = new Promise<void>((resolve) => {
    goOn = resolve;
  });
  await context.route("**/logout", async (route) => {
    await held;
    await route.continue();
  });
  const [request, reload] = [first.waitForRequest("**/logout"), first.waitForEvent("load")];
  await first.evaluate(() => void account.signOut());
  await request;
  const signedIn = second.evaluate(() => account.signIn("dora@tarnwell.test", "zwölf Kurbeln"));
  // The second tab waits for its turn, as it should, or it is signed in too early.
  await expect
    .poll(() =>
      second.evaluate(
        async () => account.getAccountState().phase === "in" || (await navigator.locks.query()).pending?.length,
      ),
    )
    .toBeTruthy();
  goOn();
  expect([await signedIn, await reload]).toEqual([null, first]);
  await second.reload();
  expect(await phaseOf(second)).toBe("in Dora false");
});

it("a tab that fell asleep while it had its turn keeps nobody from signing in and out", async () => {
  const [first, second] = [await context.newPage(), await context.newPage()];
  await Promise.all([first.goto("/"), second.goto("/")]);
  await Promise.all([first, second].map(phaseOf));
  await first.evaluate(
    () =>
      new Promise<void>((hasTurn) => {
        void navigator.locks.request("tarnwell-konto-erneuern", () => new Promise(() => hasTurn()));
      }),
  );
  // Makes the second tab give up waiting for its turn at once.
  await second.evaluate(() => {
    AbortSignal.timeout = () => AbortSignal.abort();
  });
  expect(
    await second.evaluate(() => account.registerAccount("emil@tarnwell.test", "zwölf Kurbeln", "Emil", "de")),
  ).toBeNull();
  await second.evaluate(() => account.accountClient.logout());
  expect(await second.evaluate(() => account.accountClient.me)).toBeNull();
});

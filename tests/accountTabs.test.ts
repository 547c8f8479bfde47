import type { Browser, Page } from "playwright";
import { build, type Rolldown } from "vite";
import { afterAll, beforeAll, expect, it } from "vitest";
import type * as Session from "../src/account/session/accountSession";
import type * as Program from "../src/account/session/programClient";
import { launchBrowser } from "./tools/browser";
import { startService } from "./tools/service";

declare global {
  /** What the page below keeps for the test. */
  var account: typeof Session & typeof Program;
}

const page = `<!doctype html><script type="module">
  import * as session from "/accountSession.js";
  import * as program from "/programClient.js";
  window.account = { ...session, ...program };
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
  const { output } = await build({
    configFile: false,
    logLevel: "silent",
    build: {
      write: false,
      rolldownOptions: {
        input: ["accountSession.ts", "programClient.ts"].map((file) => `${import.meta.dirname}/../src/account/session/${file}`),
        preserveEntrySignatures: "strict",
        output: { entryFileNames: "[name].js", chunkFileNames: "[name].js" },
      },
    },
  }) as Rolldown.RolldownOutput;
  return new Map([["/", page], ...output.map((file) => [`/${file.fileName}`, file.type === "chunk" ? file.code : ""] as const)]);
}

const phaseOf = (tab: Page) => tab.waitForFunction(() => {
  const state = globalThis.account?.getAccountState();
  return state && state.phase !== "checking" && `${state.phase} ${state.me?.name} ${state.expired}`;
}).then((state) => state.jsonValue());

it("tabs share one sign-in, until somebody else takes it over", async () => {
  const context = await browser.newContext({ baseURL: service.url });
  await context.route(({ pathname }) => files.has(pathname), (route) => {
    const { pathname } = new URL(route.request().url());
    return route.fulfill({ body: files.get(pathname), contentType: pathname === "/" ? "text/html" : "text/javascript" });
  });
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

import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import react from "@vitejs/plugin-react";
import type { Browser, Page } from "playwright";
import { build } from "vite";
import { afterAll, beforeAll, expect, it } from "vitest";
import { contentPolicy } from "../src/core/contentPolicy";
import { serveSite } from "../server/site/serveSite";
import { goodPassword } from "./tools/accountCalls";
import { launchBrowser } from "./tools/browser";
import { startFakeStrava, stravaProgram } from "./tools/fakeStrava";
import { startService } from "./tools/service";

let strava: Awaited<ReturnType<typeof startFakeStrava>>;
let service: Awaited<ReturnType<typeof startService>>;
let browser: Browser;
let siteFolder: string;
beforeAll(async () => {
  [strava, siteFolder, browser] = await Promise.all([
    startFakeStrava(),
    mkdtemp(join(tmpdir(), "tarnwell-site-")),
    launchBrowser(),
  ]);
  // The usual build doesn't know this Strava.
  await build({
    configFile: false,
    base: "/app/",
    publicDir: false,
    logLevel: "error",
    plugins: [react()],
    define: {
      "import.meta.env.TARNWELL_STRAVA_ID": JSON.stringify(stravaProgram.id),
      "import.meta.env.TARNWELL_STRAVA_URL": JSON.stringify(strava.url),
    },
    build: { outDir: join(siteFolder, "app"), minify: false, chunkSizeWarningLimit: Infinity },
  });
  service = await startService({
    exchangeStrava: strava.exchange,
    site: serveSite(siteFolder, contentPolicy([strava.url])),
  });
});
afterAll(async () => {
  strava.close();
  await Promise.all([browser.close(), service.close(), rm(siteFolder, { recursive: true, force: true })]);
});

const press = (page: Page, name: string | RegExp) => page.getByRole("button", { name }).first().click();
const onStrava = (page: Page) => page.getByText("Bei Strava", { exact: true });

it("connects, takes the next ride along, shows it there, and disconnects", async () => {
  const context = await browser.newContext({ locale: "de", baseURL: service.url, reducedMotion: "reduce" });
  const page = await context.newPage();
  await page.clock.install();
  await page.goto("/app/");
  await press(page, "Neues Konto");
  for (const [label, text] of [
    ["Name", "Ada"],
    ["E-Mail", "ada@tarnwell.test"],
    ["Passwort", goodPassword],
  ])
    await page.getByLabel(label, { exact: true }).fill(text);
  await press(page, "Konto anlegen");
  await press(page, "Einstellungen");
  await page.getByRole("link", { name: "Mit Strava verbinden" }).click();
  await page.getByRole("link", { name: "Authorize", exact: true }).click();
  await page.getByText("Mit Strava verbunden.").waitFor();
  expect(new URL(page.url()).hash).toBe("");
  expect(await page.evaluate(() => document.activeElement?.getAttribute("aria-label"))).toBe("Strava");

  await press(page, "Zurück");
  await press(page, /^Training/);
  await press(page, "Ohne Rad testen");
  await press(page, /Freie Fahrt/);
  await page.getByText("Leistung 3 s").waitFor();
  await page.clock.fastForward(70_000);
  await page.keyboard.press("k");
  await press(page, "Fahrt beenden");
  await onStrava(page).waitFor();
  expect([...strava.uploads.values()].map(({ fields }) => fields.trainer)).toEqual(["1"]);
  await press(page, "Fertig");
  await press(page, "Zurück");

  await press(page, "Einstellungen");
  await press(page, "Trennen");
  await page.getByRole("link", { name: "Mit Strava verbinden" }).waitFor();
  await press(page, "Zurück");
  await page.reload();
  await press(page, /Verlauf/);
  await onStrava(page).waitFor();
  await context.close();
});

import { randomUUID } from "node:crypto";
import type { Browser, BrowserContext, Page } from "playwright";
import { afterAll, afterEach, beforeAll, beforeEach, expect, it } from "vitest";
import { ftmsUuids } from "../src/devices/bluetooth/uuids";
import { pageArgs } from "../tools/chromium.mjs";
import { goodPassword } from "./tools/accountCalls";
import { ChooserRider } from "./tools/bleChooser";
import { SimulatedRadio } from "./tools/bleRadio";
import { blePageScript, simulatedTrainer } from "./tools/bleTrainer";
import { launchBrowser } from "./tools/browser";
import { bikeData } from "./tools/fakeSmartTrainer";
import { startProgram, type Program } from "./tools/program";

/** Command that makes the trainer easy: a flat road without air resistance. */
const easy = [0x11, 0, 0, 0, 0, 40, 0];

let program: Program;
let blePage: string;
beforeAll(async () => {
  [program, blePage] = await Promise.all([startProgram(), blePageScript()]);
});
afterAll(() => program.stop());

// A browser holds one set of simulated devices, which doesn't outlive the page that used them: each test needs its own.
let browser: Browser;
beforeEach(async () => {
  browser = await launchBrowser(pageArgs);
});
afterEach(() => browser.close());

async function connectTrainer(context: BrowserContext, page: Page): Promise<SimulatedRadio> {
  const radio = new SimulatedRadio(await browser.newBrowserCDPSession(), async () => page.mainFrame());
  const rider = new ChooserRider(await context.newCDPSession(page));
  await radio.start();
  await rider.start();
  await radio.add(simulatedTrainer);
  await rider.pick(simulatedTrainer.address);
  await page.evaluate((address) => {
    globalThis.blePage!.picked = address;
  }, simulatedTrainer.address);
  await page.getByRole("button", { name: /^Geräte:/ }).click();
  await page.getByRole("button", { name: "Verbinden", exact: true }).first().click();
  await page.getByRole("button", { name: "Trennen", exact: true }).waitFor();
  return radio;
}

const startErgRide = async (page: Page) => {
  await page.keyboard.press("Escape");
  await page.getByRole("button", { name: /^Training/ }).click();
  await page.getByRole("button", { name: /ERG-Fahrt/ }).click();
};
const tryErg = (page: Page) => page.getByRole("button", { name: "ERG", exact: true }).click();
const press = (name: string) => (page: Page) => page.getByRole("button", { name, exact: true }).first().click();
const hide = (page: Page) =>
  page.evaluate(() => {
    Object.defineProperty(document, "visibilityState", { value: "hidden" });
    document.dispatchEvent(new Event("visibilitychange"));
  });

// Retried, as Chromium gives a closing page only half a second and may lose what it writes in its last moments: on a
// busy machine twice in a row.
it.each<{ way: string; hold: (page: Page) => Promise<void>; watts: number; leave: (page: Page) => Promise<unknown> }>([
  { way: "the page is loaded anew", hold: startErgRide, watts: 130, leave: (page) => page.reload() },
  { way: "the tab is closed", hold: startErgRide, watts: 130, leave: (page) => page.close({ runBeforeUnload: true }) },
  { way: "the page is hidden", hold: startErgRide, watts: 130, leave: hide },
  { way: "the rider has disconnected it", hold: tryErg, watts: 150, leave: press("Trennen") },
  { way: "another one is in its place", hold: tryErg, watts: 150, leave: press("Simulierter Trainer") },
])("a trainer that holds the rider's watts is easy once $way", { retry: 5 }, async ({ hold, watts, leave }) => {
  const context = await browser.newContext({ locale: "de-AT", baseURL: program.url, reducedMotion: "reduce" });
  await context.addInitScript(blePage);
  await context.request.post("/konto/v1/register", {
    data: { email: `${randomUUID()}@tarnwell.test`, password: goodPassword, name: "Mira" },
  });
  const page = await context.newPage();
  await page.goto("/app/");
  const radio = await connectTrainer(context, page);
  const pedal = () => radio.notify(simulatedTrainer.address, ftmsUuids.indoorBikeData, bikeData());
  await pedal();
  await hold(page);
  // Waits for the last command. Until the trainer has reached its target, one follows every 250 ms, and a busy machine
  // might still be answering it when the page ends.
  await expect
    .poll(async () => {
      await pedal();
      return radio.writes.at(-1)?.bytes;
    })
    .toEqual([5, watts, 0]);
  await radio.answered();
  await leave(page);
  await expect.poll(() => radio.writes.at(-1)?.bytes).toEqual(easy);
});

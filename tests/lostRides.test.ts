import type { Browser, BrowserContext, Page } from "playwright";
import { afterAll, afterEach, beforeAll, beforeEach, expect, it } from "vitest";
import { goodPassword } from "./tools/accountCalls";
import { launchBrowser } from "./tools/browser";
import { startProgram, type Program } from "./tools/program";

let program: Program;
let browser: Browser;
let context: BrowserContext;
beforeAll(async () => {
  [program, browser] = await Promise.all([startProgram(), launchBrowser()]);
});
afterAll(() => Promise.all([browser.close(), program.stop()]));

let riders = 0;
beforeEach(async () => {
  context = await browser.newContext({ locale: "de-AT", baseURL: program.url, reducedMotion: "reduce" });
  const rider = { email: `rider${++riders}@tarnwell.test`, password: goodPassword, name: "Mira" };
  expect((await context.request.post("/konto/v1/register", { data: rider })).status()).toBe(201);
});
afterEach(() => context.close());

const button = (page: Page, name: string | RegExp) => page.getByRole("button", { name, exact: true });

/** Opens a tab in which somebody has been riding for this many minutes. */
async function ride(minutes: number): Promise<Page> {
  const page = await context.newPage();
  await page.clock.install();
  await page.goto("/app/");
  await button(page, /^Training/).click();
  await button(page, "Ohne Rad testen").click();
  await button(page, /Freie Fahrt/).click();
  await page
    .getByText(/^0:\d\d$/)
    .first()
    .waitFor();
  for (let i = 0; i < minutes; i++) await page.clock.fastForward(60_000);
  return page;
}

/**
 * Returns the lengths in minutes of the rides that the next start finds, rounded to tens since the clock also goes by
 * itself.
 */
async function startAgain(page: Page, { isTold }: { isTold: boolean }): Promise<number[]> {
  await page.goto("/app/");
  const note = page.getByText("Deine letzte Fahrt wurde unterbrochen. Du findest sie im Verlauf.");
  if (isTold) await note.waitFor();
  else await expect(note.waitFor({ timeout: 10_000 })).rejects.toThrow("Timeout");
  await button(page, /^Verlauf/)
    .first()
    .click();
  const rides = button(page, /^Freie Fahrt/);
  await rides.first().waitFor();
  return (await rides.allInnerTexts()).map((text) => {
    const [, h, min] = /(\d):(\d\d) h/.exec(text) ?? [];
    return Math.round((Number(h) * 60 + Number(min)) / 10) * 10;
  });
}

async function crash(page: Page): Promise<void> {
  const session = await context.newCDPSession(page);
  const crashed = page.waitForEvent("crash");
  session.send("Page.crash").catch(() => {});
  await crashed;
  await page.close();
}

it("finds rides in the history after a crash, a closed tab and a reload, and speaks of each once", async () => {
  await crash(await ride(20));
  const page = await context.newPage();
  expect(await startAgain(page, { isTold: true })).toEqual([20]);
  expect(await startAgain(page, { isTold: false })).toEqual([20]);
  await (await ride(30)).close();
  expect(await startAgain(page, { isTold: true })).toEqual([30, 20]);
  expect(await startAgain(await ride(40), { isTold: true })).toEqual([40, 30, 20]);
});

it("takes no ride from a tab that is still riding, and keeps all of them, however long", async () => {
  const tabs = [await ride(300), await ride(10)];
  const page = await context.newPage();
  await page.goto("/app/");
  await button(page, /^Verlauf/).click();
  await page.getByText("Noch keine Fahrten").waitFor();
  for (const tab of tabs) await tab.close();
  // All tabs share one clock: the first rode on while the second one caught up.
  expect(await startAgain(page, { isTold: true })).toEqual([10, 310]);
});

import type { Browser } from "playwright";
import { afterAll, beforeAll, expect, it } from "vitest";
import { goodPassword } from "./tools/accountCalls";
import { AndroidPhone } from "./tools/androidPhone";
import { launchBrowser } from "./tools/browser";
import { startProgram, type Program } from "./tools/program";

let program: Program;
let browser: Browser;
beforeAll(async () => {
  [program, browser] = await Promise.all([startProgram(), launchBrowser()]);
});
afterAll(() => Promise.all([browser.close(), program.stop()]));

it("the Android app opens an invitation after the sign-in, stays signed in, keeps the screen on while somebody rides, and lets the rider out", async () => {
  const context = await browser.newContext({
    locale: "de-AT",
    reducedMotion: "reduce",
    viewport: { width: 740, height: 360 },
    isMobile: true,
    hasTouch: true,
  });
  const phone = new AndroidPhone();
  phone.openLink("tarnwell://group/ABC234");
  const page = await phone.start(context, program.url);
  const press = (name: string | RegExp) => page.getByRole("button", { name }).first().click();

  await press("Neues Konto");
  for (const [label, text] of [
    ["Name", "Ada"],
    ["E-Mail", "ada@tarnwell.test"],
    ["Passwort", goodPassword],
  ])
    await page.getByLabel(label, { exact: true }).fill(text);
  await press("Konto anlegen");
  await page.getByRole("button", { name: "Zur Übersicht" }).waitFor();
  // The worker that makes pictures for worlds has started.
  await expect.poll(() => page.workers()[0]?.evaluate(() => typeof onmessage)).toBe("function");

  await page.reload();
  await press(/^Training/);
  await press("Ohne Rad testen");
  await press(/ERG-Fahrt/);
  await expect.poll(() => phone.isKeptOn).toBe(true);

  await phone.pressBack();
  await press("Fahrt beenden");
  await expect.poll(() => phone.isKeptOn).toBe(false);
  for (const title of ["Training", "Tarnwell"]) {
    await phone.pressBack();
    await page.getByRole("heading", { name: title, exact: true }).waitFor();
  }
  expect(phone.isAway).toBe(false);
  await phone.pressBack();
  expect(phone.isAway).toBe(true);
  // Home may still be fetching other screens. Errors of these requests don't count.
  await context.unrouteAll({ behavior: "ignoreErrors" });
  await context.close();
});

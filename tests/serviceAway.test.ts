import type { Browser } from "playwright";
import { afterAll, beforeAll, expect, it } from "vitest";
import { goodPassword } from "./tools/accountCalls";
import { launchBrowser } from "./tools/browser";
import { startProgram, type Program } from "./tools/program";

let program: Program;
let browser: Browser;
beforeAll(async () => {
  [program, browser] = await Promise.all([startProgram(), launchBrowser()]);
});
afterAll(() => Promise.all([browser.close(), program.stop()]));

it("shows the sign while every other file is still on its way", async () => {
  const page = await browser.newPage({ baseURL: program.url });
  await page.route("**/bundle/**", () => {});
  await page.goto("/app/", { waitUntil: "commit" });
  await page.waitForFunction(() => performance.getEntriesByName("first-contentful-paint").length > 0);
  const { width = 0, height = 0 } = (await page.locator("#first-picture svg").boundingBox()) ?? {};
  expect(Math.min(width, height)).toBeGreaterThan(300);
});

it("opens every screen although the service has stopped since home appeared", async () => {
  const page = await browser.newPage({ baseURL: program.url, locale: "de-AT", reducedMotion: "reduce" });
  await page.goto("/app/#registrieren");
  for (const [label, text] of [
    ["Name", "Ada"],
    ["E-Mail", "ada@tarnwell.test"],
    ["Passwort", goodPassword],
  ])
    await page.getByLabel(label, { exact: true }).fill(text);
  // Screens are fetched one after the other: when this one is asked for, those below are there.
  const others = page.waitForRequest(/GroupRidesScreen.*\.js$/);
  await page.getByRole("button", { name: "Konto anlegen", exact: true }).first().click();
  await others;
  await program.stop();

  const home = page.locator(".home");
  for (const [name, shown] of [
    ["Geräte", ".devices"],
    ["Einstellungen", ".settings"],
    ["Training", ".training"],
    ["Verlauf", ".history"],
    ["Level", ".progress"],
    ["Strecken", ".rs"],
  ]) {
    await home.getByRole("button", { name }).first().click();
    await page.locator(`.app${shown}`).waitFor();
    await page.keyboard.press("Escape");
    await home.waitFor();
  }
  expect(await page.locator("#first-picture").count()).toBe(0);
});

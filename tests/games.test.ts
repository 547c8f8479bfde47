import type { Browser } from "playwright";
import { afterAll, beforeAll, expect, it } from "vitest";
import { goodPassword } from "./tools/accountCalls";
import { launchBrowser } from "./tools/browser";
import { startProgram, type Program } from "./tools/program";
import { wcagFaults } from "./tools/wcagFaults";

let program: Program;
let browser: Browser;
beforeAll(async () => {
  [program, browser] = await Promise.all([startProgram(), launchBrowser()]);
});
afterAll(() => Promise.all([browser.close(), program.stop()]));

/** Keys for the buttons of the simulated controllers. */
const [a, b, right] = ["l", "k", "ArrowRight"];

it("takes a rider by controller alone from the tile of a game to a stored score, and back to the tile", async () => {
  const context = await browser.newContext({
    locale: "de-AT",
    baseURL: program.url,
    reducedMotion: "reduce",
    viewport: { width: 640, height: 360 },
  });
  await context.request.post("/konto/v1/register", {
    data: { email: "mira@tarnwell.test", password: goodPassword, name: "Mira" },
  });
  const page = await context.newPage();
  const faults: string[] = [];
  page.on("pageerror", (error) => {
    faults.push(error.message);
  });
  const button = (name: string | RegExp) => page.getByRole("button", { name, exact: true });
  const focused = (name: string | RegExp) =>
    expect.poll(() => page.evaluate(() => document.activeElement?.textContent), { timeout: 60_000 }).toMatch(name);
  const press = (key: string) => page.keyboard.press(key);

  await page.clock.install();
  await page.goto("/app/");
  await button(/Minispiele/).click();
  await button("Ohne Rad testen").click();
  await button("Ohne Rad testen").waitFor({ state: "detached" });
  await button(/^Dudivide/).focus();
  await press(right);
  await focused(/^Zodaruvurezuz.*Neu/);
  faults.push(...(await wcagFaults(page)));

  await press(a);
  await focused("Start");
  await press(a);
  await focused("Los geht's");
  await press(a);
  await button("Pause").waitFor();
  await press(b);
  await focused("Weiter");
  faults.push(...(await wcagFaults(page)));
  await press(a);
  await button("Pause").waitFor();

  // Who never jumps is caught after half a minute. A frame after a quick one lets a tenth of a second pass at most.
  while ((await button("Nochmal").count()) === 0) await page.clock.fastForward(100);
  await page.getByRole("heading", { name: "Von der Lawine erwischt" }).waitFor();
  faults.push(...(await wcagFaults(page)));
  // Until the result appears, presses are still meant for the game.
  await page.clock.fastForward(1000);
  await press(b);
  await focused(/^Zodaruvurezuz.*Bestwert \d+/);
  expect(faults).toEqual([]);
  await context.close();
});

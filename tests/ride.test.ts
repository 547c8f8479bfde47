import type { Browser } from "playwright";
import { afterAll, beforeAll, expect, it } from "vitest";
import { chromiumArgs } from "../tools/chromium.mjs";
import { goodPassword } from "./tools/accountCalls";
import { launchBrowser } from "./tools/browser";
import { keepOwnFrames } from "./tools/ownFrames";
import { startProgram, type Program } from "./tools/program";
import { wcagFaults } from "./tools/wcagFaults";

let program: Program;
let browser: Browser;
beforeAll(async () => {
  [program, browser] = await Promise.all([startProgram(), launchBrowser(chromiumArgs)]);
});
afterAll(() => Promise.all([browser.close(), program.stop()]));

/**
 * Without a graphics card, a frame of a world may take seconds, and presses wait for it. On a busy machine, a world
 * stands only after minutes.
 */
const patienceMs = 600_000;

it("takes a rider from the choice of a route through its world and into the history", async () => {
  const context = await browser.newContext({ locale: "de-AT", baseURL: program.url, reducedMotion: "reduce" });
  context.setDefaultTimeout(patienceMs);
  await context.addInitScript(() => {
    localStorage["quenmark.settings.v1"] ??= JSON.stringify({ graphics: "low" });
  });
  const joined = await context.request.post("/konto/v1/register", {
    data: { email: "mira@tarnwell.test", password: goodPassword, name: "Mira" },
  });
  expect(joined.status()).toBe(201);

  await keepOwnFrames(context);
  const page = await context.newPage();
  const faults: string[] = [];
  page.on("pageerror", (error) => {
    faults.push(error.message);
  });
  page.on("console", (message) => {
    if (message.text().includes("Content Security Policy")) faults.push(message.text());
  });
  const button = (name: string | RegExp) => page.getByRole("button", { name, exact: true });
  await page.clock.install();
  await page.goto("/app/");
  await button(/Strecken und freie Fahrt/).click();
  await button(/Rebenhangrunde/).click();
  // The worker that makes pictures for worlds has started.
  await expect.poll(() => page.workers()[0]?.evaluate(() => typeof onmessage)).toBe("function");
  await button("Ohne Rad testen").click();
  await button("Ohne Rad testen").waitFor({ state: "detached" });
  await button("Losfahren").click();
  await page.setViewportSize({ width: 320, height: 200 });

  // A long frame may skip the first second.
  await page
    .locator(".w-hud")
    .getByText(/^\d+:(?!00)\d\d$/)
    .first()
    .waitFor();
  // As small as phones are. The rest of the ride has an even smaller window, which is drawn faster.
  await page.setViewportSize({ width: 640, height: 360 });
  faults.push(...(await wcagFaults(page)));
  await page.setViewportSize({ width: 320, height: 200 });
  // Pauses the clock half a second ahead. If a frame takes longer, that moment is past, and the next try follows. Then
  // the rest of a minute passes in a few frames, each at most twice as long as the one before: otherwise the world
  // would count as standing still.
  const pause = async () => page.clock.pauseAt(await page.evaluate(() => Date.now() + 500));
  while (
    !(await pause().then(
      () => true,
      () => false,
    ))
  );
  const nextFrame = () => page.evaluate(() => new Promise(requestAnimationFrame));
  for (const frameS of [0.9, 1.7, 3.3, ...Array<number>(13).fill(4.8)])
    await Promise.all([nextFrame(), page.clock.fastForward(frameS * 1000)]);
  await page.clock.resume();
  await page.keyboard.press("Escape");
  await button("Beenden und speichern").waitFor();
  faults.push(...(await wcagFaults(page)));
  await button("Beenden und speichern").click();
  await page.getByText("Fahrt beendet").waitFor();
  faults.push(...(await wcagFaults(page)));
  // The page must release its lock. Otherwise no later start would look after a ride that could not be stored.
  await expect.poll(() => page.evaluate(async () => (await navigator.locks.query()).held?.length)).toBe(0);
  await button("Streckenwahl").click();
  await page.keyboard.press("Escape");
  await button(/^Verlauf/).click();
  const ride = await button(/^Rebenhangrunde/).innerText();
  // Watts and duration depend on how busy the machine is.
  expect(ride.replace(/\s+/g, " ")).toMatch(/Radwelt 0:0[1-9] h .* [1-9]\d+ Ø Watt$/);
  expect(faults).toEqual([]);
  await context.close();
});

import type { Browser, CDPSession } from "playwright";
import { afterAll, beforeAll, expect, it } from "vitest";
import { sleep } from "../src/core/sleep";
import { goodPassword } from "./tools/accountCalls";
import { launchBrowser } from "./tools/browser";
import { startProgram, type Program } from "./tools/program";

let program: Program;
let browser: Browser;
beforeAll(async () => {
  // As Chrome on phones: a page that is pulled down at its top is loaded anew.
  [program, browser] = await Promise.all([
    startProgram(),
    launchBrowser(["--pull-to-refresh=1", "--touch-events=enabled"]),
  ]);
});
afterAll(() => Promise.all([browser.close(), program.stop()]));

/** A finger that moves down. */
async function pull(session: CDPSession): Promise<void> {
  for (let y = 150; y <= 650; y += 25) {
    await session.send("Input.dispatchTouchEvent", {
      type: y === 150 ? "touchStart" : "touchMove",
      touchPoints: [{ x: 195, y }],
    });
    await sleep(25);
  }
  await session.send("Input.dispatchTouchEvent", { type: "touchEnd", touchPoints: [] });
}

it("keeps a ride whose display a finger pulls down", async () => {
  const context = await browser.newContext({
    locale: "de-AT",
    baseURL: program.url,
    reducedMotion: "reduce",
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
  });
  await context.request.post("/konto/v1/register", {
    data: { email: "mira@tarnwell.test", password: goodPassword, name: "Mira" },
  });
  const page = await context.newPage();
  const session = await context.newCDPSession(page);
  const button = (name: string | RegExp) => page.getByRole("button", { name, exact: true });
  let loads = 0;
  page.on("load", () => {
    loads++;
  });

  // On an ordinary page, such as the site's, pulling down reloads it. This shows that the browser does so here.
  await page.goto("/");
  await pull(session);
  await expect.poll(() => loads).toBe(2);

  await page.goto("/app/");
  await button(/^Training/).tap();
  await button("Ohne Rad testen").tap();
  await button(/Freie Fahrt/).tap();
  await button("Pause").waitFor();
  await pull(session);
  await sleep(1000);
  expect(loads).toBe(3);
});

import type { Browser, Page } from "playwright";
import type { Lap } from "../src/ride/preview/lap/page.pictures";
import type { Size } from "../tests/tools/pictures";
import { readyPage } from "./photographs/readyPage";

declare const lap: Lap;

export const lapAddress = "/app/src/ride/preview/lap/?route=domrunde";
/** From where the camera has settled behind a rider who was skipped to here. */
export const runUpS = 3;
const patienceMs = 600_000;

/** A ride whose clocks stand still until somebody moves them on. */
export async function openLap(browser: Browser, baseURL: string, query: string, viewport: Size): Promise<Page> {
  const context = await browser.newContext({ viewport, locale: "de", baseURL });
  await context.clock.install();
  const page = await readyPage(context, lapAddress + query, patienceMs);
  page.on("pageerror", (error) => { console.log(`    ${error}`); });
  await page.clock.pauseAt(await page.evaluate(() => Date.now() + 1000));
  return page;
}

/** Builds the world around the rider. */
export async function buildAround(page: Page): Promise<void> {
  while (!await page.evaluate(() => lap.buildOn())) await page.clock.runFor(20);
}

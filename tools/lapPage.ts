import type { Browser, BrowserContextOptions, Page } from "playwright";
import type { Lap } from "../src/ride/preview/lap/page.pictures";
import type { Size } from "../tests/tools/pictures";
import { moveWords } from "../tests/tools/strip";
import { readyPage } from "./photographs/readyPage";

declare const lap: Lap;

export const lapAddress = "/app/src/ride/preview/lap/";
/** Seconds that the camera needs to settle behind a rider who was skipped to a place. */
export const runUpS = 3;
const patienceMs = 600_000;

/** A ride whose clocks stand still until somebody moves them on. */
export async function openLap(
  browser: Browser,
  baseURL: string,
  query: string,
  viewport: Size,
  more: BrowserContextOptions = {},
): Promise<Page> {
  const context = await browser.newContext({ viewport, locale: "de", baseURL, ...more });
  await context.clock.install();
  const page = await readyPage(context, `${lapAddress}?${query}`, patienceMs);
  page.on("pageerror", (error) => {
    console.log(`    ${error}`);
  });
  await page.clock.pauseAt(await page.evaluate(() => Date.now() + 1000));
  return page;
}

/** Builds the world around the rider. */
export async function buildAround(page: Page): Promise<void> {
  while (!(await page.evaluate(() => lap.buildOn()))) await page.clock.runFor(20);
}

/** Moves the ride, the page's clock and its animated texts on together. */
export async function passTime(page: Page, seconds: number, how: "skip" | "follow" | "draw"): Promise<void> {
  await page.clock.runFor(1000 * seconds);
  // By the real clock, texts would be gone before their picture is taken.
  if (how !== "skip") await page.evaluate(moveWords, 1000 * seconds);
  await page.evaluate(
    ([s, way]) => {
      lap[way](s);
    },
    [seconds, how] as const,
  );
}

/** How hard the rider pedals from a place on. */
export interface Effort {
  atM: number;
  watts: number;
}

/** Distance or time before the goal up to which the way is skipped in large steps. */
const longWay = { distanceM: 500, atS: 50 } as const;

/** Rides to a place or a second of the lap, with efforts on the way, and builds the world around it. */
export async function arriveAt(
  page: Page,
  goal: number,
  efforts: readonly Effort[] = [],
  by: keyof typeof longWay = "distanceM",
): Promise<void> {
  for (const { atM, watts } of efforts) {
    await skipTo(page, atM);
    await page.evaluate((powerW) => {
      lap.pedal(powerW);
    }, watts);
  }
  await skipTo(page, goal, by);
  await buildAround(page);
}

/** Rides on with the camera behind the rider, to a second of the lap. */
export async function followTo(page: Page, atS: number, stepS: number): Promise<void> {
  while ((await page.evaluate(() => lap.place().atS)) < atS - stepS / 2) await passTime(page, stepS, "follow");
}

/** Skips to a place or a second of the lap. The world isn't built on the way. */
async function skipTo(page: Page, goal: number, by: keyof typeof longWay = "distanceM"): Promise<void> {
  const left = () => page.evaluate(([to, what]) => to - lap.place()[what], [goal, by] as const);
  // Messages about the skipped way are gone before the moment comes.
  while ((await left()) > longWay[by]) {
    await page.evaluate(() => {
      lap.skip(20);
    });
    await page.clock.fastForward(20_000);
  }
  while ((await left()) > 0) await passTime(page, 1, "skip");
}

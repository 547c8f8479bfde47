import type { Browser, Page } from "playwright";
import type { Lap } from "../../src/ride/preview/lap/page.pictures";
import { arriveAt, followTo, openLap, passTime, runUpS } from "../lapPage";
import type { ProgramShot, RideMoment } from "./programShots";
import { regular } from "./regular";

declare const lap: Lap;

const stepS = 0.05;
/** Frames to draw before a picture is taken: light and weather build up from frame to frame. */
const drawnFrames = 3;
const longestWaitS = 60;

interface Drawing {
  pixelRatio: number;
  graphics: string;
  patienceMs: number;
}

/** Takes a picture of the running program, drawn at `pixelRatio` times its size. */
export async function takeProgram(
  browser: Browser,
  url: string,
  { size, language, shows }: ProgramShot,
  drawing: Drawing,
): Promise<Buffer> {
  const { pixelRatio, graphics, patienceMs } = drawing;
  const window = { locale: language, deviceScaleFactor: pixelRatio, storageState: regular(url) };
  if ("ride" in shows) {
    const page = await openLap(browser, url, `${shows.ride}&world&sharp&graphics=${graphics}`, size, window);
    try {
      page.setDefaultTimeout(patienceMs);
      await rideTo(page, shows);
      return await page.screenshot();
    } finally {
      await page.context().close();
    }
  }
  const context = await browser.newContext({ viewport: size, baseURL: url, reducedMotion: "reduce", ...window });
  try {
    const page = await context.newPage();
    page.setDefaultTimeout(patienceMs);
    await shows.prepare?.(page);
    await page.goto(shows.address);
    await shows.show?.(page);
    return await page.screenshot();
  } finally {
    await context.close();
  }
}

async function rideTo(page: Page, { efforts = [], fromM, until, afterS }: RideMoment): Promise<void> {
  await arriveAt(page, fromM, efforts);
  const [startS, known] = await page.evaluate(() => [lap.place().atS, lap.log.length]);
  const follow = (toS: number) => followTo(page, toS, stepS);
  await follow(startS + runUpS);
  const eventS = () =>
    page.evaluate(
      ([begins, from]) =>
        lap.log.slice(from).find(({ kind, text }) => kind === "event" && text.startsWith(begins))?.atS,
      [until ?? "", known] as const,
    );
  let momentS = until ? await eventS() : startS + runUpS;
  for (let toS = startS + runUpS; momentS === undefined; momentS = await eventS()) {
    if (toS > startS + longestWaitS) throw new Error(`No "${until}" within ${longestWaitS} s after ${fromM} m`);
    await follow((toS += stepS));
  }
  await follow(momentS + afterS - drawnFrames * stepS);
  for (let i = 0; i < drawnFrames; i++) await passTime(page, stepS, "draw");
}

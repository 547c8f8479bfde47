// Rides a lap in fast steps, lists what its rider sees, hears and feels, and draws strips of single moments: npm run
// record [parts of names]
import { mkdir, writeFile } from "node:fs/promises";
import { chromium, type Page } from "playwright";
import type { Lap, LapLine, LapPlace } from "../src/ride/preview/lap/page.pictures";
import { desktop } from "../tests/tools/pictures";
import { layStrip, takeStrip } from "../tests/tools/strip";
import { chromiumArgs, ensureChromium } from "./chromium.mjs";
import { arriveAt, followTo, lapAddress, openLap, runUpS } from "./lapPage";
import { startPreviewSite } from "./previewSite";

declare const lap: Lap;

/** First words of the events that get a strip, as the lap's log names them. The strip starts a second earlier. */
const moments = {
  start: "go",
  overtake: "overtake true",
  overtaken: "overtake false",
  draft: "draftFound",
  surprise: "egg",
  fork: "forkAhead",
  ahead: "aheadOfBest",
  "sprint-start": "markStart sprint",
  "sprint-end": "markEnd sprint",
  "climb-start": "markStart kom",
  "climb-end": "markEnd kom",
  finish: "finish",
};
const ordinary = "ordinary";
const wanted = process.argv.slice(2);
const isWanted = (name: string) => wanted.length === 0 || wanted.some((part) => name.includes(part));
const names = ["log", ...Object.keys(moments), ordinary];
const executablePath = ensureChromium();
if (!names.some(isWanted) || !executablePath) {
  console.error(`Say what to record: ${names.join(", ")}`);
  process.exit(1);
}

await mkdir("pictures", { recursive: true });
const [site, browser] = await Promise.all([
  startPreviewSite([lapAddress]),
  chromium.launch({ executablePath, args: chromiumArgs }),
]);

const open = (query: string) => openLap(browser, site.url, query, desktop);

async function skip(page: Page, seconds: number): Promise<LapPlace> {
  const place = await page.evaluate((s) => lap.skip(s), seconds);
  await page.clock.runFor(1000 * seconds);
  await page.evaluate(() => {
    lap.noteMessages();
  });
  return place;
}

async function rideLap(): Promise<LapLine[]> {
  const page = await open("");
  while ((await skip(page, 0.5)).phase !== "finish");
  for (let i = 0; i < 20; i++) await skip(page, 0.5);
  const log = await page.evaluate(() => lap.log);
  await page.context().close();
  return log;
}

const written = ({ rideS, distanceM, kind, text }: LapLine) =>
  `${Math.floor(rideS / 60)}:${(rideS % 60).toFixed(1).padStart(4, "0")}  ${(distanceM / 1000).toFixed(2)} km  ${kind.padEnd(9)}  ${text}`;

try {
  const log = await rideLap();
  await writeFile("pictures/record-log.txt", `${log.map(written).join("\n")}\n`);
  console.log("pictures/record-log.txt");
  const strips = Object.entries(moments)
    .filter(([name]) => isWanted(name))
    .flatMap(([name, begins]) => {
      const line = log.find(({ kind, text }) => kind === "event" && text.startsWith(begins));
      if (!line) console.log(`${name}: didn't happen in this lap`);
      return line ? [{ name, times: [line.atS - 1], count: 8 }] : [];
    });
  const endS = log.at(-1)!.atS;
  if (isWanted(ordinary))
    strips.push({ name: ordinary, times: Array.from({ length: 8 }, (_, i) => (endS * (i + 0.5)) / 8), count: 1 });
  for (const { name, times, count } of strips) {
    const page = await open("&world");
    const pictures: string[] = [];
    for (const atS of times) {
      await arriveAt(page, atS - runUpS, [], "atS");
      await followTo(page, atS, 0.1);
      pictures.push(...(await takeStrip(page, count)));
    }
    await page.context().close();
    const sheet = await browser.newPage();
    await layStrip(sheet, pictures, { width: 800, height: 450 });
    await sheet.screenshot({ path: `pictures/record-${name}.png` });
    await sheet.close();
    console.log(`pictures/record-${name}.png`);
  }
} finally {
  await browser.close();
  await site.close();
}

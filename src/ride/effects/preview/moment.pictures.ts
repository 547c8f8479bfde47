import type { Page } from "playwright";
import type { Picture, Size } from "../../../../tests/tools/pictures";
import { layStrip, takeStrip } from "../../../../tests/tools/strip";

const tile: Size = { width: 800, height: 450 };
const patienceMs = 300_000;

/** Shows eight pictures, half a second apart, as one. */
async function showStrip(page: Page): Promise<void> {
  await page.waitForFunction(() => document.title === "ready", undefined, { timeout: patienceMs });
  await page.clock.pauseAt(await page.evaluate(() => Date.now() + 1000));
  const pictures = await takeStrip(page);
  await page.clock.resume();
  await layStrip(page, pictures, tile);
}

async function prepare(page: Page): Promise<void> {
  await page.emulateMedia({ reducedMotion: "no-preference" });
  await page.clock.install();
}

const strip = (name: string, query: string): Picture => ({
  prepare,
  name: `moment-${name}`,
  address: `/app/src/ride/effects/preview/?${query}`,
  sizes: [tile],
  languages: ["de"],
  show: showStrip,
});

const kom = "route=rebenhang&moment=kom&speed=6";
const best = "route=spiegelsee&moment=best";
const sprint = "moment=sprint&speed=12";

export default [
  ...["noon", "dusk", "night"].flatMap((time) => [
    strip(`kom-${time}`, `${kom}&time=${time}`),
    strip(`best-${time}`, `${best}&time=${time}`),
  ]),
  ...["ego", "tv", "side"].map((view) => strip(`kom-${view}`, `${kom}&view=${view}`)),
  strip("kom-low", `${kom}&graphics=low`),
  strip("kom-calm", `${kom}&calm`),
  strip("best-low", `${best}&graphics=low&time=dusk`),
  strip("best-calm", `${best}&calm`),
  strip("finish", "route=spiegelsee&moment=finish"),
  strip("sprint-snow", `route=raureif&${sprint}`),
  strip("sprint-snow-night", `route=raureif&${sprint}&time=night`),
  strip("sprint-town", `route=domrunde&${sprint}`),
  strip("lap-town", "route=domrunde&moment=lap"),
  strip("overtake-tunnel", "route=falkenjoch-runde&moment=overtake&at=tunnel"),
  ...["draft", "overtake", "ahead", "egg", "fork", "mark-start"].map((name) =>
    strip(name, `route=rebenhang&moment=${name}`),
  ),
  strip("lap-record", "route=rebenhang&moment=lap&record"),
  strip("dust", "route=buchenhoehen&moment=dust&at=6050"),
  strip("dust-snow", "route=raureif&moment=verge"),
  strip("spray", "route=spiegelsee&moment=spray&weather=rain"),
] satisfies Picture[];

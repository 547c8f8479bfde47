import type { Page } from "playwright";
import type { Picture, Size } from "../../../../tests/tools/pictures";

declare const rideOn: (seconds: number) => void;

const tile: Size = { width: 800, height: 450 };
const patienceMs = 300_000;

const stepMs = 500;

/** What is written moves with the ride, however long a picture takes. What is new began half a step ago. */
function moveWords(ms: number): void {
  for (const motion of document.getAnimations()) {
    const isNew = motion.playState === "running";
    motion.pause();
    motion.currentTime = isNew ? ms / 2 : Number(motion.currentTime) + ms;
  }
}

/** Eight pictures over 4 s, in one. */
async function showStrip(page: Page): Promise<void> {
  await page.waitForFunction(() => document.title === "ready", undefined, { timeout: patienceMs });
  await page.clock.pauseAt(await page.evaluate(() => Date.now() + 1000));
  const pictures: string[] = [];
  for (let i = 0; i < 8; i++) {
    await page.clock.runFor(stepMs);
    await page.evaluate((seconds) => { rideOn(seconds); }, stepMs / 1000);
    await page.evaluate(moveWords, stepMs);
    pictures.push((await page.screenshot({ type: "jpeg", quality: 92, timeout: patienceMs })).toString("base64"));
  }
  await page.clock.resume();
  await page.setViewportSize({ width: 2 * tile.width, height: 4 * tile.height });
  await page.evaluate(async ({ list, width }) => {
    const images = list.map((data) => Object.assign(new Image(width), { src: `data:image/jpeg;base64,${data}` }));
    document.body.replaceChildren(...images);
    document.body.style.cssText = "display: flex; flex-wrap: wrap; margin: 0";
    await Promise.all(images.map((image) => image.decode()));
  }, { list: pictures, width: tile.width });
}

async function prepare(page: Page): Promise<void> {
  await page.emulateMedia({ reducedMotion: "no-preference" });
  await page.clock.install();
}

const strip = (name: string, query: string): Picture =>
  ({ prepare, name: `moment-${name}`, address: `/app/src/ride/effects/preview/?${query}`, sizes: [tile], languages: ["de"], show: showStrip });

const kom = "route=rebenhang&moment=kom&speed=6";
const best = "route=spiegelsee&moment=best";
const sprint = "moment=sprint&speed=12";

export default [
  ...["noon", "dusk", "night"].flatMap((time) => [strip(`kom-${time}`, `${kom}&time=${time}`), strip(`best-${time}`, `${best}&time=${time}`)]),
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
  ...["draft", "overtake", "ahead", "egg", "fork", "mark-start"].map((name) => strip(name, `route=rebenhang&moment=${name}`)),
  strip("lap-record", "route=rebenhang&moment=lap&record"),
  strip("dust", "route=buchenhoehen&moment=dust&at=6050"),
  strip("dust-snow", "route=raureif&moment=verge"),
  strip("spray", "route=spiegelsee&moment=spray&weather=rain"),
] satisfies Picture[];

import type { Page } from "playwright";
import type { Size } from "./pictures";

declare const rideOn: (seconds: number) => void;

const patienceMs = 300_000;
const stepMs = 500;

/**
 * Moves all CSS animations of a page on by `ms` and stops them there, so that they keep up with the ride however long a
 * picture takes. An animation that has just started only moves by half of that.
 */
export function moveWords(ms: number): void {
  for (const motion of document.getAnimations()) {
    const isNew = motion.playState === "running";
    motion.pause();
    motion.currentTime = isNew ? ms / 2 : Number(motion.currentTime) + ms;
  }
}

/** Takes a picture of a page whose clock stands still, `ms` after the last one. */
export async function takeMoment(page: Page, ms: number): Promise<string> {
  await page.evaluate(moveWords, ms);
  return (await page.screenshot({ type: "jpeg", quality: 92, timeout: patienceMs })).toString("base64");
}

/** Takes pictures of the next seconds, two for each. The page's clock stands still, and its `rideOn` moves the ride. */
export async function takeStrip(page: Page, count = 8): Promise<string[]> {
  const pictures: string[] = [];
  for (let i = 0; i < count; i++) {
    await page.clock.runFor(stepMs);
    await page.evaluate((seconds) => {
      rideOn(seconds);
    }, stepMs / 1000);
    pictures.push(await takeMoment(page, stepMs));
  }
  return pictures;
}

/** Fills a page with pictures, two in a row. */
export async function layStrip(page: Page, pictures: readonly string[], tile: Size): Promise<void> {
  await page.setViewportSize({ width: 2 * tile.width, height: Math.ceil(pictures.length / 2) * tile.height });
  await page.evaluate(
    async ({ list, width }) => {
      const images = list.map((data) => Object.assign(new Image(width), { src: `data:image/jpeg;base64,${data}` }));
      document.body.replaceChildren(...images);
      document.body.style.cssText = "display: flex; flex-wrap: wrap; margin: 0";
      await Promise.all(images.map((image) => image.decode()));
    },
    { list: pictures, width: tile.width },
  );
}

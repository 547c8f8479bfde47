import type { Browser, Page } from "playwright";
import { moveWords } from "../../tests/tools/strip";
import type { Size } from "../../tests/tools/pictures";
import type { Lap } from "../../src/ride/preview/lap/page.pictures";
import { arriveAt, openLap, runUpS } from "../lapPage";
import { framesPerS, type LapScene, type Scene } from "./films";
import { readyPage } from "./readyPage";

declare const rideOn: (steps: number) => void;
declare const lap: Lap;

export const worldPage = "/app/src/world/view/preview/index.html";
/** The camera needs some frames to find its distance. */
export const worldAddress = (look: string, graphics: string) => `${worldPage}?${look}&graphics=${graphics}&frames=40`;
const sprintM = 150;
const worldStepsPerFrame = 60 / framesPerS;

export interface Studio {
  url: string;
  graphics: string;
  size: Size;
  patienceMs: number;
}

/** A scene that is being drawn. */
export interface Take {
  /** Rides on for so many frames and draws the last one, as a JPEG. */
  next(frames: number): Promise<Buffer>;
}

export async function openTake(browser: Browser, scene: Scene, lastsS: number, studio: Studio): Promise<Take> {
  return "look" in scene
    ? openWorld(browser, `${scene.look}&over=${lastsS}`, studio)
    : openRide(browser, scene, studio);
}

async function openWorld(browser: Browser, look: string, { url, graphics, size, patienceMs }: Studio): Promise<Take> {
  const context = await browser.newContext({ viewport: size, baseURL: url });
  const page = await readyPage(context, worldAddress(look, graphics), patienceMs);
  await page.evaluate(hideWorld);
  return { next: async (frames) => Buffer.from(await page.evaluate(drawWorld, frames * worldStepsPerFrame), "base64") };
}

/** The page itself needn't be drawn: that takes as long as a plain world. */
function hideWorld(): void {
  document.querySelector<HTMLElement>("main canvas")!.style.display = "none";
}

function drawWorld(steps: number): string {
  rideOn(steps);
  // What was drawn is gone when this task ends.
  return document.querySelector<HTMLCanvasElement>("main canvas")!.toDataURL("image/jpeg", 0.95).split(",")[1];
}

async function openRide(
  browser: Browser,
  { lap: query, fromM, watts }: LapScene,
  { url, graphics, size }: Studio,
): Promise<Take> {
  const page = await openLap(browser, url, `world&sharp&rate=${framesPerS}&${query}&graphics=${graphics}`, size);
  await rideTo(page, fromM, watts);
  let passed = 0;
  /** Whole milliseconds until a frame, so that rounding never adds up. */
  const atMs = (frame: number) => Math.round((frame * 1000) / framesPerS);
  return {
    async next(frames) {
      for (let left = frames; left > 0; left--) {
        await page.evaluate(
          ([s, way]) => {
            lap[way](s);
          },
          [1 / framesPerS, left > 1 ? "follow" : "draw"] as const,
        );
        const ms = atMs(passed + 1) - atMs(passed);
        passed++;
        await page.clock.runFor(ms);
        await page.evaluate(moveWords, ms);
      }
      return page.screenshot({ type: "jpeg", quality: 95 });
    },
  };
}

/** Rides to a place of the lap, the last seconds with the camera behind the rider. */
async function rideTo(page: Page, toM: number, watts: number | undefined): Promise<void> {
  const speedMs = 12;
  await arriveAt(page, toM - runUpS * speedMs, watts === undefined ? [] : [{ atM: toM - sprintM, watts }]);
  while ((await page.evaluate((s) => lap.follow(s), 1 / framesPerS)).distanceM < toM)
    await page.clock.runFor(Math.round(1000 / framesPerS));
}

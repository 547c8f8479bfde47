import { createHash } from "node:crypto";
import { mkdir, readdir, rename } from "node:fs/promises";
import { homedir } from "node:os";
import { basename, join } from "node:path";
import type { Browser, Page } from "playwright";
import type { Size } from "../../tests/tools/pictures";
import type { FilmOrder } from "./encode/page.pictures";
import { fadeS, type Film, framesPerS, type Scene } from "./films";
import { readyPage } from "./readyPage";

declare const rideOn: (frames: number) => void;
declare const encode: (order: FilmOrder) => Promise<void>;

export const encodePage = "/app/tools/photographs/encode/index.html";
const worldStepsPerFrame = 60 / framesPerS;
const fadeFrames = fadeS * framesPerS;

interface Making { browser: Browser; url: string; worldPage: string; graphics: string; size: Size; patienceMs: number }

/** Draws what is missing of a film, then writes its files into `folder`. */
export async function makeFilm(film: Film, folder: string, making: Making): Promise<string[]> {
  const scenes: string[][] = [];
  for (const scene of film.scenes) scenes.push(await drawScene(scene, making));
  const frames = scenes.flatMap((pictures, i) => {
    const before = scenes.at(i - 1)!;
    return pictures.slice(0, -fadeFrames).map((picture, at) => ({ picture, ...fadeOf(before, at) }));
  });
  const context = await making.browser.newContext({ baseURL: making.url, acceptDownloads: true });
  try {
    await context.route("**/frames/**", (route) => route.fulfill({ path: join(framesFolder, route.request().url().split("/frames/")[1]) }));
    const page = await readyPage(context, encodePage, making.patienceMs);
    const files: string[] = [];
    for (const { path, width, kbits } of film.files) {
      const height = Math.round(width * 9 / 32) * 2;
      const [download] = await Promise.all([
        page.waitForEvent("download"),
        page.evaluate((order) => encode(order), { name: basename(path), frames, framesPerS, size: { width, height }, kbits }),
      ]);
      files.push(join(folder, basename(path)));
      await download.saveAs(files.at(-1)!);
    }
    return files;
  } finally {
    await context.close();
  }
}

/** What the scene before still shows at a frame: its last second lies over the first one of this scene. */
function fadeOf(before: readonly string[], at: number): { going?: string; left: number } {
  return at < fadeFrames ? { going: before[before.length - fadeFrames + at], left: 1 - (at + 1) / (fadeFrames + 1) } : { left: 0 };
}

/** Without a graphics card a frame takes seconds: frames outlast the run, and the next one goes on where this one ended. */
const framesFolder = join(homedir(), ".cache", "tarnwell", "film-frames");

/** The addresses of a scene's frames, in their order. */
async function drawScene({ seconds, look }: Scene, { browser, url, worldPage, graphics, size, patienceMs }: Making): Promise<string[]> {
  const address = `${worldPage}?${look}&graphics=${graphics}&frames=40`;
  const scene = createHash("sha256").update(`${address} ${size.width}`).digest("hex").slice(0, 12);
  const folder = join(framesFolder, scene);
  await mkdir(folder, { recursive: true });
  const wanted = Array.from({ length: (seconds + fadeS) * framesPerS }, (_, i) => `${String(i).padStart(4, "0")}.jpg`);
  const drawn = new Set(await readdir(folder));
  const first = wanted.findIndex((name) => !drawn.has(name));
  if (first >= 0) {
    const context = await browser.newContext({ viewport: size, baseURL: url });
    try {
      const page = await readyPage(context, address, patienceMs);
      // What was drawn before is ridden through again, unseen.
      if (first > 0) await page.evaluate((steps) => rideOn(steps), first * worldStepsPerFrame);
      for (const name of wanted.slice(first)) await drawFrame(page, join(folder, name));
    } finally {
      await context.close();
    }
  }
  return wanted.map((name) => `/frames/${scene}/${name}`);
}

/** A frame has its name only when it is whole. */
async function drawFrame(page: Page, file: string): Promise<void> {
  await page.evaluate((steps) => rideOn(steps), worldStepsPerFrame);
  const unfinished = `${file}.part`;
  await page.screenshot({ path: unfinished, type: "jpeg", quality: 95 });
  await rename(unfinished, file);
}

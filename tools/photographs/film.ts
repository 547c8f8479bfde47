import { createHash } from "node:crypto";
import { mkdir, readdir, rename, writeFile } from "node:fs/promises";
import { homedir } from "node:os";
import { basename, join } from "node:path";
import type { Browser } from "playwright";
import sharp from "sharp";
import type { FilmOrder } from "./encode/page.pictures";
import { fadeS, type Film, framesPerS, type Scene } from "./films";
import { readyPage } from "./readyPage";
import { openTake, type Studio } from "./takes";

declare const encode: (order: FilmOrder) => Promise<void>;

export const encodePage = "/app/tools/photographs/encode/index.html";
const fadeFrames = fadeS * framesPerS;
const lastsS = ({ seconds }: Scene) => seconds + fadeS;

export interface Making extends Studio {
  openBrowser: () => Promise<Browser>;
  /** How many scenes are drawn at once, each in a browser of its own: one leaves half of the processor idle. */
  jobs: number;
}

/** Draws what is missing of a film, then writes its files into `folder`. */
export async function makeFilm(film: Film, folder: string, making: Making): Promise<string[]> {
  const scenes = await inTurns(film.scenes, making, (scene, browser) => drawScene(scene, browser, making));
  const frames = scenes.flatMap((pictures, i) => {
    const isEnd = !film.loops && i === scenes.length - 1;
    const before = film.loops || i > 0 ? scenes.at(i - 1)! : [];
    return pictures.slice(0, isEnd ? undefined : -fadeFrames).map((picture, at) => ({ picture, ...fadeOf(before, at) }));
  });
  // The page's poster is the first frame: it shows the first scene alone.
  if (film.loops) frames.push(...frames.splice(0, fadeFrames));
  const browser = await making.openBrowser();
  try {
    const context = await browser.newContext({ baseURL: making.url, acceptDownloads: true });
    await context.route("**/frames/**", (route) => route.fulfill({ path: frameFile(route.request().url()) }));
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
    if (film.poster) {
      files.push(join(folder, basename(film.poster.path)));
      await sharp(frameFile(frames[film.poster.atS * framesPerS].picture)).resize(1280).avif({ quality: 50, effort: 6 }).toFile(files.at(-1)!);
    }
    return files;
  } finally {
    await browser.close();
  }
}

/** The beginning, the middle and the end of each scene, to judge it before hours are spent on it. */
export async function drawStills({ scenes }: Film, numbers: readonly number[], prefix: string, making: Making): Promise<string[]> {
  const files = await inTurns(numbers.map((i) => scenes[i]), making, async (scene, browser) => {
    const take = await openTake(browser, scene, lastsS(scene), making);
    const half = Math.round(lastsS(scene) * framesPerS / 2);
    const drawn: string[] = [];
    for (const [i, frames] of [1, half, half - 1].entries()) {
      drawn.push(`${prefix}-${scenes.indexOf(scene) + 1}-${"abc"[i]}.jpg`);
      await writeFile(drawn[i], await take.next(frames));
    }
    return drawn;
  });
  return files.flat();
}

/** Each browser takes the next scene when it is done with one. */
async function inTurns<T>(scenes: readonly Scene[], { openBrowser, jobs }: Making, draw: (scene: Scene, browser: Browser) => Promise<T>): Promise<T[]> {
  const results: T[] = [];
  const waiting = scenes.entries();
  await Promise.all(scenes.slice(0, jobs).map(async () => {
    for (const [i, scene] of waiting) {
      const browser = await openBrowser();
      try {
        results[i] = await draw(scene, browser);
      } finally {
        await browser.close();
      }
    }
  }));
  return results;
}

/** What the scene before still shows at a frame: its last second lies over the first one of this scene. */
function fadeOf(before: readonly string[], at: number): { going?: string; left: number } {
  return at < fadeFrames && before.length > 0 ? { going: before[before.length - fadeFrames + at], left: 1 - (at + 1) / (fadeFrames + 1) } : { left: 0 };
}

/** Without a graphics card a frame takes seconds: frames outlast the run, and the next one goes on where this one ended. */
const framesFolder = join(homedir(), ".cache", "tarnwell", "film-frames");
const frameFile = (address: string) => join(framesFolder, address.split("/frames/")[1]);

/** The addresses of a scene's frames, in their order. */
async function drawScene(scene: Scene, browser: Browser, making: Making): Promise<string[]> {
  const { graphics, size } = making;
  const id = createHash("sha256").update(JSON.stringify([scene, graphics, size])).digest("hex").slice(0, 12);
  const folder = join(framesFolder, id);
  await mkdir(folder, { recursive: true });
  const wanted = Array.from({ length: lastsS(scene) * framesPerS }, (_, i) => `${String(i).padStart(4, "0")}.jpg`);
  const drawn = new Set(await readdir(folder));
  const missing = wanted.flatMap((name, i) => drawn.has(name) ? [] : [i]);
  if (missing.length > 0) {
    const take = await openTake(browser, scene, lastsS(scene), making);
    let last = -1;
    for (const i of missing) {
      // A frame has its name only when it is whole.
      const unfinished = join(folder, `${wanted[i]}.part`);
      await writeFile(unfinished, await take.next(i - last));
      await rename(unfinished, join(folder, wanted[i]));
      last = i;
    }
  }
  return wanted.map((name) => `/frames/${id}/${name}`);
}

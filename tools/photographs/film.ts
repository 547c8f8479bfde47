import { createHash } from "node:crypto";
import { mkdir, readdir, rename, writeFile } from "node:fs/promises";
import { homedir } from "node:os";
import { basename, join } from "node:path";
import type { Browser } from "playwright";
import sharp from "sharp";
import { type Cut, encodeFilm } from "./encodeFilm";
import { fadeS, type Film, framesPerS, type Scene } from "./films";
import { openTake, type Studio } from "./takes";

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
  const files: string[] = [];
  for (const { path, width, kbits } of film.files) {
    files.push(join(folder, basename(path)));
    await encodeFilm(cutFilm(film, scenes), { file: files.at(-1)!, width, kbits });
  }
  if (film.poster) {
    const { path, scene, atS } = film.poster;
    files.push(join(folder, basename(path)));
    await sharp(join(scenes[scene], frameName(atS * framesPerS)))
      .resize(1280)
      .avif({ quality: 50, effort: 6 })
      .toFile(files.at(-1)!);
  }
  return files;
}

/** Each scene's last second lies over the first one of the next. */
function cutFilm({ loops, scenes }: Film, folders: readonly string[]): Cut[] {
  const cuts = scenes.map((scene, i): Cut => ({ folder: folders[i], fromFrame: 0, seconds: lastsS(scene) }));
  if (!loops) return cuts;
  // It begins after its first fade, as the page's poster shows the first scene alone, and ends with that fade.
  return [
    { ...cuts[0], fromFrame: fadeFrames, seconds: cuts[0].seconds - fadeS },
    ...cuts.slice(1),
    { ...cuts[0], seconds: fadeS },
  ];
}

/** The beginning, the middle and the end of each scene, to judge it before hours are spent on it. */
export async function drawStills(
  { scenes }: Film,
  numbers: readonly number[],
  prefix: string,
  making: Making,
): Promise<string[]> {
  const files = await inTurns(
    numbers.map((i) => scenes[i]),
    making,
    async (scene, browser) => {
      const take = await openTake(browser, scene, lastsS(scene), making);
      const half = Math.round((lastsS(scene) * framesPerS) / 2);
      const drawn: string[] = [];
      for (const [i, frames] of [1, half, half - 1].entries()) {
        drawn.push(`${prefix}-${scenes.indexOf(scene) + 1}-${"abc"[i]}.jpg`);
        await writeFile(drawn[i], await take.next(frames));
      }
      return drawn;
    },
  );
  return files.flat();
}

/** Each browser takes the next scene when it is done with one. */
async function inTurns<T>(
  scenes: readonly Scene[],
  { openBrowser, jobs }: Making,
  draw: (scene: Scene, browser: Browser) => Promise<T>,
): Promise<T[]> {
  const results: T[] = [];
  const waiting = scenes.entries();
  await Promise.all(
    scenes.slice(0, jobs).map(async () => {
      for (const [i, scene] of waiting) {
        const browser = await openBrowser();
        try {
          results[i] = await draw(scene, browser);
        } finally {
          await browser.close();
        }
      }
    }),
  );
  return results;
}

/**
 * Keeps drawn frames after the run, so that the next one goes on where this one ended: without a graphics card a frame
 * takes seconds.
 */
const framesFolder = join(homedir(), ".cache", "tarnwell", "film-frames");
const frameName = (frame: number) => `${String(frame).padStart(4, "0")}.jpg`;

/** The folder with all frames of a scene. */
async function drawScene(scene: Scene, browser: Browser, making: Making): Promise<string> {
  const { graphics, size } = making;
  const id = createHash("sha256")
    .update(JSON.stringify([scene, graphics, size]))
    .digest("hex")
    .slice(0, 12);
  const folder = join(framesFolder, id);
  await mkdir(folder, { recursive: true });
  const wanted = Array.from({ length: lastsS(scene) * framesPerS }, (_, i) => frameName(i));
  const drawn = new Set(await readdir(folder));
  const missing = wanted.flatMap((name, i) => (drawn.has(name) ? [] : [i]));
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
  return folder;
}

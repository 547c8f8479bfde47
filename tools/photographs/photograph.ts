// Photographs and films the program's own worlds: npm run photograph [names]. With "-- --keep" pictures and films go into assets/ too; "--draft" takes a quick look.
import { copyFile, mkdir } from "node:fs/promises";
import { chromium, type Browser } from "playwright";
import sharp, { type Sharp } from "sharp";
import { chromiumArgs, ensureChromium } from "../chromium.mjs";
import { startPreviewSite } from "../previewSite";
import { encodePage, makeFilm } from "./film";
import { films } from "./films";
import { readyPage } from "./readyPage";
import type { Shot } from "./shot";
import { shots } from "./shots";

const folder = "pictures/photographs";
const page = "/app/src/world/view/preview/index.html";
/** Without a graphics card, the finest quality takes minutes for a frame. */
const patienceMs = 30 * 60_000;
const options = process.argv.slice(2).filter((part) => part.startsWith("--"));
const wanted = process.argv.slice(2).filter((part) => !part.startsWith("--"));
const isDraft = options.includes("--draft");
const keeps = options.includes("--keep");
const chosen = Object.entries(shots).filter(([name]) => wanted.length === 0 || wanted.includes(name));
/** A film takes an hour without a graphics card: only who names it gets it. */
const chosenFilms = Object.entries(films).filter(([name]) => wanted.includes(name));

/** Drawn at twice its size: what is scaled down has no steps and no grain. */
async function photograph(browser: Browser, url: string, { size, look }: Shot): Promise<Buffer> {
  const context = await browser.newContext({ viewport: size, deviceScaleFactor: isDraft ? 1 : 2, baseURL: url });
  try {
    const view = await readyPage(context, `${page}?${look}&graphics=${isDraft ? "high" : "ultra"}&frames=40`, patienceMs);
    return await sharp(await view.screenshot()).resize(size.width, size.height, { kernel: "lanczos3" }).toBuffer();
  } finally {
    await context.close();
  }
}

async function keep(picture: Sharp, { file, smallWidth, middleWidth }: Shot): Promise<void> {
  const write = (copy: Sharp, name: string) => copy.jpeg({ quality: 86, mozjpeg: true, force: false }).webp({ quality: 84, effort: 6, force: false }).avif({ quality: 60, effort: 6, force: false }).toFile(`assets/${name}`);
  await write(picture.clone(), file);
  if (smallWidth) await write(picture.clone().resize(smallWidth), file.replace(/(?=\.\w+$)/, "-small"));
  if (middleWidth) await write(picture.clone().resize(middleWidth), file.replace(/(?=\.\w+$)/, "-middle"));
}

if (chosen.length + chosenFilms.length === 0) {
  console.error(`There is no photograph "${wanted.join('" or "')}". There are: ${[...Object.keys(shots), ...Object.keys(films)].join(", ")}`);
  process.exit(1);
}
const executablePath = ensureChromium();
if (!executablePath) process.exit(1);
await mkdir(folder, { recursive: true });
const [site, browser] = await Promise.all([startPreviewSite([page, encodePage]), chromium.launch({ executablePath, args: chromiumArgs })]);
try {
  for (const [name, shot] of chosen) {
    const picture = sharp(await photograph(browser, site.url, shot));
    const file = `${folder}/${name}.png`;
    await picture.clone().png().toFile(file);
    if (keeps) await keep(picture, shot);
    console.log(file);
  }
  for (const [, film] of chosenFilms) {
    const size = isDraft ? { width: 480, height: 270 } : { width: 1920, height: 1080 };
    const made = await makeFilm(film, folder, { browser, url: site.url, worldPage: page, graphics: isDraft ? "low" : "ultra", size, patienceMs });
    if (keeps) await Promise.all(film.files.map(({ path }, i) => copyFile(made[i], `assets/${path}`)));
    console.log(made.join("\n"));
  }
} finally {
  await browser.close();
  await site.close();
}

// Photographs and films the program's own worlds, and the program itself: npm run photograph [names]. With "-- --keep"
// pictures and films go into assets/ too; "--draft" takes a quick look. "--stills" draws the beginning, the middle and
// the end of each scene of a film, "--stills=3,4" those of the third and the fourth scene; "--jobs=3" draws three
// scenes at once.
import { copyFile, mkdir } from "node:fs/promises";
import { availableParallelism } from "node:os";
import { chromium, type Browser } from "playwright";
import sharp, { type Sharp } from "sharp";
import { chromiumArgs, ensureChromium } from "../chromium.mjs";
import { startPreviewSite } from "../previewSite";
import { drawStills, makeFilm, type Making } from "./film";
import { films } from "./films";
import { takeProgram } from "./program";
import { programPages, programShots } from "./programShots";
import { readyPage } from "./readyPage";
import type { PhotographFile, Shot } from "./shot";
import { shots } from "./shots";
import { worldAddress, worldPage } from "./takes";

const folder = "pictures/photographs";
/** Without a graphics card, the finest quality takes minutes for a frame. */
const patienceMs = 30 * 60_000;
const isOption = (part: string) => /^--(draft|keep|jobs|stills)(=|$)/.test(part);
const options = process.argv.slice(2).filter(isOption);
/** Names of photographs. An unknown option counts as one, and ends in the message that there is no such photograph. */
const wanted = process.argv.slice(2).filter((part) => !isOption(part));
const isDraft = options.includes("--draft");
const keeps = options.includes("--keep");
/** What stands behind an option's "=", nothing where it has none. */
function valueOf(name: string): string | undefined {
  const option = options.find((one) => one.split("=")[0] === `--${name}`);
  return option && (option.split("=")[1] ?? "");
}
/** A world keeps two or three processors busy. */
const jobs = Number(valueOf("jobs")) || Math.max(1, Math.floor(availableParallelism() / 3));
const stills = valueOf("stills");
const chosen = Object.entries(shots).filter(
  ([name]) => stills === undefined && (wanted.length === 0 || wanted.includes(name)),
);
/** Pictures of the program, in which photographs can be seen: they are taken after those, and only by name. */
const chosenPrograms = Object.entries(programShots).filter(([name]) => wanted.includes(name));
/** A film takes an hour without a graphics card: only who names it gets it. */
const chosenFilms = Object.entries(films).filter(([name]) => wanted.includes(name));

/** Pictures are drawn larger and scaled down, which leaves neither steps nor grain. */
const pixelRatio = isDraft ? 1 : 2;
const graphics = isDraft ? "high" : "ultra";

async function photograph(browser: Browser, url: string, { size, look }: Shot): Promise<Buffer> {
  const context = await browser.newContext({ viewport: size, deviceScaleFactor: pixelRatio, baseURL: url });
  try {
    const view = await readyPage(context, worldAddress(look, graphics), patienceMs);
    return await view.screenshot();
  } finally {
    await context.close();
  }
}

async function store(name: string, png: Buffer, shot: PhotographFile): Promise<void> {
  const { width, height } = shot.size;
  const picture = sharp(await sharp(png).resize(width, height, { kernel: "lanczos3" }).toBuffer());
  const file = `${folder}/${name}.png`;
  await picture.clone().png().toFile(file);
  if (keeps) await keep(picture, shot);
  console.log(file);
}

async function keep(picture: Sharp, { file, smallWidth, middleWidth, quality = 50 }: PhotographFile): Promise<void> {
  const write = (copy: Sharp, name: string) =>
    copy
      .jpeg({ quality: 86, mozjpeg: true, force: false })
      .webp({ quality: 84, effort: 6, force: false })
      .avif({ quality, effort: 6, force: false })
      .toFile(`assets/${name}`);
  await write(picture.clone(), file);
  if (smallWidth) await write(picture.clone().resize(smallWidth), file.replace(/(?=\.\w+$)/, "-small"));
  if (middleWidth) await write(picture.clone().resize(middleWidth), file.replace(/(?=\.\w+$)/, "-middle"));
}

if (chosen.length + chosenPrograms.length + chosenFilms.length === 0) {
  console.error(
    `There is no photograph "${wanted.join('" or "')}". There are: ${[shots, programShots, films].flatMap(Object.keys).join(", ")}`,
  );
  process.exit(1);
}
const executablePath = ensureChromium();
if (!executablePath) process.exit(1);
await mkdir(folder, { recursive: true });
const openBrowser = () => chromium.launch({ executablePath, args: chromiumArgs });
const [site, browser] = await Promise.all([startPreviewSite([worldPage, ...programPages]), openBrowser()]);
try {
  for (const [name, shot] of chosen) await store(name, await photograph(browser, site.url, shot), shot);
  for (const [name, shot] of chosenPrograms)
    await store(name, await takeProgram(browser, site.url, shot, { pixelRatio, graphics, patienceMs }), shot);
  for (const [name, film] of chosenFilms) {
    const making: Making = {
      url: site.url,
      openBrowser,
      jobs,
      patienceMs,
      graphics: "ultra",
      size: { width: 1920, height: 1080 },
    };
    if (stills !== undefined) {
      const chosenScenes = stills ? stills.split(",").map((number) => Number(number) - 1) : [...film.scenes.keys()];
      console.log(
        (
          await drawStills(film, chosenScenes, `${folder}/${name}`, {
            ...making,
            graphics: "high",
            size: { width: 960, height: 540 },
          })
        ).join("\n"),
      );
      continue;
    }
    const made = await makeFilm(
      film,
      folder,
      isDraft ? { ...making, graphics: "low", size: { width: 480, height: 270 } } : making,
    );
    if (keeps)
      await Promise.all(
        [...film.files, film.poster ?? []].flat().map(({ path }, i) => copyFile(made[i], `assets/${path}`)),
      );
    console.log(made.join("\n"));
  }
} finally {
  await browser.close();
  await site.close();
}

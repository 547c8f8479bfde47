// Photographs pages and worlds: npm run pictures [parts of names]. With "-- --keep", those that belong to the program
// go into assets/ too.
import { mkdir, writeFile } from "node:fs/promises";
import { chromium, type Browser } from "playwright";
import sharp from "sharp";
import { desktop, phone, type Picture, type Pixels, type Size } from "../tests/tools/pictures";
import { chromiumArgs, ensureChromium } from "./chromium.mjs";
import { startPreviewSite } from "./previewSite";

const folder = "pictures";
const patienceMs = 30_000;
/** A world that is drawn without a graphics card may take so long to load or for one frame while others work. */
const framePatienceMs = 120_000;
const keeps = process.argv.includes("--keep");
const wanted = process.argv.slice(2).filter((part) => part !== "--keep");
const all = Object.values(
  import.meta.glob<Picture[]>("/{src,web,desktop,tools}/**/*.pictures.ts", { eager: true, import: "default" }),
).flat();
const chosen = all.filter(({ name }) => wanted.length === 0 || wanted.some((part) => name.includes(part)));

async function photograph(
  browser: Browser,
  url: string,
  picture: Picture,
  size: Size,
  locale: "de" | "en",
): Promise<void> {
  const context = await browser.newContext({ viewport: size, locale, baseURL: url, reducedMotion: "reduce" });
  const page = await context.newPage();
  page.setDefaultTimeout(patienceMs);
  const complaints: string[] = [];
  page.on("console", (message) => {
    if (["error", "warning"].includes(message.type())) complaints.push(message.text());
  });
  page.on("pageerror", (error) => {
    complaints.push(error.message);
  });
  const file = `${folder}/${picture.name}-${size.width}-${locale}.png`;
  const notes: string[] = [];
  const attempt = (step: Promise<unknown>) =>
    step.then(
      () => true,
      (error: unknown) => {
        complaints.push(String(error));
        process.exitCode = 1;
        return false;
      },
    );
  const isShown = await attempt(
    (async () => {
      await picture.prepare?.(page);
      await page.goto(picture.address, { waitUntil: "load", timeout: framePatienceMs });
      await picture.show?.(page);
    })(),
  );
  await attempt(
    (async () => {
      const png = await page.screenshot({ path: file, timeout: framePatienceMs });
      if (keeps && picture.asset && isShown)
        await writeFile(`assets/${picture.asset}`, await sharp(png).webp({ quality: 82, effort: 5 }).toBuffer());
      if (picture.judge && isShown) notes.push(...picture.judge(await pixelsOf(png)));
    })(),
  );
  await context.close();
  console.log([file, ...notes, ...complaints].join("\n    "));
}

async function pixelsOf(png: Buffer): Promise<Pixels> {
  const {
    data,
    info: { width, height },
  } = await sharp(png).removeAlpha().raw().toBuffer({ resolveWithObject: true });
  return { width, height, data };
}

if (chosen.length === 0) {
  console.error(
    `No picture's name contains "${wanted.join('" or "')}". There are: ${all.map(({ name }) => name).join(", ")}`,
  );
  process.exit(1);
}
const executablePath = ensureChromium();
if (!executablePath) process.exit(1);
await mkdir(folder, { recursive: true });
const [site, browser] = await Promise.all([
  startPreviewSite(chosen.map(({ address }) => address)),
  chromium.launch({ executablePath, args: chromiumArgs }),
]);
try {
  for (const picture of chosen) {
    for (const size of picture.sizes ?? [desktop, phone]) {
      for (const language of picture.languages ?? (["de", "en"] as const))
        await photograph(browser, site.url, picture, size, language);
    }
  }
} finally {
  await browser.close();
  await site.close();
}

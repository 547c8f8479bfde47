// Photographs any places of one world, all from one page: npm run look "route=rotfels&time=dusk" at=5000
// "at=8225&turn=50&away=14"
import { mkdir } from "node:fs/promises";
import { chromium } from "playwright";
import { chromiumArgs, ensureChromium } from "./chromium.mjs";
import { startPreviewSite } from "./previewSite";

declare const show: (place: string) => Promise<string>;

/** A world that is drawn without a graphics card may take so long to load or for some frames while others work. */
const patienceMs = 600_000;
const [world = "", ...places] = process.argv.slice(2);
const executablePath = ensureChromium();
if (!/\broute=/.test(world) || places.length === 0 || !executablePath) {
  console.error('Say a world and its places: npm run look "route=rotfels&time=dusk" at=5000 "at=8225&turn=50&away=14"');
  process.exit(1);
}
const address = `/app/src/world/view/preview/index.html?${world}&wait`;
await mkdir("pictures", { recursive: true });
const [site, browser] = await Promise.all([
  startPreviewSite([address]),
  chromium.launch({ executablePath, args: chromiumArgs }),
]);
try {
  const page = await browser.newPage({ viewport: { width: 1280, height: 720 }, baseURL: site.url });
  page.setDefaultTimeout(patienceMs);
  page.on("console", (message) => {
    if (["error", "warning"].includes(message.type())) console.log(`    ${message.text()}`);
  });
  page.on("pageerror", (error) => {
    console.log(`    ${error}`);
  });
  await page.goto(address);
  await page.waitForFunction(() => document.title === "ready");
  for (const place of places) {
    const file = `pictures/look-${`${world}-${place}`.replaceAll(/\w+=/g, "").replaceAll(/[^\w.-]+/g, "-")}.png`;
    // The camera needs two seconds to settle behind a rider who came from far away.
    const cost = await page.evaluate((wish) => show(wish), `frames=150&${place}`);
    await page.screenshot({ path: file });
    console.log(`${file}\n    ${cost}`);
  }
} finally {
  await browser.close();
  await site.close();
}

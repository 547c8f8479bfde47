// Shows a family in a picture, or in several if it is large, as the program would: npm run assets:look FAMILY [part of
// a name] ...
import { mkdirSync, mkdtempSync, rmSync } from "node:fs";
import { chromium } from "playwright";
import { createServer } from "vite";
import { chromiumArgs, ensureChromium } from "../chromium.mjs";
import { loadFamily } from "./families";

const [name = "", ...wanted] = process.argv.slice(2);
const executablePath = ensureChromium();
if (!executablePath) process.exit(1);
mkdirSync("dist", { recursive: true });
const bundles = mkdtempSync("dist/look-");
process.once("exit", () => rmSync(bundles, { recursive: true, force: true }));
const { recipes } = await loadFamily(name, bundles);
const files = Object.keys(recipes).filter((file) => wanted.length === 0 || wanted.some((part) => file.includes(part)));

const server = await createServer({
  configFile: false,
  publicDir: false,
  appType: "mpa",
  logLevel: "error",
  // Vite prepares no packages: those that pages need are modules already, and two sheets at once would prepare them
  // twice.
  optimizeDeps: { noDiscovery: true, include: [] },
  server: { host: "127.0.0.1", port: 0, watch: null, hmr: false },
});
const browser = await chromium.launch({ executablePath, args: chromiumArgs });
try {
  await server.listen();
  const page = await browser.newPage({ viewport: { width: 1600, height: 900 } });
  page.on("console", (message) => {
    if (message.type() === "error") console.error(message.text());
  });
  page.on("pageerror", (error) => {
    console.error(error.message);
  });
  await page.goto(`${server.resolvedUrls!.local[0]}tools/assets/look/page.html`);
  await page.waitForFunction("window.show");
  await page.evaluate(([family, shown]) => (window as unknown as typeof import("./look/page")).show(family, shown), [
    name,
    files,
  ] as const);
  mkdirSync("pictures", { recursive: true });
  const pages = await page.evaluate(() => (window as unknown as typeof import("./look/page")).paginate());
  for (let i = 0; i < pages; i++) {
    await page.evaluate((shown) => {
      (window as unknown as typeof import("./look/page")).turnTo(shown);
    }, i);
    const picture = `pictures/${["assets", name, ...wanted, ...(i > 0 ? [i + 1] : [])].join("-").replaceAll("/", "-")}.png`;
    await page.screenshot({ path: picture, fullPage: true });
    console.log(picture);
  }
} finally {
  await browser.close();
  await server.close();
}

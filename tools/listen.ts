// Records a minute of a ride and tells what can be heard in it: npm run listen ROUTE KM
// [morning|noon|evening|dusk|night] [sun|cloudy|rain|snow|fog] [seconds=60] [riders=0] [only=bike]
// [moments=start,forkAhead,finish] [music=0.7]
import { mkdirSync, writeFileSync } from "node:fs";
import { chromium } from "playwright";
import sharp from "sharp";
import { createServer } from "vite";
import { knownTime, knownWeather } from "../src/audio/ride/soundFrame";
import { chromiumArgs, ensureChromium } from "./chromium.mjs";
import type { Audibility } from "./listening/audibility";
import type { RideWish } from "./listening/madeUpRide";
import { planned } from "./listening/moments";
import { wav } from "./listening/wav";

const words = process.argv.slice(2);
const setting = (name: string) => words.find((word) => word.startsWith(`${name}=`))?.slice(name.length + 1);
const number = (name: string, usual: number) => Number(setting(name) ?? usual);
const [route = "rebenhang", km = "0"] = words.filter(
  (word) => !word.includes("=") && !knownTime(word) && !knownWeather(word),
);
const moments = setting("moments")?.split(",") ?? [];
const wish: RideWish = {
  route,
  km: Number(km),
  time: words.map(knownTime).find(Boolean) ?? "noon",
  weather: words.map(knownWeather).find(Boolean) ?? "sun",
  seconds: number("seconds", Math.ceil(planned(moments).at(-1)?.untilS ?? 60)),
  riders: number("riders", 0),
  powerW: number("power", 190),
  moments,
  music: number("music", 0),
};
const executablePath = ensureChromium();
if (!executablePath) process.exit(1);

const server = await createServer({
  configFile: false,
  publicDir: false,
  appType: "mpa",
  logLevel: "error",
  // The packages that the page needs are modules already.
  optimizeDeps: { noDiscovery: true, include: [] },
  server: { host: "127.0.0.1", port: 0, watch: null, hmr: false },
});
const browser = await chromium.launch({
  executablePath,
  args: [...chromiumArgs, "--autoplay-policy=no-user-gesture-required"],
});
try {
  await server.listen();
  const page = await browser.newPage();
  page.on("console", (message) => {
    if (["error", "warning"].includes(message.type())) console.error(message.text());
  });
  page.on("pageerror", (error) => {
    console.error(error.message);
  });
  // A busy machine needs a while for all modules.
  await page.goto(`${server.resolvedUrls!.local[0]}tools/listening/page.html`, { timeout: 120_000 });
  await page.waitForFunction("window.listen", undefined, { timeout: 120_000 });
  const { rows, picture, width, height, sides, rate, fasterThanLife } = await page.evaluate(
    ([ride, only]) => (window as unknown as typeof import("./listening/page")).listen(ride, only),
    [wish, setting("only")] as const,
  );
  mkdirSync("pictures", { recursive: true });
  const file = `pictures/listen-${[route, km, wish.time, wish.weather, ...words.filter((word) => word.includes("="))].join("-").replaceAll(/[^\w.-]/g, "-")}`;
  const channels = sides.map((side) => new Float32Array(new Uint8Array(Buffer.from(side, "base64")).buffer));
  writeFileSync(`${file}.wav`, wav(channels, rate));
  await sharp(Buffer.from(picture, "base64"), { raw: { width, height, channels: 1 } })
    .png()
    .toFile(`${file}.png`);

  const db = (value: number) => (Number.isFinite(value) ? value.toFixed(1) : "silent");
  const noticed = (heard?: Audibility) =>
    heard ? `${Math.round(heard.share * 100)} % (${db(heard.marginDb)} dB)` : "";
  const table = [
    ["", "LUFS", "loudest 0.4 s", "peak dB", "clipped", "heard", "in a room"],
    ...rows.map(({ name, lufs, loudestLufs, peakDb, clipped, heard, heardInRoom }) => [
      name,
      db(lufs),
      db(loudestLufs),
      db(peakDb),
      String(clipped),
      noticed(heard),
      noticed(heardInRoom),
    ]),
  ];
  const widths = table[0].map((_, column) => Math.max(...table.map((row) => row[column].length)));
  console.log(
    table
      .map((row) =>
        row.map((cell, column) => (column === 0 ? cell.padEnd(widths[0]) : cell.padStart(widths[column]))).join("  "),
      )
      .join("\n"),
  );
  console.log(`${file}.wav and .png; ${fasterThanLife.toFixed(0)} times faster than life`);
} finally {
  await browser.close();
  await server.close();
}

import { build, type Rolldown } from "vite";
import { bench } from "../../tests/tools/bench";
import { launchBrowser } from "../../tests/tools/browser";

/** Program that runs in the page and returns the median time of each task in ms. */
const measured = `
import { analyzeRide } from "/src/training/analysis/rideAnalysis";
import { canvasToPng, drawShareImage } from "/src/training/export/shareImage";
import { saveRide } from "/src/training/record/rideHistory";
import { summarizeRide } from "/src/training/record/samples";

const ride = summarizeRide({ id: "1", kind: "free", title: "", startedAt: 1, ftpW: 240 }, Array.from({ length: 18_000 }, (_, s) => (
  { s, powerW: 150 + s * 7 % 180, cadenceRpm: 90, heartRateBpm: 140, speedMs: 8.33, distanceM: s * 8.3, gradePct: 1, altM: 3, gear: 9 })));
const analysis = analyzeRide(ride, 240, 185);
async function median(step) {
  const times = [];
  for (let i = 0; i < 7; i++) {
    const startMs = performance.now();
    await step(i);
    times.push(performance.now() - startMs);
  }
  return times.sort((a, b) => a - b)[3];
}
export const run = async () => ({
  saving: await median((i) => saveRide({ ...ride, id: String(i) })),
  drawing: await median(() => drawShareImage(ride, analysis, "Runde", [])),
  png: await median(() => canvasToPng(drawShareImage(ride, analysis, "Runde", []))),
});
`;
declare const ridesInPage: { run: () => Promise<Record<"saving" | "drawing" | "png", number>> };

bench("a ride of five hours, in Chromium", async ({ count }) => {
  const entry = "measured.virtual";
  const built = (await build({
    configFile: false,
    logLevel: "error",
    publicDir: false,
    plugins: [
      {
        name: "measured",
        resolveId: (id) => (id.endsWith(entry) ? `\0${entry}` : undefined),
        load: (id) => (id === `\0${entry}` ? measured : undefined),
      },
    ],
    build: { write: false, lib: { entry, formats: ["iife"], name: "ridesInPage" } },
  })) as Rolldown.RolldownOutput[];
  const browser = await launchBrowser();
  try {
    const page = await browser.newPage();
    await page.route("http://rides.test/", (route) =>
      route.fulfill({ contentType: "text/html", body: "<!doctype html>" }),
    );
    await page.goto("http://rides.test/");
    await page.addScriptTag({ content: built[0].output[0].code });
    const { saving, drawing, png } = await page.evaluate(() => ridesInPage.run());
    count("ms until it is on the disk", Math.round(saving));
    count("ms to draw the picture", Math.round(drawing));
    count("ms to draw and pack the picture", Math.round(png));
  } finally {
    await browser.close();
  }
});

// Two friends in one planned ride, side by side at the same moments, with how far each is from where the other's window
// shows them: npm run record together [names of scenes]
import { mkdir, writeFile } from "node:fs/promises";
import { mock } from "node:test";
import { chromium, type Page } from "playwright";
import { sleep } from "../src/core/sleep";
import type { EventRideInfo } from "../src/online/groups/event/eventRide";
import { groupRoomId, parseGroupRide } from "../src/online/groups/protocol/rides";
import { shortestTimeS } from "../src/online/groups/protocol/routeLengths";
import type { Lap } from "../src/ride/preview/lap/page.pictures";
import { wrapGap } from "../src/ride/riders/loopGaps";
import { buildWorldLayout } from "../src/world/landscape/worldLayout";
import { routeEntryById } from "../src/world/routes/catalog";
import { roadCurvature } from "../src/world/routes/corners";
import { layStrip, takeMoment } from "../tests/tools/strip";
import { chromiumArgs, ensureChromium } from "./chromium.mjs";
import { buildAround, lapAddress, openLap, passTime, runUpS } from "./lapPage";
import { startPreviewSite } from "./previewSite";

declare const lap: Lap;

const wanted = process.argv.slice(3);
const isWanted = (name: string) => wanted.length === 0 || wanted.includes(name);
const names = ["Ada", "Ben"];
const size = { width: 960, height: 540 };
const stepS = 0.05;
const skippedStepS = 1;
/** Time on the real clock for a message to arrive. */
const deliveryMs = 4;
const startS = 20;
const begunMs = 1_700_000_000_000;
let passedMs = 0;

const { route } = buildWorldLayout(routeEntryById("domrunde")!);

let pages: Page[] = [];
type People = ReturnType<Lap["people"]>;
let people: People[] = [];

/** One step of everybody's time. What they tell each other is there before the next one, as if they lived next door. */
async function step(seconds: number, how: "skip" | "follow" | "draw"): Promise<void> {
  passedMs += 1000 * seconds;
  people = await Promise.all(
    pages.map(async (page) => {
      await passTime(page, seconds, how);
      return page.evaluate(() => lap.people());
    }),
  );
  await sleep(deliveryMs);
  mock.timers.tick(1000 * seconds);
  await sleep(deliveryMs);
}

async function ride(seconds: number): Promise<void> {
  for (let leftS = seconds; leftS > 0.001; leftS -= stepS) await step(stepS, "follow");
}

async function skipUntil(isThere: () => boolean): Promise<void> {
  while (!isThere()) await step(skippedStepS, "skip");
  await Promise.all(pages.map(buildAround));
  await ride(runUpS);
}

const selves = () => people.map(([self]) => self);
const written = (metres: number) => metres.toFixed(1).padStart(6);
const lines: string[] = [];

/** Compares where each window shows its friend with where the friend's own window has them. */
function compare(name: string, i: number): void {
  const faults = people.map(([, friend], window) => {
    const real = people[1 - window][0];
    if (!friend?.visible) return `${names[window]} is alone`;
    const aheadM = wrapGap(real.distM, friend.distM, route.length, true);
    return `${names[window]} sees ${names[1 - window]} ${written(aheadM)} m ahead and ${written(friend.lateralM - real.lateralM)} m to the right`;
  });
  const places = selves().map(
    ({ distM, lateralM, speedMs }, window) =>
      `${names[window]} at ${written(distM)} m, ${written(lateralM)} m beside the middle, ${written(3.6 * speedMs)} km/h`,
  );
  lines.push(`${name} ${i + 1}: ${places.join("; ")}; ${faults.join("; ")}`);
}

async function film(name: string, count: number, everyS: number, before?: (i: number) => Promise<void>): Promise<void> {
  const pictures: string[] = [];
  for (let i = 0; i < count; i++) {
    await before?.(i);
    await ride(everyS - stepS);
    await step(stepS, "draw");
    compare(name, i);
    for (const page of pages) pictures.push(await takeMoment(page, 1000 * stepS));
  }
  const sheet = await browser.newPage();
  await layStrip(sheet, pictures, size);
  await sheet.screenshot({ path: `pictures/record-together-${name}.png` });
  await sheet.close();
  await writeFile("pictures/record-together.txt", `${lines.join("\n")}\n`);
  console.log(`pictures/record-together-${name}.png`);
}

/** Plans the group ride, as the program does. */
async function plan(): Promise<EventRideInfo> {
  const startAt = begunMs + 1000 * startS;
  const planned = await fetch(`${site.url}/api/groups/create`, {
    method: "POST",
    headers: { "Content-Type": "application/json" },
    body: JSON.stringify({
      key: "a".repeat(32),
      name: names[0],
      ride: { title: 0, route: "domrunde", start: startAt, laps: 1, pace: { m: "w", lo: 2, hi: 4 }, bots: 2 },
    }),
  });
  const { code } = parseGroupRide(((await planned.json()) as { ride: unknown }).ride)!;
  return {
    id: groupRoomId(code),
    title: "Feierabendrunde",
    kind: "group",
    startAt,
    wkg: [2, 4],
    together: false,
    riders: names,
  };
}

const bendAt = (distM: number) => Math.abs(roadCurvature(route, distM, 20));
const meetsInS = () => {
  const [ada, ben] = selves();
  return ben.speedMs > ada.speedMs ? (ada.distM - ben.distM) / (ben.speedMs - ada.speedMs) : Infinity;
};
/** Place of the sharpest bend between 1 and 4 km. */
const cornerM = Array.from({ length: 300 }, (_, i) => 1000 + 10 * i).reduce((sharpest, distM) =>
  bendAt(distM) > bendAt(sharpest) ? distM : sharpest,
);
const nearM = 150;
const isBefore = (distM: number) =>
  selves().some((self) => self.distM < distM && self.distM + self.speedMs * (runUpS + 3) > distM);

/** Lets each ride on from another place, `afterS` seconds after the start at the earliest. */
async function rideFrom(distancesM: readonly number[], watts: readonly number[], afterS = 2): Promise<void> {
  while (passedMs < 1000 * (startS + afterS)) await step(skippedStepS, "skip");
  await Promise.all(
    pages.map((page, i) =>
      page.evaluate(
        ([distM, powerW]) => {
          lap.pedal(powerW);
          lap.rideFrom(distM);
        },
        [distancesM[i], watts[i]] as const,
      ),
    ),
  );
  await step(skippedStepS, "skip");
}

/** Scenes by name. They are filmed one after the other, in the same ride. */
const scenes = {
  async start() {
    await skipUntil(() => passedMs >= 1000 * (startS - 5 - runUpS));
    await film("start", 9, 1);
  },
  async overtaking() {
    await rideFrom([500, 440], [160, 320]);
    await skipUntil(() => meetsInS() < runUpS + 4);
    await film("overtaking", 8, 1);
  },
  async greeting() {
    await rideFrom([700, 712], [220, 220]);
    await skipUntil(() => true);
    const press = (i: number, selector: string) => pages[i].locator(selector).first().dispatchEvent("click");
    await film("greeting", 6, 0.75, async (i) => {
      if (i === 0) await press(1, "text=Grüßen");
      if (i === 2) await press(0, "text=Sprüche");
      if (i === 3) await press(0, ".rx-picker button");
    });
  },
  async corner() {
    await rideFrom([cornerM - nearM, cornerM - nearM + 4], [250, 250]);
    await skipUntil(() => isBefore(cornerM));
    await film("corner", 6, 1);
  },
  async finish() {
    // The service believes nobody who finishes sooner.
    await rideFrom([route.length - nearM, route.length - nearM + 4], [250, 250], shortestTimeS("domrunde", 1));
    await skipUntil(() => isBefore(route.length));
    await film("finish", 10, 1);
  },
};

const executablePath = ensureChromium();
if (!Object.keys(scenes).some(isWanted) || !executablePath) {
  console.error(`Say what to record: ${Object.keys(scenes).join(", ")}`);
  process.exit(1);
}

await mkdir("pictures", { recursive: true });
const clocks = { now: () => begunMs + passedMs, steadyNow: () => passedMs };
const [site, browser] = await Promise.all([
  startPreviewSite([lapAddress], clocks),
  chromium.launch({ executablePath, args: chromiumArgs }),
]);
// The service tells its rooms of their riders by a timer, which has to keep time with the windows.
mock.timers.enable({ apis: ["setInterval"] });

try {
  const event = await plan();
  pages = await Promise.all(
    names.map((name) => {
      const info: EventRideInfo = { ...event, token: `token-of-${name}` };
      return openLap(
        browser,
        site.url,
        `world&graphics=low&name=${name}&event=${encodeURIComponent(JSON.stringify(info))}`,
        size,
      );
    }),
  );

  for (const [name, play] of Object.entries(scenes)) if (isWanted(name)) await play();
} finally {
  mock.timers.reset();
  await browser.close();
  await site.close();
}

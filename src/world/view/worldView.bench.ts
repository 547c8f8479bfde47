import type { CDPSession, Page } from "playwright";
import { bench, type Bench } from "../../../tests/tools/bench";
import { launchBrowser } from "../../../tests/tools/browser";
import { frameBudgets } from "../../../tests/tools/frameBudgets";
import type * as ScriptedRide from "../../../tests/tools/scriptedRide";
import { openScript } from "../../../tests/tools/scriptPage";
import type { Tier } from "../quality/tiers";

declare const scriptedRide: typeof ScriptedRide;

interface HeapNode {
  callFrame: { functionName: string };
  selfSize: number;
  children: HeapNode[];
}

/**
 * Bytes that a function and all that it calls have allocated, without the functions in `apart`, which are counted by
 * themselves.
 */
function heapBytes({ selfSize, children }: HeapNode, apart: Map<string, number>): number {
  let bytes = selfSize;
  for (const child of children) {
    const { functionName: name } = child.callFrame;
    const below = heapBytes(child, apart);
    const others = apart.get(name);
    if (others === undefined) bytes += below;
    else apart.set(name, others + below);
  }
  return bytes;
}

/** Bytes of garbage per frame, by the function that leaves them. */
async function garbageOfFrames(session: CDPSession, page: Page, seconds: number): Promise<Map<string, number>> {
  await session.send("HeapProfiler.startSampling", {
    samplingInterval: 2048,
    includeObjectsCollectedByMajorGC: true,
    includeObjectsCollectedByMinorGC: true,
  });
  const { length } = await page.evaluate((s) => scriptedRide.ride(s), seconds);
  const { profile } = await session.send("HeapProfiler.stopSampling");
  // What the trainer reports and is told comes four times a second, beside the frames.
  const apart = new Map([
    ["pass", 0],
    ["frame", 0],
    ["tick", 0],
    ["report", 0],
    ["WebGLRenderer.render", 0],
    ["stream", 0],
  ]);
  heapBytes(profile.head, apart);
  return new Map([...apart].map(([name, bytes]) => [name, bytes / length]));
}

/**
 * Loads a ride on a page of its own, and measures it only after 10 s: the countdown and the first metres still build
 * and compile things that no ordinary frame does.
 */
async function withRide(
  routeId: string,
  graphics: Tier,
  measure: (page: Page, loading: ScriptedRide.LoadingTime[]) => Promise<void>,
): Promise<void> {
  const browser = await launchBrowser();
  try {
    const page = await browser.newPage();
    await openScript(page, "scriptedRide");
    const loading = await page.evaluate(([route, tier]) => scriptedRide.load(route, tier), [
      routeId,
      graphics,
    ] as const);
    await page.evaluate(() => scriptedRide.ride(10));
    await measure(page, loading);
  } finally {
    await browser.close();
  }
}

async function countDrawn({ count }: Bench, graphics: Tier, page: Page, seconds: number): Promise<void> {
  const budget = frameBudgets[graphics];
  const { calls, triangles, programs, linked, sections, meanSections } = await page.evaluate(
    (s) => scriptedRide.watch(s),
    seconds,
  );
  count("draw calls, most", calls, budget.calls);
  count("triangles, most", triangles, budget.triangles);
  count("shader programs", programs, budget.programs);
  count("of them linked in mid-ride", linked, 0);
  count("sections in view, mean", meanSections);
  count("sections in view, most", sections);
}

for (const [routeId, graphics] of [
  ["spiegelsee", "low"],
  ["falkenjoch-runde", "high"],
] as const) {
  bench(`a ride on ${routeId}, graphics ${graphics}, on a card that draws nothing`, (results) =>
    withRide(routeId, graphics, async (page, loading) => {
      const { count } = results;
      for (const { stage, ms } of loading) count(`ms for ${stage}`, ms);
      const framesUs = (await page.evaluate(() => scriptedRide.ride(100))).map((ms) => 1000 * ms).sort((a, b) => a - b);
      count("µs per frame, median", framesUs[framesUs.length >> 1]);
      count("µs per frame, mean", framesUs.reduce((sum, us) => sum + us) / framesUs.length);
      count("µs of the worst frame", framesUs.at(-1)!);

      // Only after minutes is all that runs once per frame compiled for good. Until then, every number that it computes
      // is garbage.
      await countDrawn(results, graphics, page, 800);
      const session = await page.context().newCDPSession(page);
      const stretches: Map<string, number>[] = [];
      for (let i = 0; i < 6; i++) stretches.push(await garbageOfFrames(session, page, 30));
      // Code that meets something new is compiled once more: the calmest stretch tells what a frame needs.
      const own = (bytes: Map<string, number>) => bytes.get("frame")! + bytes.get("pass")!;
      const least = stretches.reduce((a, b) => (own(b) < own(a) ? b : a));
      count("bytes per frame", own(least), 4096);
      count("of them for the world", least.get("frame")!);
      count("bytes per frame in three.js", least.get("WebGLRenderer.render")!);
      // New land comes in bursts, so the mean counts.
      count(
        "bytes per frame for new land, mean",
        stretches.reduce((sum, bytes) => sum + bytes.get("stream")!, 0) / stretches.length,
      );
    }));
}

for (const graphics of ["medium", "ultra"] as const) {
  bench(`what a ride on domrunde draws, graphics ${graphics}`, (results) =>
    withRide("domrunde", graphics, (page) => countDrawn(results, graphics, page, 300)));
}

import { bench } from "../../../tests/tools/bench";
import { launchBrowser } from "../../../tests/tools/browser";
import { frameBudgets } from "../../../tests/tools/frameBudgets";
import type * as SceneryView from "../../../tests/tools/sceneryView";
import { openScript } from "../../../tests/tools/scriptPage";

declare const sceneryView: typeof SceneryView;

/** Shares of a frame's budget that the city may take: of its draw calls and of its triangles, shadows included. */
const callShares = { low: 1 / 3, medium: 1 / 3, high: 0.4, ultra: 0.4 };
const triangleShare = 0.45;
/** Most megabytes for each graphics tier, without the movements of people, which all worlds share. */
const mostMB = { low: 60, medium: undefined, high: 120, ultra: undefined };
const lapM = 16_490;
const everyM = 1000;

for (const tier of ["low", "medium", "high"] as const) {
  bench(`the city on ${tier}`, async ({ count }) => {
    const browser = await launchBrowser();
    try {
      const page = await browser.newPage();
      await openScript(page, "sceneryView");
      await page.evaluate((graphics) => sceneryView.open("domrunde", graphics), tier);
      const budget = frameBudgets[tier];
      for (let atM = 60; atM < lapM; atM += everyM) {
        const { calls, triangles, allCalls, allTriangles } = await page.evaluate((at) => sceneryView.costsAt(at), atM);
        count(`draw calls at ${atM} m`, calls, callShares[tier] * budget.calls);
        count(`triangles at ${atM} m`, triangles, triangleShare * budget.triangles);
        count(`draw calls in all at ${atM} m`, allCalls, budget.calls);
        count(`triangles in all at ${atM} m`, allTriangles, budget.triangles);
        count(`MB at ${atM} m`, await page.evaluate(() => sceneryView.memoryMB(false)), mostMB[tier]);
      }
      const { sections, meanMs, longestStepMs } = await page.evaluate(() => sceneryView.buildTimes());
      count("sections built", sections);
      count("ms for a section, mean", meanMs);
      count("ms of the longest step", longestStepMs);
      count("shaders linked on the way", (await page.evaluate(() => sceneryView.linked())).length, 0);
    } finally {
      await browser.close();
    }
  });
}

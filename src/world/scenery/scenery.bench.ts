import { bench } from "../../../tests/tools/bench";
import { launchBrowser } from "../../../tests/tools/browser";
import { frameBudgets } from "../../../tests/tools/frameBudgets";
import type * as SceneryView from "../../../tests/tools/sceneryView";
import { openScript } from "../../../tests/tools/scriptPage";

declare const sceneryView: typeof SceneryView;

/** Shares of a frame's draw calls and triangles that scenery may take, shadows included, wherever a rider looks. */
const [callShare, triangleShare] = [0.18, 0.16];

/** Most memory for models, what is made of them, and the movements of people. */
const mostMB = { low: 50, medium: 80, high: 80, ultra: undefined };

/** Route distances from which the most is seen. */
const places = {
  klippenkueste: { "the finish": 61_821, "the finish line": 0, "a village": 10_210 },
  weitblick: { "the finish": 97_690, "the finish line": 97_710, "a village": 40_104, "a farm": 25_750 },
} as const;

for (const [routeId, views] of Object.entries(places)) {
  bench(`villages, farms and finish of ${routeId}`, async ({ count }) => {
    const browser = await launchBrowser();
    try {
      for (const tier of ["low", "medium", "high", "ultra"] as const) {
        const page = await browser.newPage();
        await openScript(page, "sceneryView");
        await page.evaluate(([id, graphics]) => sceneryView.open(id, graphics), [routeId, tier] as const);
        const budget = frameBudgets[tier];
        for (const [what, atM] of Object.entries(views)) {
          const { calls, triangles, allCalls, allTriangles } = await page.evaluate(
            (at) => sceneryView.costsAt(at),
            atM,
          );
          count(`draw calls for ${what}, ${tier}`, calls, callShare * budget.calls);
          count(`triangles for ${what}, ${tier}`, triangles, triangleShare * budget.triangles);
          count(`draw calls in all, ${tier}`, allCalls, budget.calls);
          count(`triangles in all, ${tier}`, allTriangles, budget.triangles);
          count(`MB of memory, ${tier}`, await page.evaluate(() => sceneryView.memoryMB()), mostMB[tier]);
        }
        const { sections, meanMs, longestStepMs } = await page.evaluate(() => sceneryView.buildTimes());
        count(`sections built, ${tier}`, sections);
        count(`ms for a section, mean, ${tier}`, meanMs);
        count(`ms of the longest step, ${tier}`, longestStepMs);
        count(`shaders linked on the way, ${tier}`, (await page.evaluate(() => sceneryView.linked())).length, 0);
        await page.close();
      }
    } finally {
      await browser.close();
    }
  });
}

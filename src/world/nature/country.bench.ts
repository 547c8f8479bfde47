import { bench } from "../../../tests/tools/bench";
import { launchBrowser } from "../../../tests/tools/browser";
import type * as CountryView from "../../../tests/tools/countryView";
import { frameBudgets } from "../../../tests/tools/frameBudgets";
import { openScript } from "../../../tests/tools/scriptPage";
import { thickestWoods } from "../../../tests/tools/thickestWoods";

declare const countryView: typeof CountryView;

/**
 * Shares that nature may take of a frame's triangles in the thickest woods, and of its draw calls anywhere. Road,
 * riders and houses need the rest.
 */
const shares = { low: 0.55, high: 0.7 };
const callShare = 0.3;

for (const [routeId, atM] of Object.entries(thickestWoods)) {
  bench(`the thickest wood of ${routeId}, at ${atM} m`, async ({ count }) => {
    const browser = await launchBrowser();
    try {
      const page = await browser.newPage();
      await openScript(page, "countryView");
      for (const tier of ["low", "high"] as const) {
        const budget = frameBudgets[tier];
        // Houses need more room in a city.
        const [triangleShare, calls] = routeId === "domrunde" ? [0.1, 0.1] : [shares[tier], callShare];
        const costs = await page.evaluate(([id, at, graphics]) => countryView.costsAt(id, at, graphics), [
          routeId,
          atM,
          tier,
        ] as const);
        count(`draw calls for nature, ${tier}`, costs.calls, calls * budget.calls);
        count(`triangles for nature, ${tier}`, costs.triangles, triangleShare * budget.triangles);
        count(`draw calls in all, ${tier}`, costs.allCalls, budget.calls);
        count(`triangles in all, ${tier}`, costs.allTriangles, budget.triangles);
        count(`shader programs, ${tier}`, costs.programs, budget.programs);
        count(`ms for plants while loading, ${tier}`, costs.plantMs);
        count(`ms for water while loading, ${tier}`, costs.waterMs);
        count(`ms for plants, worst frame, ${tier}`, costs.updateMs);
      }
    } finally {
      await browser.close();
    }
  });
}

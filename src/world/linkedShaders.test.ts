import { expect, it } from "vitest";
import { launchBrowser } from "../../tests/tools/browser";
import type * as SceneryView from "../../tests/tools/sceneryView";
import { openScript } from "../../tests/tools/scriptPage";

declare const sceneryView: typeof SceneryView;

/** Route distances: villages, woods, bridges, walls, pavings, tunnels, and a city with its river. */
const places = {
  rebenhang: [0, 2500, 10_230, 16_000, 20_500, 25_030, 30_000, 33_540],
  "falkenjoch-runde": [0, 4000, 9000, 14_000, 19_000, 24_000, 28_000, 33_000],
  domrunde: [0, 1050, 5300, 6060, 7950, 8300, 8900, 14_650, 16_240],
};

it.each(Object.entries(places))("prepares every shader of %s before the start signal", async (routeId, distances) => {
  const browser = await launchBrowser();
  try {
    const page = await browser.newPage();
    await openScript(page, "sceneryView");
    await page.evaluate((id) => sceneryView.open(id, "high"), routeId);
    for (const atM of distances) await page.evaluate((at) => sceneryView.rideTo(at), atM);
    expect(await page.evaluate(() => sceneryView.linked())).toEqual([]);
  } finally {
    await browser.close();
  }
});

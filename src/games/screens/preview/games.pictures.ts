import type { Page } from "playwright";
import { desktop, phone, type Picture } from "../../../../tests/tools/pictures";

const preview = "/app/src/games/screens/preview/";
const painted = (page: Page) => page.locator(".g-thumb canvas[data-drawn]").waitFor({ timeout: 60_000 });
const at = Date.UTC(2026, 4, 12);
/** Stores the scores of somebody who has played two of the games. */
const prepare = (page: Page) =>
  page.addInitScript(
    (scores) => {
      localStorage.setItem("quenmark.games.scores.v1", scores);
    },
    JSON.stringify({
      flight: [{ score: 3800, at, diff: "medium", stars: 2 }],
      beat: [{ score: 12_450, at, diff: "hard" }],
    }),
  );

export default [
  { name: "games-choice-new", address: `${preview}?theme=dark`, sizes: [desktop], show: painted },
  {
    name: "games-choice",
    address: `${preview}?theme=light`,
    sizes: [desktop, phone, { width: 820, height: 1180 }, { width: 1920, height: 1080 }, { width: 844, height: 390 }],
    languages: ["de"],
    prepare,
    async show(page) {
      await page.getByRole("button", { name: "Ohne Rad testen" }).click();
      await page.locator(".banner.ok").waitFor();
      await page.locator(".g-tile").first().focus();
      await page.keyboard.press("ArrowDown");
      await painted(page);
      await page.waitForTimeout(500);
    },
  },
] satisfies Picture[];

import type { Page } from "playwright";
import { desktop, phone, type Picture } from "../../../../tests/tools/pictures";
import { gameScripts } from "../../preview/scripts";

const lying = { width: 844, height: 390 };
const television = { width: 1920, height: 1080 };
const all = [desktop, phone, lying, television];

const drawn = (page: Page) => page.locator(".g-stage[data-drawn]").waitFor({ timeout: 60_000 });
const press = async (page: Page, ...names: string[]) => {
  await drawn(page);
  for (const name of names) await page.getByRole("button", { name, exact: true }).click();
};

const stage = (
  name: string,
  query: string,
  show: (page: Page) => Promise<unknown>,
  more: Partial<Picture> = {},
): Picture => ({
  name: `games-stage-${name}`,
  address: `/app/src/games/stage/preview/?${query}`,
  languages: ["de"],
  sizes: all,
  show,
  ...more,
});

const start = async (page: Page) => press(page, "Start", "Los geht's");
const scores = [3800, 3120, 2954, 2410].map((score, i) => ({
  score,
  at: Date.UTC(2026, 4, 12 - i),
  diff: ["medium", "hard", "easy", "medium"][i],
  stars: 3 - Math.floor(i / 2),
}));
/** Fills the score lists, as for a rider who has played before. */
const prepare = (page: Page) =>
  page.addInitScript((list) => {
    localStorage.setItem(
      "quenmark.games.scores.v1",
      JSON.stringify({ flight: list, sprint: list, beat: list, avalanche: list }),
    );
  }, scores);
const ended = async (page: Page) => {
  await start(page);
  await page.getByRole("button", { name: "Nochmal" }).waitFor({ timeout: 60_000 });
  await page.waitForTimeout(4000);
};

export default [
  stage("intro", "game=flight", drawn, { prepare, languages: ["de", "en"] }),
  ...[...gameScripts.keys()].map((id) =>
    stage(`intro-${id}`, `game=${id}&theme=dark`, drawn, { prepare, sizes: [desktop, phone] }),
  ),
  stage("intro-new", "game=flight", drawn, {
    sizes: [{ width: 320, height: 480 }, phone, { width: 3840, height: 2160 }],
  }),
  stage("how-to", "game=flight", (page) => press(page, "Start")),
  stage("countdown", "game=flight", async (page) => {
    await start(page);
    await page.waitForTimeout(500);
  }),
  stage(
    "play",
    "game=flight",
    async (page) => {
      await start(page);
      await page.waitForTimeout(5000);
    },
    { sizes: [desktop, phone] },
  ),
  stage("pause", "game=flight", async (page) => {
    await start(page);
    await page.waitForTimeout(5000);
    await page.keyboard.press("p");
  }),
  stage("result", "power=1600", ended, { prepare, sizes: [...all, { width: 960, height: 540 }] }),
  stage("record", "power=1600", ended, { sizes: [...all, { width: 320, height: 480 }] }),
] satisfies Picture[];

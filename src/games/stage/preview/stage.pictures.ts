import type { Page } from "playwright";
import { desktop, phone, type Picture } from "../../../../tests/tools/pictures";

const lying = { width: 844, height: 390 };
const television = { width: 1920, height: 1080 };
const all = [desktop, phone, lying, television];

const drawn = (page: Page) => page.locator(".g-stage[data-drawn]").waitFor({ timeout: 60_000 });
const press = async (page: Page, ...names: string[]) => {
  await drawn(page);
  for (const name of names) await page.getByRole("button", { name, exact: true }).click();
};

const stage = (name: string, query: string, show: (page: Page) => Promise<unknown>, more: Partial<Picture> = {}): Picture =>
  ({ name: `games-stage-${name}`, address: `/app/src/games/stage/preview/?${query}`, languages: ["de"], sizes: all, show, ...more });

const start = async (page: Page) => press(page, "Start", "Los geht's");
const scores = [3800, 3120, 2954, 2410].map((score, i) => ({ score, at: Date.UTC(2026, 4, 12 - i), diff: ["medium", "hard", "easy", "medium"][i], stars: 3 - Math.floor(i / 2) }));
/** Somebody who has played before. */
const prepare = (page: Page) => page.addInitScript((flight) => { localStorage.setItem("quenmark.games.scores.v1", JSON.stringify({ flight })); }, scores);
const ended = async (page: Page) => {
  await start(page);
  await page.getByRole("button", { name: "Nochmal" }).waitFor({ timeout: 60_000 });
  await page.waitForTimeout(4000);
};

export default [
  stage("intro", "", drawn, { prepare, languages: ["de", "en"] }),
  stage("intro-new", "", drawn, { sizes: [desktop, phone] }),
  stage("how-to", "", (page) => press(page, "Start")),
  stage("countdown", "", async (page) => { await start(page); await page.waitForTimeout(500); }),
  stage("play", "", async (page) => { await start(page); await page.waitForTimeout(5000); }, { sizes: [desktop, phone] }),
  stage("pause", "", async (page) => { await start(page); await page.waitForTimeout(5000); await page.keyboard.press("p"); }),
  stage("result", "power=1600", ended, { prepare }),
  stage("record", "power=1600", ended),
] satisfies Picture[];

import type { Page } from "playwright";
import { desktop, phone, type Picture } from "../../../tests/tools/pictures";
import type { Celebrating } from "./page.pictures";
import type { sampleMoments } from "./sampleMoments";

const preview = "/app/src/ride/preview/";
const lying = { width: 844, height: 390 };
const ready = (page: Page) => page.locator("body[data-ready]").waitFor({ state: "attached" });
const press = (page: Page, ...keys: string[]) =>
  keys.reduce((before, key) => before.then(() => page.keyboard.press(key)), Promise.resolve());
const end = async (page: Page) => {
  await ready(page);
  await press(page, "Escape");
  await page.getByRole("button", { name: "Beenden und speichern" }).click();
};
const ride = (name: string, query: string, more: Partial<Picture> = {}): Picture => ({
  name: `ride-${name}`,
  address: `${preview}?${query}`,
  languages: ["de"],
  show: ready,
  ...more,
});

const large = { width: 2560, height: 1440 };

/** Shows moments as they look `afterMs` after they appeared, with all the motion that riders see. */
const celebrating =
  (afterMs: number, ...names: (keyof typeof sampleMoments)[]) =>
  async (page: Page) => {
    await page.emulateMedia({ reducedMotion: "no-preference" });
    await ready(page);
    await page.evaluate(
      async ({ names: told, afterMs: atMs }) => {
        (globalThis as unknown as Celebrating).celebrate(...told);
        await new Promise((next) => {
          requestAnimationFrame(() => requestAnimationFrame(next));
        });
        for (const motion of document.getAnimations()) {
          motion.pause();
          motion.currentTime = atMs;
        }
      },
      { names, afterMs },
    );
  };

export default [
  ride("hud", "route=raureif&land=snow&seconds=700&ghost=8.4&laps=2", {
    sizes: [desktop, phone, { width: 1920, height: 1080 }, lying],
    languages: ["de", "en"],
  }),
  ride("hud-night", "route=spiegelsee&land=night&seconds=240&calm&rings", { sizes: [desktop, phone] }),
  ride("fork", "route=spiegelsee&until=.w-fork&ghost=8", {
    show: async (page) => {
      await ready(page);
      await press(page, "d");
    },
  }),
  // A world takes a minute to build without a graphics card.
  ride("world", "world&seconds=60&ghost=8", {
    sizes: [desktop, phone],
    show: (page) => page.locator("body[data-ready]").waitFor({ state: "attached", timeout: 300_000 }),
  }),
  ride("moment-card", "seconds=90&ghost=8", {
    sizes: [desktop, phone, lying, large],
    show: celebrating(1500, "sprintBest"),
  }),
  ride("moment-card-fork", "land=snow&until=.w-fork&ghost=8", {
    sizes: [desktop, phone, lying],
    show: celebrating(1500, "climb"),
  }),
  ride("moment-card-night", "seconds=90&land=night", { sizes: [desktop], show: celebrating(250, "lapRecord") }),
  ride("moment-band", "seconds=90&land=snow", {
    sizes: [desktop, phone, lying, large],
    show: celebrating(1000, "egg", "draft", "overtake"),
  }),
  // Riding all the way to the finish takes a while.
  ride("line", "seconds=1600&until=.rx-line&power=900&land=night&ghost=9", {
    sizes: [desktop, phone],
    show: (page) => page.locator("body[data-ready]").waitFor({ state: "attached", timeout: 300_000 }),
  }),
  ride("countdown", "land=snow&until=.w-countdown"),
  ride("friends", "seconds=120&bots=8&friends=140,-35", {
    sizes: [desktop, phone, lying, { width: 900, height: 600 }, { width: 640, height: 480 }],
  }),
  ride("friends-world", "world&seconds=60&bots=8&friends=60,22", {
    sizes: [desktop, phone],
    show: (page) => page.locator("body[data-ready]").waitFor({ state: "attached", timeout: 300_000 }),
  }),
  ride("friends-end", "seconds=400&bots=2&friends=140,-35", { sizes: [desktop, phone, lying], show: end }),
  ride("event-end", "event=10&seconds=400&bots=2&friends=140,-35,20", { sizes: [desktop, phone], show: end }),
  ride("event-wait", "event=95&seconds=8&bots=0", { sizes: [desktop, phone, lying] }),
  ride("event-finish", "event=10&seconds=1500&until=.ev-finish&power=900&bots=3&friends=140,-35&awards", {
    sizes: [desktop, phone, lying],
    languages: ["de", "en"],
    show: (page) => page.locator("body[data-ready]").waitFor({ state: "attached", timeout: 300_000 }),
  }),
  ride("erg", "seconds=90&pad=connected", {
    sizes: [desktop, phone, lying],
    show: async (page) => {
      await ready(page);
      await press(page, "f");
    },
  }),
  ride("trainer-lost", "land=snow&until=.w-fork&ghost=8&trainer=reconnecting", { sizes: [desktop, phone, lying] }),
  ride("trainer-missing", "seconds=5&trainer=idle"),
  ride("loading", "loading&route=falkenjoch-runde", { show: (page) => page.locator(".rx-loading").waitFor() }),
  ride("pause", "seconds=90&land=snow", {
    async show(page) {
      await ready(page);
      await press(page, "Escape");
      await page.getByRole("button", { name: "Steuerung" }).click();
    },
  }),
  ride("pause-discard", "seconds=90&land=snow&pad=reconnecting", {
    sizes: [desktop, phone, lying],
    async show(page) {
      await ready(page);
      await press(page, "Escape");
      await page.getByRole("button", { name: "Verwerfen" }).click();
    },
  }),
  ride("finish", "seconds=400&land=night&ghost=9&rings", { show: end }),
  ride("finish-awards", "seconds=400&ghost=9&awards", { sizes: [desktop, phone, lying], show: end }),
  ride("finish-unsaved", "seconds=400&land=night&ghost=9&rings&full", { sizes: [desktop, phone, lying], show: end }),
  ...(["dark", "light"] as const).map((theme): Picture => ({
    name: `route-select-${theme}`,
    address: `${preview}?select&theme=${theme}`,
    languages: theme === "dark" ? ["de", "en"] : ["de"],
    sizes: [
      { width: 1280, height: 720 },
      { width: 1440, height: 2100 },
      phone,
      { width: 390, height: 2600 },
      lying,
      { width: 820, height: 1180 },
    ],
    show: (page) => page.locator(".rs-card").first().waitFor(),
  })),
] satisfies Picture[];

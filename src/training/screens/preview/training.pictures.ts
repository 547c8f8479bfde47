import type { Page } from "playwright";
import type { Picture } from "../../../../tests/tools/pictures";
import type { Losses } from "./page.pictures";

const preview = "/app/src/training/screens/preview/";
const sizes = [
  { width: 1280, height: 720 },
  { width: 390, height: 844 },
];
/** Screen sizes, from the phone on the handlebar to the television two metres away. */
const rideSizes = [
  [390, 844],
  [844, 390],
  [851, 313],
  [800, 280],
  [740, 300],
  [1366, 768],
  [1920, 1080],
  [2560, 1440],
].map(([width, height]) => ({ width, height }));
const named = (page: Page, german: string, english: string) =>
  page.getByRole("button", { name: new RegExp(`${german}|${english}`) }).first();

const stopTime = (page: Page) => page.clock.install({ time: new Date("2026-05-03T10:00:00") });

async function pass(page: Page, seconds: number): Promise<void> {
  for (let leftS = seconds; leftS > 0; leftS -= 10) await page.clock.runFor(Math.min(10, leftS) * 1000);
}

type Press = readonly [german: string, english: string];

/** Connects the simulated trainer, starts a ride by `presses`, and rides for `seconds`. */
async function ride(page: Page, seconds: number, ...presses: readonly Press[]): Promise<void> {
  // From here on, the page's own time passes only when it is told to.
  await page.clock.pauseAt(new Date("2026-05-03T10:05:00"));
  await named(page, "Ohne Rad testen", "Try without a bike").click();
  for (const press of presses) {
    await pass(page, 1);
    await named(page, ...press).click();
  }
  await pass(page, seconds);
}

const start: Press = ["^Start$", "^Start$"];
const workout: readonly Press[] = [["Workouts", "Workouts"], ["Kurz und gut", "Short and sweet"], start];

/** Begins each kind of ride, up to a moment that has something to show. */
const rides: Readonly<Record<string, (page: Page) => Promise<void>>> = {
  free: (page) => ride(page, 140, ["Freie Fahrt", "Free ride"]),
  erg: (page) => ride(page, 140, ["ERG-Fahrt", "ERG ride"]),
  workout: (page) => ride(page, 330, ...workout),
  pulse: (page) => ride(page, 300, ["Pulstraining", "Heart rate training"], start),
  ramp: (page) => ride(page, 460, ["Rampentest", "Ramp test"]),
  async ftp20(page) {
    await ride(page, 20, ["^20", "^20"]);
    await named(page, "Aufwärmen überspringen", "Skip warm-up").click();
    await pass(page, 300);
  },
};

const lose = (page: Page, loss: keyof Losses) =>
  page.evaluate((name) => (globalThis as unknown as Losses)[name](), loss);

const moments: Readonly<Record<string, (page: Page) => Promise<unknown>>> = {
  async riding() {},
  async paused(page) {
    await lose(page, "loseController");
    await page.keyboard.press("Escape");
  },
  lost: (page) => lose(page, "loseTrainer"),
};

export default (["dark", "light"] as const).flatMap((theme): Picture[] => {
  const address = `${preview}?theme=${theme}`;
  return [
    {
      name: `training-menu-${theme}`,
      address,
      sizes: [
        { width: 1280, height: 1250 },
        { width: 390, height: 2300 },
      ],
      show: (page) => page.locator(".mode-tile").first().waitFor(),
    },
    {
      name: `training-library-${theme}`,
      address,
      sizes,
      languages: ["de"],
      show: (page) => named(page, "Workouts", "Workouts").click(),
    },
    ...Object.entries(rides).flatMap(([name, begin]) =>
      Object.entries(moments).map(([moment, come]): Picture => ({
        name: `training-${name}-${moment}-${theme}`,
        address,
        sizes: rideSizes,
        prepare: stopTime,
        async show(page) {
          await begin(page);
          await come(page);
          await pass(page, 5);
        },
      })),
    ),
    // The countdown at the end of the first interval, and the praise after it.
    ...(
      [
        ["counting", 358],
        ["praised", 361],
      ] as const
    ).map(([moment, seconds]): Picture => ({
      name: `training-workout-${moment}-${theme}`,
      address,
      sizes: rideSizes,
      prepare: stopTime,
      show: (page) => ride(page, seconds, ...workout),
    })),
    {
      name: `training-ramp-result-${theme}`,
      address,
      sizes,
      languages: ["de"],
      prepare: stopTime,
      async show(page) {
        await ride(page, 65, ["Rampentest", "Ramp test"]);
        await named(page, "Test beenden", "End test").click();
        await pass(page, 1);
      },
    },
  ];
});

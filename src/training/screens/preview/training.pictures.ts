import type { Page } from "playwright";
import type { Picture } from "../../../../tests/tools/pictures";

const preview = "/app/src/training/screens/preview/";
const sizes = [{ width: 1280, height: 720 }, { width: 390, height: 844 }];
const named = (page: Page, german: string, english: string) => page.getByRole("button", { name: new RegExp(`${german}|${english}`) }).first();

/** The page's own time stands still until it is told to pass. */
const stopTime = (page: Page) => page.clock.install({ time: new Date("2026-05-03T10:00:00") });

async function pass(page: Page, seconds: number): Promise<void> {
  for (let leftS = seconds; leftS > 0; leftS -= 10) await page.clock.runFor(Math.min(10, leftS) * 1000);
}

/** With the simulated trainer, on the way for so long. */
async function ride(page: Page, seconds: number, ...presses: readonly (readonly [string, string])[]): Promise<void> {
  await named(page, "Ohne Rad testen", "Try without a bike").click();
  for (const press of presses) {
    await pass(page, 1);
    await named(page, ...press).click();
  }
  await pass(page, seconds);
}

const workout = [["Workouts", "Workouts"], ["Kurz und gut", "Short and sweet"], ["Start", "Start"]] as const;

export default (["dark", "light"] as const).flatMap((theme): Picture[] => {
  const address = `${preview}?theme=${theme}`;
  return [
    { name: `training-menu-${theme}`, address, sizes: [{ width: 1280, height: 1250 }, { width: 390, height: 2300 }], show: (page) => page.locator(".mode-tile").first().waitFor() },
    { name: `training-library-${theme}`, address, sizes, languages: ["de"], show: (page) => named(page, "Workouts", "Workouts").click() },
    { name: `training-workout-${theme}`, address, sizes, prepare: stopTime, show: (page) => ride(page, 20, ...workout) },
    {
      name: `training-pause-${theme}`, address, sizes, languages: ["de"], prepare: stopTime,
      async show(page) {
        await ride(page, 20, ...workout);
        await page.keyboard.press("Escape");
        await pass(page, 1);
      },
    },
    { name: `training-pulse-${theme}`, address, sizes, prepare: stopTime, show: (page) => ride(page, 60, ["Pulstraining", "Heart rate training"], ["Start", "Start"]) },
    {
      name: `training-ramp-result-${theme}`, address, sizes, languages: ["de"], prepare: stopTime,
      async show(page) {
        await ride(page, 65, ["Rampentest", "Ramp test"]);
        await named(page, "Test beenden", "End test").click();
        await pass(page, 1);
      },
    },
  ];
});

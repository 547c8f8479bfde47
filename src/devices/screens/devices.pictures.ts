import type { Page } from "playwright";
import type { Picture } from "../../../tests/tools/pictures";

const preview = "/app/src/devices/screens/preview/index.html";
const named = (page: Page, german: string, english: string) => page.getByRole("button", { name: new RegExp(`^(${german}|${english})$`) });
const open = (page: Page, german: string, english: string) => page.locator("summary", { hasText: new RegExp(`^(${german}|${english})$`) }).click();

/** The machine that takes pictures may have no radio. */
const withRadio = (page: Page) => page.addInitScript(() => { navigator.bluetooth.getAvailability = async () => true; });

/** As a rider without hardware: both simulators, a target that the trainer holds, and a paddle pulled. */
async function trySimulators(page: Page): Promise<void> {
  await named(page, "Simulierter Trainer", "Simulated trainer").click();
  await named(page, "Simulierte Controller", "Simulated controllers").click();
  await named(page, "ERG", "ERG").click();
  await page.getByRole("slider").first().fill("200");
  await open(page, "Erweitert", "Advanced");
  await open(page, "Protokoll", "Log");
  await page.getByText("ERG 200 W").first().waitFor();
  await page.getByText("Deine Geräte").or(page.getByText("Your devices")).click();
  await page.keyboard.down("e");
  await page.waitForTimeout(2000);
  await page.evaluate(() => scrollTo(0, 0));
}

export default (["dark", "light"] as const).flatMap((theme): Picture[] => [
  { name: `devices-first-${theme}`, address: `${preview}?theme=${theme}`, prepare: withRadio, show: (page) => page.locator(".app").waitFor() },
  {
    name: `devices-simulated-${theme}`, address: `${preview}?theme=${theme}`,
    sizes: [{ width: 1280, height: 2900 }, { width: 390, height: 3500 }],
    prepare: withRadio, show: trySimulators,
  },
  { name: `devices-pads-${theme}`, address: `${preview}?pads&theme=${theme}`, languages: ["de"], show: (page) => page.locator(".app").waitFor() },
]);

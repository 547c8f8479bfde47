import type { Page } from "playwright";
import type { Picture } from "../../../tests/tools/pictures";

const named = (page: Page, german: string, english: string) => page.getByRole("button", { name: new RegExp(`^(${german}|${english})$`) });

/** As a rider without hardware: both simulators, and a target that the trainer holds. */
async function trySimulators(page: Page): Promise<void> {
  await named(page, "Simulierter Trainer", "Simulated trainer").click();
  await named(page, "Simulierte Controller", "Simulated controllers").click();
  await named(page, "ERG", "ERG").click();
  await page.getByRole("slider").first().fill("200");
  await page.getByText(/^(Erweitert|Advanced)$/).click();
  await page.getByText("ERG 200 W").waitFor();
  await page.keyboard.down("e");
  await page.waitForTimeout(1500);
  await page.evaluate(() => scrollTo(0, 0));
}

export default (["dark", "light"] as const).flatMap((theme): Picture[] => [
  { name: `devices-first-${theme}`, address: `/app/src/devices/screens/preview/index.html?${theme}`, show: (page) => page.locator(".app").waitFor() },
  {
    name: `devices-simulated-${theme}`,
    address: `/app/src/devices/screens/preview/index.html?${theme}`,
    sizes: [{ width: 1280, height: 1900 }, { width: 390, height: 3300 }],
    show: trySimulators,
  },
]);

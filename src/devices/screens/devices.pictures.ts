import type { Page } from "playwright";
import { phone, type Picture } from "../../../tests/tools/pictures";

const preview = "/app/src/devices/screens/preview/";
const named = (page: Page, german: string, english: string) =>
  page.getByRole("button", { name: new RegExp(`^(${german}|${english})$`) });
const open = (page: Page, german: string, english: string) =>
  page.locator("summary", { hasText: new RegExp(`^(${german}|${english})$`) }).click();

/** Pretends that Bluetooth is switched on: the machine that takes the pictures may have none. */
const withRadio = (page: Page) =>
  page.addInitScript(() => {
    navigator.bluetooth.getAvailability = async () => true;
  });

/** Uses both simulators as a rider without hardware would, with a target that the trainer holds and a paddle pulled. */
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

/** The page believes that it is the Android app, and its scan hears three devices. */
const asAndroidApp = (page: Page) =>
  page.addInitScript(() => {
    const heard = [
      { name: "KICKR 5A21", uuids: ["00001826-0000-1000-8000-00805f9b34fb"] },
      { name: "HRM-Dual:513920", uuids: ["0000180d-0000-1000-8000-00805f9b34fb"] },
      { name: "Zwift Play", uuids: [], manufacturerData: new Map([[0x094a, new DataView(Uint8Array.of(3).buffer)]]) },
    ];
    const requestLEScan = async () => {
      heard.forEach(({ name, ...more }, i) =>
        setTimeout(() => {
          const device = { id: name, name };
          navigator.bluetooth.dispatchEvent(Object.assign(new Event("advertisementreceived"), { device, ...more }));
        }, 100 * i),
      );
      return { active: true, stop() {} };
    };
    Object.assign(navigator.bluetooth, { requestLEScan, getAvailability: async () => true });
    Object.assign(window, { CapacitorCustomPlatform: { name: "android", plugins: {} } });
  });

export default (["dark", "light"] as const).flatMap((theme): Picture[] => [
  {
    name: `devices-first-${theme}`,
    address: `${preview}?theme=${theme}`,
    prepare: withRadio,
    show: (page) => page.locator(".app").waitFor(),
  },
  {
    name: `devices-simulated-${theme}`,
    address: `${preview}?theme=${theme}`,
    sizes: [
      { width: 1280, height: 2900 },
      { width: 390, height: 3500 },
    ],
    prepare: withRadio,
    show: trySimulators,
  },
  {
    name: `devices-app-${theme}`,
    address: `${preview}?theme=${theme}`,
    sizes: [phone],
    prepare: asAndroidApp,
    async show(page) {
      await named(page, "Suchen", "Search").first().click();
      await page.getByText("Zwift Play").waitFor();
    },
  },
  {
    name: `devices-pads-${theme}`,
    address: `${preview}?pads&theme=${theme}`,
    languages: ["de"],
    show: (page) => page.locator(".app").waitFor(),
  },
]);

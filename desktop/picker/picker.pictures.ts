import type { Page } from "playwright";
import type { Picture } from "../../tests/tools/pictures";
import { answerFile } from "../files";
import { pickerPolicy } from "../pages";

const names = [
  "Trainer 4F2A",
  "",
  "Brustgurt 513920",
  "Der lange Name von Omas altem Pulsgurt 2",
  "Trittsensor",
  "Wattpedal links",
  "Wattpedal rechts",
  "Controller",
  "Rolle im Keller",
  "Trainer 77C1",
  "Brustgurt 88120",
  "Geschwindigkeit",
];

/** Serves the picker's page as the desktop program does, since `npm run pictures` otherwise shows pages of a site. */
async function asInWindow(page: Page): Promise<void> {
  await page.route("**/picker/**", async (route) => {
    const file = new URL(route.request().url().replace("/picker/", "/"));
    const response = await answerFile("desktop/picker", { url: file.href, headers: new Headers() }, pickerPolicy);
    await route.fulfill({
      status: response.status,
      headers: Object.fromEntries(response.headers),
      body: Buffer.from(await response.arrayBuffer()),
    });
  });
  await page.addInitScript(() => {
    const onDevices = (handler: unknown) => Object.assign(globalThis, { tellDevices: handler });
    Object.assign(globalThis, { picker: { onDevices } });
  });
}

/** Size of the page inside the window's frame on Windows. */
const inside = { width: 404, height: 421 };

export default [0, 1, names.length].map((count): Picture => ({
  name: `desktop-picker-${count}`,
  address: "/picker/",
  sizes: [inside],
  languages: ["de"],
  prepare: asInWindow,
  async show(page) {
    const devices = names.slice(0, count).map((name, i) => ({ id: String(i), name }));
    await page.evaluate((found) => Reflect.get(globalThis, "tellDevices")(found), devices);
    if (count > 1) await page.mouse.move(200, 240);
  },
}));

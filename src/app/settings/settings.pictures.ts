import type { Picture } from "../../../tests/tools/pictures";

const address = (theme: string) => `/app/src/app/preview/?screen=settings&theme=${theme}`;

export default (["dark", "light"] as const).flatMap((theme): Picture[] => [
  { name: `settings-first-${theme}`, address: address(theme), show: (page) => page.locator(".app").waitFor() },
  {
    name: `settings-whole-${theme}`,
    address: address(theme),
    sizes: [
      { width: 1280, height: 5200 },
      { width: 390, height: 6600 },
    ],
    languages: ["de"],
    async show(page) {
      // The last one holds the licences, which are long.
      for (const more of (await page.locator("summary").all()).slice(0, -1)) await more.click();
    },
  },
  {
    name: `settings-riding-${theme}`,
    address: address(theme),
    async show(page) {
      await page.getByRole("navigation").getByRole("button").nth(3).click();
      await page.keyboard.press("ArrowDown");
    },
  },
]);

import { desktop, phone, type Picture } from "../../../tests/tools/pictures";

const show: Picture["show"] = (page) => page.locator(".app").waitFor();

export default (["dark", "light"] as const).flatMap((theme): Picture[] => [
  { name: `home-first-${theme}`, address: `/app/src/app/preview/?theme=${theme}`, show },
  {
    name: `home-interrupted-${theme}`,
    address: `/app/src/app/preview/?theme=${theme}&interrupted`,
    sizes: [desktop, phone],
    show,
  },
  {
    name: `home-connected-${theme}`,
    address: `/app/src/app/preview/?theme=${theme}&connected`,
    sizes: [
      { width: 1280, height: 720 },
      { width: 390, height: 1500 },
      { width: 820, height: 1180 },
      { width: 1920, height: 1080 },
      { width: 844, height: 390 },
    ],
    languages: ["de"],
    async show(page) {
      await page.locator(".dot.ok").nth(2).waitFor();
      await page.keyboard.press("ArrowDown");
    },
  },
]);

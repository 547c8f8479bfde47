import type { Picture } from "../../../../../tests/tools/pictures";

const address = (wanted: string) => `/app/src/training/screens/history/preview/?${wanted}`;
const show: Picture["show"] = (page) => page.locator(".app").waitFor();

const pictures: Picture[] = [
  { name: "history-empty", address: address("theme=dark"), show },
  {
    name: "history-rides",
    address: address("theme=dark&rides=60"),
    sizes: [
      { width: 1280, height: 2600 },
      { width: 390, height: 4200 },
    ],
    languages: ["de"],
    // The best watts are the last to appear.
    show: (page) => page.locator(".best-values .about").first().waitFor(),
  },
  {
    name: "history-progress",
    address: address("theme=light&rides=60&screen=progress"),
    sizes: [
      { width: 1280, height: 2600 },
      { width: 390, height: 4800 },
    ],
    languages: ["en"],
    show,
  },
  {
    name: "history-ride",
    address: address("theme=light&rides=3"),
    sizes: [
      { width: 1280, height: 3600 },
      { width: 390, height: 6200 },
    ],
    languages: ["en"],
    async show(page) {
      await page.locator(".ride-row").first().click();
      await page.locator(".share-picture img").waitFor();
    },
  },
];
export default pictures;

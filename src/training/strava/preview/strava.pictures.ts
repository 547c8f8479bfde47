import type { Picture } from "../../../../tests/tools/pictures";

export default (["dark", "light"] as const).map((theme): Picture => ({
  name: `strava-cards-${theme}`,
  address: `/app/src/training/strava/preview/?theme=${theme}`,
  sizes: [
    { width: 1280, height: 2650 },
    { width: 390, height: 3900 },
  ],
  languages: [theme === "dark" ? "de" : "en"],
  show: (page) => page.locator(".strava-connect").nth(2).waitFor(),
}));

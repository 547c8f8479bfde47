import type { Picture } from "../../../../tests/tools/pictures";

export default (["dark", "light"] as const).map((theme): Picture => ({
  name: `charts-${theme}`,
  address: `/app/src/training/charts/preview/?${theme}`,
  sizes: [
    { width: 1280, height: 3200 },
    { width: 390, height: 3300 },
  ],
  languages: [theme === "dark" ? "de" : "en"],
  show: (page) => page.locator("canvas").waitFor(),
}));

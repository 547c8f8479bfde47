import type { Picture } from "../../../tests/tools/pictures";

const themes = ["dark", "light"] as const;

export default themes.map((theme): Picture => ({
  name: `building-blocks-${theme}`,
  address: `/app/src/ui/gallery/index.html?${theme}`,
  sizes: [
    { width: 1280, height: 2460 },
    { width: 390, height: 3160 },
  ],
  languages: ["de"],
  show: (page) => page.locator(".app").waitFor(),
}));

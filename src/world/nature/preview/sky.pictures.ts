import { desktop, type Picture, type Size } from "../../../../tests/tools/pictures";

const wide: Size = { width: 1600, height: 900 };
const strip: Size = { width: 1600, height: 500 };

const pages: Record<string, [query: string, size: Size]> = {
  weathers: ["sheet=weathers", wide],
  hours: ["sheet=hours&weather=sun&pitch=3&post", wide],
  themes: ["sheet=themes", strip],
  noon: ["time=noon&weather=sun&turn=120&pitch=18", desktop],
  storm: ["time=evening&weather=rain&pitch=14", desktop],
  moon: ["time=night&weather=sun&turn=15&pitch=20", desktop],
  "milky-way": ["time=night&weather=sun&turn=250&pitch=35", desktop],
  alpine: ["theme=alpine&turn=120&pitch=3&height=45&post", desktop],
  "sea-fog": ["theme=coast&time=dusk&weather=fog&turn=60&pitch=3&height=12", desktop],
  "morning-mist": ["theme=hills&turn=60&pitch=3&height=12", desktop],
  computed: ["computed&theme=farmland&turn=60", desktop],
};

export default Object.entries(pages).map(([name, [query, size]]): Picture => ({
  name: `sky-${name}`,
  address: `/app/src/world/nature/preview/index.html?${query}`,
  sizes: [size],
  languages: ["en"],
  // Each view compiles its shaders anew.
  show: (page) => page.waitForFunction(() => document.title === "ready", undefined, { timeout: 300_000 }),
}));

import { desktop, type Picture } from "../../../../../tests/tools/pictures";

const views: Record<string, string> = {
  asphalt: "theme=hills",
  "asphalt-close": "theme=alpine&from=100,1.2,1.2&to=103,0,1.2",
  "asphalt-rain": "theme=hills&rain",
  "asphalt-canyon": "theme=canyon",
  "markings-far": "theme=alpine&from=30,6,0&to=80,0,0",
  finish: "theme=coast&finish&from=12,2.4,0.5&to=20,0.5,0",
  cobbles: "theme=city&cobbles&sun=16",
  "cobbles-village": "theme=vineyard&cobbles&sun=14",
  meadow: "theme=hills&from=60,5,12&to=90,6,-30",
  "meadow-close": "theme=hills&from=60,1,14&to=63,-2.5,22",
  fields: "theme=farmland&from=60,14,8&to=110,0,60",
  shore: "theme=lake&from=60,2,34&to=90,-6,58",
  "rock-low-sun": "theme=alpine&sun=12&azimuth=200&from=60,12,-30&to=75,16,-70",
  snow: "theme=winter&from=60,5,8&to=90,8,-40",
};

export default Object.entries(views).map(([name, query]): Picture => ({
  name: `surface-${name}`,
  address: `/app/src/world/terrain/surface/preview/index.html?${query}`,
  sizes: [desktop],
  languages: ["en"],
  show: (page) => page.waitForFunction(() => document.title === "ready", undefined, { timeout: 60_000 }),
}));

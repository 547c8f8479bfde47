import { desktop, type Picture } from "../../../../tests/tools/pictures";
import { routeCatalog } from "../../routes/catalog";

/** Without a graphics card, a world takes a minute. */
const place = (name: string, query: string): Picture => ({
  name: `world-${name}`, address: `/app/src/world/view/preview/index.html?${query}`, sizes: [desktop], languages: ["de"],
  show: (page) => page.waitForFunction(() => document.title === "ready", undefined, { timeout: 300_000 }),
});

const times = ["morning", "noon", "evening", "dusk", "night"];
const weathers = ["sun", "cloudy", "rain", "snow", "fog"];
const views = ["chase", "close", "ego", "high", "tv", "side"];

export default [
  ...routeCatalog.flatMap(({ id }) => ["low", "high"].flatMap((tier) => [
    place(`${id}-start-${tier}`, `route=${id}&graphics=${tier}&at=60&frames=12`),
    place(`${id}-climb-${tier}`, `route=${id}&graphics=${tier}&at=climb&frames=200`),
  ])),
  ...views.map((view) => place(`view-${view}`, `route=falkenjoch-runde&view=${view}&at=60&frames=40`)),
  place("tunnel", "route=falkenjoch-runde&at=tunnel&frames=200"),
  ...times.flatMap((time) => weathers.map((weather) => place(`${time}-${weather}`, `route=spiegelsee&time=${time}&weather=${weather}&at=60&frames=12`))),
];

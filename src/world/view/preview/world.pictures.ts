import { type ColourGoals, judgeColours } from "../../../../tests/tools/pictureColours";
import { desktop, type Picture, type Pixels } from "../../../../tests/tools/pictures";
import { realTimes, realWeathers } from "../../../core/settings";
import type { RouteEntry } from "../../records";
import { routeCatalog, routePathFor } from "../../routes/catalog";
import type { Place } from "./places";

/** A world's page with this query. Without a graphics card, it takes a minute. */
export const picture = (name: string, query: string): Picture => ({
  name,
  address: `/app/src/world/view/preview/index.html?${query}`,
  sizes: [desktop],
  languages: ["de"],
  show: (page) => page.waitForFunction(() => document.title === "ready", undefined, { timeout: 300_000 }),
});
const place = (name: string, query: string, goals?: ColourGoals) => ({
  ...picture(`world-${name}`, query),
  ...(goals && { judge: (pixels: Pixels) => [judgeColours(pixels, goals)] }),
});

const views = ["chase", "close", "ego", "high", "tv", "side"];

/** Ranges for the colours at a route's start. They catch a slip: whether a picture is good, only eyes can tell. */
const startGoals = (id: string): ColourGoals => ({
  meadow: [0.4, 0.65],
  // Low sun and red dust colour the road, too.
  asphalt: [0, id === "rebenhang" || id === "rotfels" ? 0.5 : 0.3],
  white: [225, 250],
  ...(id === "falkenjoch-runde" && { haze: [6, Infinity] }),
});

/** How to look at the bare ground and road of each kind of place, and which routes have it. */
const grounds: { kind: Place["kind"]; look: string; isOn: (entry: RouteEntry) => boolean }[] = [
  { kind: "start", look: "before=12&turn=0", isOn: () => true },
  { kind: "climb", look: "before=0&turn=0", isOn: () => true },
  { kind: "village", look: "before=20&turn=0", isOn: ({ villages }) => villages.length > 0 },
  { kind: "fork", look: "before=30&turn=0", isOn: () => true },
  { kind: "bridge", look: "before=0&turn=60&away=45", isOn: ({ rivers }) => rivers.length > 0 },
  { kind: "tunnel", look: "before=40&turn=0", isOn: (entry) => routePathFor(entry).tunnels.length > 0 },
  { kind: "coast", look: "before=0&turn=-50&away=30", isOn: ({ coast }) => coast !== undefined },
];
const ground = ({ id }: RouteEntry, { kind, look }: (typeof grounds)[number], tier: "low" | "high") =>
  picture(
    `ground-${id}-${kind}${tier === "low" ? "-low" : ""}`,
    `route=${id}&bare&graphics=${tier}&at=${kind}&${look}&speed=0&frames=3`,
  );

export default [
  ...routeCatalog.flatMap(({ id }) =>
    ["low", "high"].flatMap((tier) => [
      place(`${id}-start-${tier}`, `route=${id}&graphics=${tier}&at=60&frames=40`, startGoals(id)),
      place(`${id}-climb-${tier}`, `route=${id}&graphics=${tier}&at=climb&frames=40`),
    ]),
  ),
  ...views.map((view) => place(`view-${view}`, `route=falkenjoch-runde&view=${view}&at=60&frames=40`)),
  place("tunnel", "route=falkenjoch-runde&at=tunnel&frames=40"),
  place("tunnel-inside", "route=falkenjoch-runde&at=tunnel&before=-60&frames=40"),
  ...realTimes.flatMap((time) =>
    realWeathers.map((weather) =>
      place(
        `${time}-${weather}`,
        `route=spiegelsee&time=${time}&weather=${weather}&at=60&frames=40`,
        time === "noon" && weather === "rain" ? { wetRoad: [0.25, 0.5] } : undefined,
      ),
    ),
  ),
  // Every place in high quality, and each start also in the lowest one.
  ...routeCatalog.flatMap((entry) => [
    ...grounds.filter(({ isOn }) => isOn(entry)).map((view) => ground(entry, view, "high")),
    ground(entry, grounds[0], "low"),
  ]),
];

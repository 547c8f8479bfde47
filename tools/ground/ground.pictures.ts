import { desktop, type Picture } from "../../tests/tools/pictures";
import type { RouteEntry } from "../../src/world/records";
import { routeCatalog, routePathFor } from "../../src/world/routes/catalog";
import type { Place } from "./places";

/** How the camera looks at the places of a route. */
const views: { kind: Place["kind"]; look: Record<string, number>; isOn: (entry: RouteEntry) => boolean }[] = [
  { kind: "start", look: { before: 12 }, isOn: () => true },
  { kind: "climb", look: {}, isOn: () => true },
  { kind: "village", look: {}, isOn: ({ villages }) => villages.length > 0 },
  { kind: "fork", look: { before: 40 }, isOn: () => true },
  { kind: "bridge", look: { turn: 60, away: 45 }, isOn: ({ rivers }) => rivers.length > 0 },
  { kind: "tunnel", look: { before: 40 }, isOn: (entry) => routePathFor(entry).tunnels.length > 0 },
  { kind: "coast", look: { turn: -40, away: 30 }, isOn: ({ coast }) => coast !== undefined },
];

export default (["high", "low"] as const).flatMap((tier) => routeCatalog.flatMap((entry) =>
  views.filter(({ isOn }) => isOn(entry)).map(({ kind, look }): Picture => ({
    name: `ground-${entry.id}-${kind}${tier === "low" ? "-low" : ""}`,
    address: `/app/tools/ground/index.html?${new URLSearchParams({ route: entry.id, tier, place: kind, ...look as object })}`,
    sizes: [desktop],
    languages: ["en"],
    async show(page) {
      await page.addStyleTag({ content: "#map { display: none }" });
      await page.locator("body[data-state=there]").waitFor({ state: "attached", timeout: 120_000 });
    },
  }))));

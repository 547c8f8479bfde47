import { desktop, type Picture } from "../../tests/tools/pictures";
import type { Tier } from "../../src/world/quality/tiers";
import type { RouteEntry } from "../../src/world/records";
import { routeCatalog, routePathFor } from "../../src/world/routes/catalog";
import type { Place } from "./places";

/** How to look at each kind of place, and which routes have it. */
const views: { kind: Place["kind"]; look: Record<string, string>; isOn: (entry: RouteEntry) => boolean }[] = [
  { kind: "start", look: { before: "12" }, isOn: () => true },
  { kind: "climb", look: {}, isOn: () => true },
  { kind: "village", look: { before: "20" }, isOn: ({ villages }) => villages.length > 0 },
  { kind: "fork", look: { before: "30" }, isOn: () => true },
  { kind: "bridge", look: { turn: "60", away: "45" }, isOn: ({ rivers }) => rivers.length > 0 },
  { kind: "tunnel", look: { before: "40" }, isOn: (entry) => routePathFor(entry).tunnels.length > 0 },
  { kind: "coast", look: { turn: "-50", away: "30" }, isOn: ({ coast }) => coast !== undefined },
];

function picture({ id }: RouteEntry, { kind, look }: typeof views[number], tier: Tier): Picture {
  return {
    name: `ground-${id}-${kind}${tier === "low" ? "-low" : ""}`,
    address: `/app/tools/ground/index.html?${new URLSearchParams({ route: id, tier, place: kind, ...look })}`,
    sizes: [desktop],
    languages: ["en"],
    async show(page) {
      await page.addStyleTag({ content: "#map { display: none }" });
      await page.locator("body[data-state=there]").waitFor({ state: "attached", timeout: 120_000 });
    },
  };
}

/** Every place in full, and each start as the plainest machines show it. */
export default routeCatalog.flatMap((entry) => [
  ...views.filter(({ isOn }) => isOn(entry)).map((view) => picture(entry, view, "high")),
  picture(entry, views[0], "low"),
]);

// Measures and draws the routes: npm run routes [part of a name]
import { mkdir } from "node:fs/promises";
import { routeCatalog } from "../src/world/routes/catalog";
import { buildWorldLayout } from "../src/world/landscape/worldLayout";
import { routeLandmarks } from "../src/world/scenery/landmarks/siting/routeLandmarks";
import { listRouteEggs } from "../src/world/scenery/eggs/routeEggs";
import { signpostSites, standSignpost } from "../src/world/scenery/signposts/signpostSites";
import { decorReport, routeDecor } from "./routeDecor";
import { landmarkReport, signpostReport, surpriseReport } from "./routeLandmarks";
import { drawRoute } from "./routePicture";
import { plantReport } from "./routePlants";
import { printReport, reportRoute } from "./routeReport";

const folder = "pictures";
const wanted = process.argv[2] ?? "";
const chosen = routeCatalog.filter(({ id }) => id.includes(wanted));

if (chosen.length === 0) {
  console.error(`No route's name contains "${wanted}". There are: ${routeCatalog.map(({ id }) => id).join(", ")}`);
  process.exit(1);
}
await mkdir(folder, { recursive: true });
for (const entry of chosen) {
  const world = buildWorldLayout(entry);
  const file = `${folder}/route-${entry.id}.png`;
  const things = routeDecor(world);
  const landmarks = routeLandmarks(world.def.id, world);
  const signposts = signpostSites(world).map((site) => ({
    kind: "signpost" as const,
    ...standSignpost(world, site, () => 0),
  }));
  await drawRoute(world, file, things, [...landmarks, ...listRouteEggs(world, () => true), ...signposts]);
  console.log(
    [
      printReport(reportRoute(world)),
      plantReport(world.theme.id),
      ...landmarkReport(world, landmarks),
      ...surpriseReport(world),
      ...signpostReport(world),
      ...decorReport(world, things),
      `  drawn in ${file}\n`,
    ].join("\n"),
  );
}

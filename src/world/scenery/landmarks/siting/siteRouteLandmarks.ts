import type { Steps } from "../../../../core/steps";
import type { WorldLayout } from "../../../records";
import type { RouteId } from "../../../routes/routeList";
import { siteCastle, siteMarketSquare, siteWindmill, siteWoodenChurch } from "./kinds/buildings";
import { siteStoneBridges, siteWeir } from "./kinds/bridges";
import { siteRetainingWalls } from "./kinds/retainingWalls";
import { siteRockArch, siteViewpoint } from "./kinds/rocks";
import { siteCurlingRink, siteFishingHarbour, siteHarbourMole, siteLighthouse } from "./kinds/shores";
import { siteSummits } from "./kinds/summits";
import { siteTunnel } from "./kinds/tunnel";
import type { PlacedLandmark } from "./placedLandmark";
import { SitingContext } from "./sitingContext";

type Programme = readonly ((context: SitingContext) => Steps)[];

/** What each route is given, in this order: later landmarks keep clear of earlier ones. */
const programmes: Readonly<Record<string, Programme>> = {
  rebenhang: [siteCastle, (context) => siteStoneBridges(context, 1), siteRetainingWalls],
  buchenhoehen: [(context) => siteStoneBridges(context, 3), siteWeir, siteRetainingWalls],
  "falkenjoch-runde": [siteTunnel, siteSummits, siteRetainingWalls],
  klippenkueste: [siteLighthouse, siteHarbourMole],
  raureif: [siteWoodenChurch, siteCurlingRink, siteSummits, siteRetainingWalls],
  spiegelsee: [siteFishingHarbour],
  rotfels: [siteRockArch, siteViewpoint, siteSummits, siteRetainingWalls],
  weitblick: [siteMarketSquare, siteWindmill],
  domrunde: [],
} satisfies Record<RouteId, Programme>;

/**
 * Searches the land along a route for the places of its landmarks. No chance is involved: a route always gets the same.
 */
export function* siteRouteLandmarks(world: WorldLayout): Steps<readonly PlacedLandmark[]> {
  const context = new SitingContext(world);
  for (const site of programmes[world.def.id] ?? []) yield* site(context);
  return context.placed;
}

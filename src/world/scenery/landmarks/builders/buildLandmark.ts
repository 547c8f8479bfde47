import type { Group } from "three";
import type { Steps } from "../../../../core/steps";
import type { RouteLandmarkKind } from "../siting/placedLandmark";
import { buildAvalancheGallery } from "./avalancheGallery";
import { buildCastle } from "./castle/buildCastle";
import { buildCurlingRink } from "./curlingRink";
import { buildFishingHarbour } from "./harbour/fishingHarbour";
import { buildHarbourMole } from "./harbour/harbourMole";
import type { LandmarkBuilder, LandmarkPlan } from "./landmarkBuilder";
import { buildLighthouse } from "./lighthouse";
import { buildMarketSquare } from "./market/buildMarketSquare";
import { buildPassSign } from "./passSign";
import { buildRetainingWall } from "./retainingWall";
import { buildRockArch } from "./rockArch";
import { buildStoneBridge } from "./stoneBridge";
import { buildStoneCross } from "./stoneCross";
import { buildTunnelPortal } from "./tunnelPortal";
import { buildViewpoint } from "./viewpoint";
import { buildWeir } from "./weir";
import { buildWindmill } from "./windmill";
import { buildWoodenChurch } from "./woodenChurch";

const builders: Readonly<Record<RouteLandmarkKind, LandmarkBuilder>> = {
  burg: buildCastle,
  marktplatz: buildMarketSquare,
  leuchtturm: buildLighthouse,
  windmuehle: buildWindmill,
  felsbogen: buildRockArch,
  aussichtspunkt: buildViewpoint,
  passschild: buildPassSign,
  steinkreuz: buildStoneCross,
  fischerhafen: buildFishingHarbour,
  steinbruecke: buildStoneBridge,
  wehr: buildWeir,
  holzkirche: buildWoodenChurch,
  eisstockbahn: buildCurlingRink,
  tunnelportal: buildTunnelPortal,
  lawinengalerie: buildAvalancheGallery,
  stuetzmauer: buildRetainingWall,
  hafenmole: buildHarbourMole,
};

export function buildLandmark(plan: LandmarkPlan): Steps<Group> {
  return builders[plan.placement.kind](plan);
}

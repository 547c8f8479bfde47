import type { Group } from "three";
import type { Steps } from "../../../../core/steps";
import type { BuiltKind } from "../siting/builtKinds";
import type { RouteLandmarkKind } from "../siting/placedLandmark";
import { buildAvalancheGallery } from "./avalancheGallery";
import { buildCastle } from "./castle/buildCastle";
import { buildCurlingRink } from "./curlingRink";
import { buildFishingHarbour } from "./harbour/fishingHarbour";
import { buildHarbourMole } from "./harbour/harbourMole";
import { buildLandmarkBoxes } from "./landmarkBoxes";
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

/** Who is listed here also stands in `../siting/builtKinds.ts`: from then on rides have these landmarks. */
const builders: Readonly<Record<BuiltKind, LandmarkBuilder>> = {
  burg: buildCastle, marktplatz: buildMarketSquare, leuchtturm: buildLighthouse, windmuehle: buildWindmill, felsbogen: buildRockArch,
  aussichtspunkt: buildViewpoint, passschild: buildPassSign, steinkreuz: buildStoneCross,
  fischerhafen: buildFishingHarbour,
  steinbruecke: buildStoneBridge, wehr: buildWeir,
  holzkirche: buildWoodenChurch, eisstockbahn: buildCurlingRink,
  tunnelportal: buildTunnelPortal, lawinengalerie: buildAvalancheGallery, stuetzmauer: buildRetainingWall,
  hafenmole: buildHarbourMole,
};

export function buildLandmark(plan: LandmarkPlan): Steps<Group> {
  const known: Partial<Record<RouteLandmarkKind, LandmarkBuilder>> = builders;
  return (known[plan.placement.kind] ?? buildLandmarkBoxes)(plan);
}

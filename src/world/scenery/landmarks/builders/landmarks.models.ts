import type { Model } from "../../../../../tests/tools/models";
import { buildWorldLayout } from "../../../landscape/worldLayout";
import type { WorldLayout } from "../../../records";
import { routeEntryById } from "../../../routes/catalog";
import { landmarkNight } from "../buildLandmarkGroup";
import { disposeLandmarkMaterials, prepareLandmarkMaterials, setLandmarkNight } from "../kit/landmarkMaterials";
import { disposeMeshGeometries } from "../../stone/churchGroup";
import { builtKinds } from "../siting/builtKinds";
import type { RouteLandmarkKind } from "../siting/placedLandmark";
import { siteRouteLandmarks } from "../siting/siteRouteLandmarks";
import { buildLandmark } from "./buildLandmark";
import type { LandmarkLevel } from "./landmarkBuilder";
import { groundOf } from "./landmarkGround";

/** Where each kind is shown as it stands in a ride. */
const routes: Readonly<Record<RouteLandmarkKind, string>> = {
  burg: "rebenhang", steinbruecke: "rebenhang", wehr: "buchenhoehen", leuchtturm: "klippenkueste", hafenmole: "klippenkueste", holzkirche: "raureif", eisstockbahn: "raureif",
  fischerhafen: "spiegelsee", felsbogen: "rotfels", aussichtspunkt: "rotfels", marktplatz: "weitblick", windmuehle: "weitblick",
  tunnelportal: "falkenjoch-runde", lawinengalerie: "falkenjoch-runde", passschild: "falkenjoch-runde", steinkreuz: "falkenjoch-runde", stuetzmauer: "falkenjoch-runde",
};
const worlds = new Map<string, WorldLayout>();

function worldOf(kind: RouteLandmarkKind): WorldLayout {
  const id = routes[kind];
  const known = worlds.get(id);
  if (known) return known;
  const world = buildWorldLayout(routeEntryById(id)!);
  worlds.set(id, world);
  return world;
}

export default builtKinds.map((kind: RouteLandmarkKind): Model => ({
  name: `landmark-${kind}`,
  levels: ["high", "low"],
  momentsS: kind === "windmuehle" || kind === "leuchtturm" ? [0, 1, 2] : undefined,
  theme: routeEntryById(routes[kind])!.theme,
  *build({ daylight }, level) {
    const world = worldOf(kind);
    const placement = siteRouteLandmarks(world).find((landmark) => landmark.kind === kind)!;
    const samples = yield* prepareLandmarkMaterials();
    setLandmarkNight(landmarkNight(daylight()));
    const group = yield* buildLandmark({ placement, level: level as LandmarkLevel, groundAt: groundOf(placement, (x, z) => world.grid.heightAt(x, z)) });
    return {
      group,
      update: (timeS) => { group.userData.tick?.(timeS); },
      dispose() {
        for (const object of [group, samples]) disposeMeshGeometries(object);
        disposeLandmarkMaterials();
      },
    };
  },
}));

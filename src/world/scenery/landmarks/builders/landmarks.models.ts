import { Group, Mesh, MeshStandardMaterial, PlaneGeometry } from "three";
import type { Model } from "../../../../../tests/tools/models";
import { buildWorldLayout } from "../../../landscape/worldLayout";
import type { HeightAt } from "../../../landscape/buildSite";
import { disposeGeometries } from "../../../mesh/disposeGeometries";
import type { WorldLayout } from "../../../records";
import { routeEntryById } from "../../../routes/catalog";
import { landmarkNight } from "../buildLandmarkGroup";
import { disposeLandmarkMaterials, prepareLandmarkMaterials, setLandmarkNight } from "../kit/landmarkMaterials";
import { layStonePhotos } from "../../stone/stonePhotos";
import type { RouteLandmarkKind } from "../siting/placedLandmark";
import { routeLandmarks } from "../siting/routeLandmarks";
import { buildLandmark } from "./buildLandmark";
import type { LandmarkLevel } from "./landmarkBuilder";
import { groundOf } from "./landmarkGround";

/** Route on which each kind is shown, as it stands in a ride. */
const routes = {
  burg: "rebenhang",
  steinbruecke: "rebenhang",
  wehr: "buchenhoehen",
  leuchtturm: "klippenkueste",
  hafenmole: "klippenkueste",
  holzkirche: "raureif",
  eisstockbahn: "raureif",
  fischerhafen: "spiegelsee",
  felsbogen: "rotfels",
  aussichtspunkt: "rotfels",
  marktplatz: "weitblick",
  windmuehle: "weitblick",
  tunnelportal: "falkenjoch-runde",
  lawinengalerie: "falkenjoch-runde",
  passschild: "falkenjoch-runde",
  steinkreuz: "falkenjoch-runde",
  stuetzmauer: "falkenjoch-runde",
} satisfies Record<RouteLandmarkKind, string>;
const worlds = new Map<string, WorldLayout>();

function worldOf(kind: RouteLandmarkKind): WorldLayout {
  const id = routes[kind];
  const known = worlds.get(id);
  if (known) return known;
  const world = buildWorldLayout(routeEntryById(id)!);
  worlds.set(id, world);
  return world;
}

const hillPieces = 40;

/** The piece of land that a landmark stands on, as high as it is there. */
function hillBelow(groundAt: HeightAt, hillM: number): Mesh {
  const geometry = new PlaneGeometry(hillM, hillM, hillPieces, hillPieces).rotateX(-Math.PI / 2);
  const { position } = geometry.attributes;
  for (let i = 0; i < position.count; i++) position.setY(i, groundAt(position.getX(i), position.getZ(i)));
  geometry.computeVertexNormals();
  geometry.computeBoundingBox();
  return Object.assign(new Mesh(geometry, new MeshStandardMaterial({ color: 0x5c7038, roughness: 1 })), {
    receiveShadow: true,
  });
}

export default (Object.keys(routes) as RouteLandmarkKind[]).map((kind): Model => ({
  name: `landmark-${kind}`,
  levels: ["high", "low"],
  momentsS: kind === "windmuehle" || kind === "leuchtturm" ? [0, 1, 2] : undefined,
  theme: routeEntryById(routes[kind])!.theme,
  *build({ daylight, photos }, level) {
    const world = worldOf(kind);
    const placement = routeLandmarks(world.def.id, world).find((landmark) => landmark.kind === kind)!;
    layStonePhotos(photos);
    const samples = yield* prepareLandmarkMaterials();
    setLandmarkNight(landmarkNight(daylight()));
    const groundAt = groundOf(placement, (x, z) => world.grid.heightAt(x, z));
    const landmark = yield* buildLandmark({ placement, level: level as LandmarkLevel, groundAt });
    const hill = hillBelow(groundAt, placement.r > 0 && placement.r < 8 ? 20 : 80);
    const group = new Group().add(landmark, hill);
    // Lifts the hill above the studio's own ground.
    group.position.y = -hill.geometry.boundingBox!.min.y;
    group.updateMatrixWorld(true);
    return {
      group,
      update: (timeS) => {
        landmark.userData.tick?.(timeS);
      },
      dispose() {
        for (const object of [group, samples]) disposeGeometries(object);
        (hill.material as MeshStandardMaterial).dispose();
        disposeLandmarkMaterials();
      },
    };
  },
}));

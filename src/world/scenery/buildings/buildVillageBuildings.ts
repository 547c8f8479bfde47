import { Group, type Material, Matrix4, Mesh } from "three";
import { Disposer } from "../../../core/disposer";
import type { Steps } from "../../../core/steps";
import type { HeightAt, SectionPiece } from "../../landscape/buildSite";
import type { Point } from "../../mesh/polygons";
import type { VillageHouse } from "../../records";
import { seededRandom } from "../../space/random";
import { placeMatrix } from "../placement/placed";
import { sightBoxes } from "../placement/sightBoxes";
import type { BuildingKit } from "./buildingKit";
import type { Facets } from "./facets";
import { addHouse, HouseParts } from "./houseParts";
import { houseStand } from "./houseStand";

/** The houses of a section's villages that have no model, in a few meshes. */
export function* buildVillageBuildings(
  kit: BuildingKit, houses: readonly VillageHouse[], seed: number, groundAt: HeightAt, faceRoad: (x: number, z: number) => number,
): Steps<SectionPiece | null> {
  if (houses.length === 0) return null;
  const group = new Group();
  group.name = "buildings";
  group.position.set(houses[0].x, houses[0].y, houses[0].z);
  const origin = group.position.toArray() as Point;
  const random = seededRandom(seed + 77);
  const parts = new HouseParts();
  const stands = [];
  for (const house of houses) {
    const stand = houseStand(house, groundAt, faceRoad);
    addHouse(parts, house, stand, origin, random, groundAt);
    const place = placeMatrix(new Matrix4(), { name: "", x: house.x, z: house.z, y: stand.y, yaw: stand.yaw, scale: 1 }, group.position);
    stands.push({ place, size: { x: house.w, y: house.h + house.w / 2, z: house.d } });
    yield;
  }
  const owned = new Disposer();
  let isDone = false;
  try {
    const add = (facets: Facets, material: Material, castShadow: boolean) => {
      if (facets.isEmpty) return;
      const mesh = new Mesh(owned.own(facets.geometry()), material);
      Object.assign(mesh, { castShadow, receiveShadow: true, matrixAutoUpdate: false });
      group.add(mesh);
    };
    add(parts.walls, kit.walls, true);
    yield;
    add(parts.roofs, kit.roofs, true);
    yield;
    add(parts.panes, kit.panes, false);
    add(parts.litPanes, kit.litPanes, false);
    yield;
    add(parts.trim, kit.trim, false);
    const sight = sightBoxes(stands);
    group.userData.sight = sight && owned.own(sight);
    isDone = true;
  } finally {
    if (!isDone) owned.dispose();
  }
  return { group, dispose: () => owned.dispose() };
}

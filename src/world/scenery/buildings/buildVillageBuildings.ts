import { Group, type Material, Matrix4, Mesh } from "three";
import { Disposer } from "../../../core/disposer";
import type { Steps } from "../../../core/steps";
import type { HeightAt, SectionPiece } from "../../landscape/buildSite";
import type { PropSpot, VillageHouse } from "../../records";
import { hash3, seededRandom } from "../../space/random";
import { placeMatrix } from "../placement/placed";
import { sightBoxes } from "../placement/sightBoxes";
import type { BuildingKit } from "./buildingKit";
import type { Facets } from "./facets";
import { addBelfry } from "./belfry";
import { buildHouse } from "./buildHouse";
import { HouseParts } from "./houseParts";
import { type HousePlan, planHouse } from "./housePlan";
import { houseStand } from "./houseStand";
import { addBoats, addTurbines } from "./turbines";

/** What the program builds itself beside a section. */
export interface BuiltThings {
  houses: readonly VillageHouse[];
  /** Which of `houses` are schools. */
  schools?: readonly VillageHouse[];
  windmills: readonly PropSpot[];
  boats: readonly PropSpot[];
}

/** Builds houses in a few meshes, wind turbines that turn and boats that drift. Returns null without any. */
export function* buildVillageBuildings(
  kit: BuildingKit,
  { houses, schools = [], windmills, boats }: BuiltThings,
  seed: number,
  groundAt: HeightAt,
  faceRoad: (x: number, z: number) => number,
): Steps<SectionPiece | null> {
  const first = [...houses, ...windmills, ...boats].at(0);
  if (!first) return null;
  const group = new Group();
  group.name = "buildings";
  group.position.set(first.x, first.y, first.z);
  const owned = new Disposer();
  const random = seededRandom(seed + 77);
  let isDone = false;
  try {
    if (houses.length > 0) yield* addHouses(group, owned, kit, houses, schools, random, groundAt, faceRoad);
    const movers = [
      ...(windmills.length > 0 ? [addTurbines(group, owned, kit, windmills, random)] : []),
      ...(boats.length > 0 ? [addBoats(group, owned, kit, boats)] : []),
    ];
    isDone = true;
    return {
      group,
      ...(movers.length > 0 && {
        update: (timeS: number) => {
          for (let i = 0; i < movers.length; i++) movers[i](timeS);
        },
      }),
      dispose: () => owned.dispose(),
    };
  } finally {
    if (!isDone) owned.dispose();
  }
}

/** Metres up to which two houses are seen together: side by side, or across the street from each other. */
const inViewM = 36;

function* addHouses(
  group: Group,
  owned: Disposer,
  kit: BuildingKit,
  houses: readonly VillageHouse[],
  schools: readonly VillageHouse[],
  random: () => number,
  groundAt: HeightAt,
  faceRoad: (x: number, z: number) => number,
): Steps {
  const origin = group.position;
  const parts = new HouseParts();
  const stands = [];
  const plans: HousePlan[] = [];
  for (const house of houses) {
    const stand = houseStand(house, groundAt, faceRoad);
    const worn = plans
      .filter(({ house: { x, z } }) => Math.hypot(x - house.x, z - house.z) < inViewM)
      .map(({ colour }) => colour);
    const isSchool = schools.includes(house);
    const plan = planHouse(
      house,
      kit.dress,
      (salt) => hash3(Math.round(house.x), Math.round(house.z), salt),
      random,
      worn,
      isSchool,
    );
    plans.push(plan);
    const frame = { x: house.x - origin.x, y: stand.y - origin.y, z: house.z - origin.z, yaw: stand.yaw };
    buildHouse(
      parts,
      plan,
      frame,
      stand.y - stand.lowest,
      ({ x, z }) => groundAt(x + origin.x, z + origin.z) - stand.y,
      faceRoad(house.x, house.z),
      kit,
    );
    if (isSchool) addBelfry(parts, frame, plan);
    const place = placeMatrix(
      new Matrix4(),
      { name: "", x: house.x, z: house.z, y: stand.y, yaw: stand.yaw, scale: 1 },
      group.position,
    );
    stands.push({ place, size: { x: house.w, y: house.h + house.w / 2, z: house.d } });
    yield;
  }
  // Plain shape with which the camera tests whether houses hide the rider, instead of all meshes in the group.
  const village = new Group();
  const sight = sightBoxes(stands);
  village.userData.sight = sight && owned.own(sight);
  group.add(village);
  // Panes get no shadow: glass mirrors the same sky in the shade.
  const meshes: [Facets, Material, castShadow: boolean, receiveShadow: boolean][] = [
    [parts.walls, kit.walls, true, true],
    [parts.roofs, kit.roofs, true, true],
    [parts.panes, kit.panes, false, false],
    [parts.litPanes, kit.litPanes, false, false],
    [parts.trim, kit.trim, false, true],
  ];
  for (const [facets, material, castShadow, receiveShadow] of meshes) {
    if (facets.isEmpty) continue;
    const mesh = new Mesh(owned.own(facets.geometry()), material);
    village.add(Object.assign(mesh, { castShadow, receiveShadow, matrixAutoUpdate: false }));
    yield;
  }
}

import { Group, type InstancedMesh, LOD, type Object3D } from "three";
import type { Steps } from "../../../../core/steps";
import type { Point } from "../../../mesh/polygons";
import { AtlasMeshBuilder } from "../../mesh/atlasMeshBuilder";
import { builderMesh } from "../../mesh/atlasMeshes";
import { clothesTint, onlyNear, placedInstances, treeTint, white } from "../../placements";
import type { StreetLights } from "../../glow/streetGlow";
import type { CityExtrasContext } from "../../records";
import { concreteMuseum, platform, platformRiseM, type PlazaFrame, plazaToWorld } from "../../sites/plaza";
import { oldLampLight } from "../../street/props/lamps";
import {
  bannerColours,
  flowerBed,
  museumBanner,
  plazaBench,
  plazaBollard,
  plazaFountain,
  plazaTreePit,
} from "./furniture";
import { sawtoothMuseum, skylightMuseum } from "./museums";
import {
  forecourt,
  type GroundBelow,
  plazaEdgeWall,
  plazaPavingFaces,
  platformSteps,
  rearStair,
  riverParapet,
  roadCorner,
} from "./paving";
import { plazaPits, type PlazaPlaces, plazaPlaces } from "./plazaPlaces";

/** Distance in metres from which benches and people are too small to be seen. */
const farM = 380;
/**
 * Rows of light, in metres: how far each lies outside the platform's edge, negative for inside, and how far apart its
 * lights are.
 */
const floodlitRows = [
  [-6, 4],
  [0, 4],
  [6, 4],
  [12, 5],
  [18, 6],
  [24, 7],
] as const;

/** The square around the cathedral with its steps, museums, trees and people. */
export function* buildPlaza(context: CityExtrasContext, frame: PlazaFrame): Steps {
  const { w, kit, group, heightAt, disposables } = context;
  const isLow = kit.isPlain;
  const cathedral = group.getObjectByName("city-dom");
  if (cathedral) cathedral.position.y = frame.y + platformRiseM - 0.02;

  const square = Object.assign(new Group(), { name: "city-domumfeld" });
  const [near, far] = [new Group(), new Group()];
  const addBuilt = (parent: Object3D, name: string, builder: AtlasMeshBuilder) => {
    const mesh = builderMesh(name, builder);
    if (!mesh) return;
    mesh.userData.sight = null;
    parent.add(mesh);
    disposables.push(mesh.geometry);
  };
  const addMany = (parent: Object3D, mesh: InstancedMesh) => {
    parent.add(Object.assign(mesh, { castShadow: true, receiveShadow: true }));
    disposables.push(mesh);
    return mesh;
  };
  const places = plazaPlaces(w, frame, heightAt);
  addBuilt(square, "city-domumfeld-platz", yield* layPaving(context, frame));
  disposables.push({ dispose: kit.streetGlow.add({ lamps: [], shops: floodlitPaving(frame) }) });
  yield;
  const { lamps, trees, people } = places;
  const [middleX, middleZ] = plazaToWorld(frame, -60, 90);
  const centre: Point = [middleX, frame.y, middleZ];
  const lanterns = addMany(square, placedInstances(kit.oldLamp, kit.plain, lamps, "city-domumfeld-laternen", white));
  Object.assign(lanterns.userData, oldLampLight, { sight: null });
  square.add(onlyNear(lanterns));
  yield;
  if (!isLow) addBuilt(near, "city-domumfeld-moebel", yield* furnitureOf(context, frame, places, centre));
  yield;
  const isShown = () => near.visible && group.visible && group.parent !== null;
  const nearTrees = addMany(
    near,
    placedInstances(kit.nearTree, kit.plain, trees, "city-domumfeld-baeume", treeTint, centre),
  );
  kit.trackTree(nearTrees);
  disposables.push(
    {
      dispose: () => {
        kit.untrackTree(nearTrees);
      },
    },
    { dispose: kit.near.add("tree", nearTrees, trees, centre, isShown) },
  );
  addMany(far, kit.farTrees(trees, "city-domumfeld-baeume-fern", centre));
  if (!isLow) {
    const standing = addMany(
      near,
      placedInstances(kit.person, kit.tint, people, "city-domumfeld-menschen", clothesTint, centre),
    );
    standing.userData.sight = null;
    disposables.push({ dispose: kit.near.add("person", standing, people, centre, isShown) });
  }

  const lod = Object.assign(new LOD(), { name: "city-domumfeld-klein" });
  lod.position.set(...centre);
  lod.addLevel(near, 0).addLevel(far, farM);
  group.add(square.add(lod));
}

/** The cathedral's floodlights also shine on the paving before its walls. */
function floodlitPaving(frame: PlazaFrame): StreetLights["shops"] {
  return floodlitRows.flatMap(([outM, apartM]) => {
    const [x0, x1] = [platform.along[0] - outM, platform.along[1] + outM];
    const [z0, z1] = [platform.across[0] - outM, platform.across[1] + outM];
    const spots: [along: number, across: number][] = [];
    for (let along = x0; along <= x1; along += apartM) spots.push([along, z0], [along, z1]);
    for (let across = z0; across <= z1; across += apartM) spots.push([x0, across], [x1, across]);
    return spots.map(([along, across]) => {
      const [x, z] = plazaToWorld(frame, along, across + frame.lat);
      return { x, y: frame.y + (outM > 0 ? 0 : platformRiseM), z };
    });
  });
}

function* layPaving({ w, heightAt, late }: CityExtrasContext, frame: PlazaFrame): Steps<AtlasMeshBuilder> {
  const { x, y, z, lat } = frame;
  const yaw = yawOf(frame);
  const groundAt: GroundBelow = (along, across) => heightAt(...plazaToWorld(frame, along, across)) - y;
  const below: GroundBelow = (along, across) => Math.min(-0.3, groundAt(along, across) - 0.4);
  const b = new AtlasMeshBuilder(7903, 0.02).frame(x, y, z, yaw);
  plazaPavingFaces(b, lat);
  for (const { along, y: aboveM, across } of plazaPits(w, frame)) plazaTreePit(b, along, aboveM, across);
  platformSteps(b, lat);
  if (late()) yield;
  plazaEdgeWall(b, below);
  riverParapet(b);
  rearStair(b, below);
  if (late()) yield;
  sawtoothMuseum(b, below);
  forecourt(b, w, frame, groundAt);
  skylightMuseum(b.frame(x, y + museumFloor(groundAt), z, yaw));
  if (late()) yield;
  roadCorner(b.frame(x, y, z, yaw), w, frame, below);
  if (late()) yield;
  return b;
}

function* furnitureOf(
  { late }: CityExtrasContext,
  frame: PlazaFrame,
  { benches, bollards, beds, banners, fountains }: PlazaPlaces,
  [cx, , cz]: Point,
): Steps<AtlasMeshBuilder> {
  const b = new AtlasMeshBuilder(7904, 0.04);
  const yaw = yawOf(frame);
  for (const bench of benches) {
    const [x, z] = plazaToWorld(frame, bench.along, bench.across);
    plazaBench(b.frame(x - cx, 0, z - cz, yaw + bench.yaw));
  }
  b.frame(frame.x - cx, 0, frame.z - cz, yaw);
  for (const spot of bollards) plazaBollard(b, ...spot);
  for (const [i, spot] of beds.entries()) {
    flowerBed(b, ...spot, i);
    if (late()) yield;
  }
  for (const spot of fountains) plazaFountain(b, ...spot);
  for (const [i, spot] of banners.entries()) museumBanner(b, ...spot, bannerColours[i % bannerColours.length]);
  return b;
}

/** Rotation that turns the x axis along the route. */
const yawOf = ({ ux, uz }: PlazaFrame): number => -Math.atan2(uz, ux);

/** Height of the concrete museum's floor above the square: just below the lowest ground under the building. */
function museumFloor(groundAt: GroundBelow): number {
  const {
    along: [x0, x1],
    across: [z0, z1],
  } = concreteMuseum;
  const spots = [
    [(x0 + x1) / 2, (z0 + z1) / 2],
    [x0, z0],
    [x1, z0],
    [x0, z1],
    [x1, z1],
  ];
  return Math.min(...spots.map(([along, across]) => groundAt(along, across))) - 0.1;
}

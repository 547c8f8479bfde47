import { type BufferGeometry, Group, type InstancedMesh, LOD, type Material, Object3D } from "three";
import type { Steps } from "../../../../core/steps";
import { currentQuality } from "../../../quality/preset";
import { AtlasMeshBuilder } from "../../mesh/atlasMeshBuilder";
import { builderMesh } from "../../mesh/atlasMeshes";
import { type InstancePlacement, placedInstances, treeTint, white } from "../../placements";
import type { CityExtrasContext } from "../../records";
import { concreteMuseum, platformRiseM, type PlazaFrame, plazaToWorld } from "../../sites/plaza";
import { oldLampHead } from "../../street/props/lamps";
import { plazaBench, plazaBollard } from "./furniture";
import { sawtoothMuseum, skylightMuseum } from "./museums";
import { forecourt, type GroundBelow, plazaEdgeWall, plazaPavingFaces, platformSteps, rearStair } from "./paving";
import { plazaPlaces } from "./plazaPlaces";

/** From there on, nobody sees benches and people. */
const farM = 380;

/** The square around the cathedral with its steps, museums, trees and people. */
export function* buildPlaza(context: CityExtrasContext, frame: PlazaFrame): Steps {
  const { w, kit, group, heightAt, disposables, late } = context;
  const isLow = currentQuality().tier === "low";
  const { x, y, z, lat } = frame;
  const yaw = -Math.atan2(frame.uz, frame.ux);
  const cathedral = group.getObjectByName("city-dom");
  if (cathedral) cathedral.position.y = y + platformRiseM - 0.02;

  const groundAt: GroundBelow = (along, across) => heightAt(...plazaToWorld(frame, along, across)) - y;
  const below: GroundBelow = (along, across) => Math.min(-0.3, groundAt(along, across) - 0.4);
  const paving = new AtlasMeshBuilder(7903).frame(x, y, z, yaw);
  plazaPavingFaces(paving, lat);
  platformSteps(paving, lat);
  if (late()) yield;
  plazaEdgeWall(paving, below);
  rearStair(paving, below);
  if (late()) yield;
  sawtoothMuseum(paving, below);
  forecourt(paving, w, frame, groundAt);
  paving.frame(x, y + museumFloor(groundAt), z, yaw);
  skylightMuseum(paving);
  if (late()) yield;

  const places = plazaPlaces(w, frame, heightAt);
  const furniture = new AtlasMeshBuilder(7904);
  if (!isLow) {
    for (const bench of places.benches) {
      const [bx, bz] = plazaToWorld(frame, bench.along, bench.across);
      plazaBench(furniture.frame(bx, y, bz, yaw + bench.yaw));
    }
    furniture.frame(x, y, z, yaw);
    for (const spot of places.bollards) plazaBollard(furniture, ...spot);
  }
  if (late()) yield;

  const square = Object.assign(new Group(), { name: "city-domumfeld" });
  const [near, far] = [new Group(), new Group()];
  const addBuilt = (parent: Object3D, name: string, builder: AtlasMeshBuilder) => {
    const mesh = builderMesh(name, builder);
    if (!mesh) return;
    mesh.userData.sight = null;
    parent.add(mesh);
    disposables.push(mesh.geometry);
  };
  const addMany = (
    parent: Object3D, name: string, geometry: BufferGeometry, material: Material, list: readonly InstancePlacement[], colourOf: Parameters<typeof placedInstances>[4],
  ): InstancedMesh | undefined => {
    if (list.length === 0) return undefined;
    const mesh = Object.assign(placedInstances(geometry, material, list, name, colourOf), { castShadow: true, receiveShadow: true });
    parent.add(mesh);
    disposables.push(mesh);
    return mesh;
  };
  addBuilt(square, "city-domumfeld-platz", paving);
  yield;
  const lamps = addMany(square, "city-domumfeld-laternen", kit.oldLamp, kit.plain, places.lamps, white);
  if (lamps) Object.assign(lamps.userData, { lampHead: oldLampHead, sight: null });
  yield;
  addBuilt(near, "city-domumfeld-moebel", furniture);
  const trees = addMany(near, "city-domumfeld-baeume", kit.nearTree, kit.plain, places.trees, treeTint);
  if (trees) {
    kit.trackTree(trees);
    disposables.push({ dispose: () => { kit.untrackTree(trees); } });
  }
  addMany(far, "city-domumfeld-baeume-fern", kit.treeFar, kit.plain, places.trees, treeTint);
  const people = isLow ? undefined : addMany(near, "city-domumfeld-menschen", kit.person, kit.tint, places.people, (out, { c }) => out.setHex(c));
  if (people) people.userData.sight = null;

  // Its distances count from the middle of the square, not of the world.
  const lod = Object.assign(new LOD(), { name: "city-domumfeld-klein" });
  const [middleX, middleZ] = plazaToWorld(frame, -60, 90);
  lod.position.set(middleX, y, middleZ);
  for (const level of [near, far]) level.position.copy(lod.position).negate();
  lod.addLevel(near, 0).addLevel(far, farM);
  group.add(square.add(lod));
}

/** The concrete museum stands on the lowest ground below it. */
function museumFloor(groundAt: GroundBelow): number {
  const { along: [x0, x1], across: [z0, z1] } = concreteMuseum;
  const spots = [[(x0 + x1) / 2, (z0 + z1) / 2], [x0, z0], [x1, z0], [x0, z1], [x1, z1]];
  return Math.min(...spots.map(([along, across]) => groundAt(along, across))) - 0.1;
}

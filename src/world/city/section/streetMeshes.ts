import { Group, LOD, Mesh } from "three";
import type { Steps } from "../../../core/steps";
import type { Point } from "../../mesh/polygons";
import { standStill } from "../../mesh/standStill";
import type { LampData } from "../../nature/lamps/lampSpots";
import { chunkCrowdSource, chunkMovers } from "../crowd/chunkPeople";
import { clothesTint, type InstancePlacement, onlyNear, placedInstances, treeTint, white } from "../placements";
import type { CityExtrasContext } from "../records";
import type { CityDetailChunk, CityDetailChunks } from "../street/cityDetailChunks";
import { oldLampLight, streetLampLight } from "../street/props/lamps";
import type { StreetLifeOut } from "../street/streetLifeContext";

/** Distance beyond which a piece of street shows nothing but its trees. */
const farM = 300;

/** Radius in which a tree darkens the ground around it. */
const treeShadeM = 3.2;
/** Radius in which a trunk darkens the ground, used where the sun's shadow of the whole tree is drawn anyway. */
const trunkShadeM = 1.1;
const personShadeM = 0.45;
const lampShadeM = 0.6;

/** Adds each tree to the piece of street whose middle is nearest. */
export function placeTrees(trees: readonly InstancePlacement[], { list }: CityDetailChunks): void {
  for (const tree of trees) {
    const awayOf = ({ cx, cz }: CityDetailChunk) => (cx - tree.x) ** 2 + (cz - tree.z) ** 2;
    list.reduce((best, chunk) => (awayOf(chunk) < awayOf(best) ? chunk : best)).trees.push(tree);
  }
}

export function placeLamps({ kit, group, disposables }: CityExtrasContext, { lamps, oldLamps }: StreetLifeOut): void {
  const add = (name: string, geometry: typeof kit.lamp, list: readonly InstancePlacement[], light: LampData) => {
    if (list.length === 0) return;
    const mesh = placedInstances(geometry, kit.plain, list, name, white);
    Object.assign(mesh.userData, light, { sight: null });
    group.add(onlyNear(Object.assign(mesh, { castShadow: true, receiveShadow: true })));
    disposables.push(mesh, {
      dispose: kit.menge.shade(list, lampShadeM, () => group.visible && group.parent !== null),
    });
  };
  add("city-laternen", kit.lamp, lamps, streetLampLight);
  add("city-laternen-alt", kit.oldLamp, oldLamps, oldLampLight);
}

/**
 * Builds small things, trees and people in pieces that are hidden when they are far away. When all pieces are far,
 * their trees are drawn as one mesh.
 */
export function* buildChunks(context: CityExtrasContext, { list }: CityDetailChunks): Steps {
  const { kit, group, disposables, late } = context;
  const pieces = new Group();
  for (const chunk of list) {
    const lod = yield* buildChunk(context, chunk, pieces);
    if (lod) pieces.add(lod);
    if (late()) yield;
  }
  const { cx, cy, cz } = list[Math.floor(list.length / 2)];
  pieces.position.set(-cx, -cy, -cz);
  const far = new Group();
  const trees = list.flatMap((chunk) => chunk.trees);
  if (trees.length > 0) {
    const mesh = kit.farTrees(trees, "city-baeume-fern", [cx, cy, cz]);
    mesh.userData.sight = null;
    far.add(mesh);
    disposables.push(mesh);
  }
  const reachM = Math.max(...list.map((chunk) => Math.hypot(chunk.cx - cx, chunk.cy - cy, chunk.cz - cz)));
  const lod = Object.assign(new LOD(), { name: "city-strassen" });
  lod.position.set(cx, cy, cz);
  standStill(lod.addLevel(pieces, 0).addLevel(far, reachM + farM));
  group.add(lod);
}

/** Builds one piece of street; undefined if it is empty. `pieces` is the group that it will be part of. */
function* buildChunk(context: CityExtrasContext, chunk: CityDetailChunk, pieces: Group): Steps<LOD | undefined> {
  const { kit, group, disposables } = context;
  const centre: Point = [chunk.cx, chunk.cy, chunk.cz];
  const near = new Group();
  const isShown = () => near.visible && pieces.visible && group.visible && group.parent !== null;
  const far = new Group();
  addTrees(context, chunk.trees, centre, near, far, isShown);
  disposables.push({ dispose: kit.menge.shade(chunk.feet, 1, isShown) });
  if (!chunk.detail.empty) {
    const geometry = yield* chunk.detail.geometrySteps(true, centre);
    disposables.push(geometry);
    const mesh = Object.assign(new Mesh(geometry, kit.facade), { name: "city-detail", receiveShadow: true });
    mesh.userData.sight = null;
    near.add(mesh);
  }
  if (chunk.flags.length > 0) {
    const flags = placedInstances(kit.flag, kit.flagMat, chunk.flags, "city-fahnen", white, centre);
    near.add(flags);
    disposables.push(flags);
    flags.frustumCulled = false;
    flags.userData.sight = null;
  }
  addPeople(context, chunk, centre, near, isShown);
  if (near.children.length === 0) return undefined;
  const lod = Object.assign(new LOD(), { name: "city-viertel" });
  lod.position.set(...centre);
  return lod.addLevel(near, 0).addLevel(far, farM);
}

/** Adds trees with all their leaves near the camera, and with simple crowns from afar. */
function addTrees(
  { kit, disposables }: CityExtrasContext,
  trees: readonly InstancePlacement[],
  centre: Point,
  near: Group,
  far: Group,
  isShown: () => boolean,
): void {
  if (trees.length === 0) return;
  const nearTrees = placedInstances(kit.nearTree, kit.plain, trees, "city-baeume", treeTint, centre);
  const farTrees = kit.farTrees(trees, "city-baeume-fern", centre);
  near.add(Object.assign(nearTrees, { castShadow: true, receiveShadow: true }));
  far.add(farTrees);
  kit.trackTree(nearTrees);
  const release = kit.near.add("tree", nearTrees, trees, centre, isShown);
  disposables.push({
    dispose: kit.menge.shade(trees, kit.site.preset.shadowMapSize > 0 ? trunkShadeM : treeShadeM, isShown),
  });
  disposables.push(nearTrees, farTrees, { dispose: release }, { dispose: () => kit.untrackTree(nearTrees) });
}

function addPeople(
  { w, kit, disposables }: CityExtrasContext,
  chunk: CityDetailChunk,
  centre: Point,
  near: Group,
  isShown: () => boolean,
): void {
  const movers = chunkMovers(w, chunk, kit.menge.aktuelleStufe.anteil);
  const meshes = (
    [
      ["city-menschen", "person", chunk.stand, 0],
      ["city-mantel", "coat", chunk.coat, 1],
      ["city-sitzend", "sitter", chunk.sit, undefined],
    ] as const
  ).map(([name, form, still, number]) => {
    const moving = movers.filter(({ mesh }) => mesh === number);
    const all = [...still, ...moving.map(({ inst }) => inst)];
    if (all.length === 0) return undefined;
    const mesh = placedInstances(kit[form], kit.tint, all, name, clothesTint, centre);
    mesh.userData.sight = null;
    mesh.receiveShadow = true;
    moving.forEach((mover, i) => {
      mover.idx = still.length + i;
    });
    if (moving.length > 0)
      mesh.boundingSphere!.radius += Math.max(0, ...moving.map(({ walker }) => walker?.range ?? 0)) / 2 + 2;
    near.add(mesh);
    disposables.push(
      mesh,
      { dispose: kit.near.add(form, mesh, still, centre, isShown) },
      { dispose: kit.menge.shade(still, personShadeM, isShown) },
    );
    return mesh;
  });
  if (movers.length === 0) return;
  const source = chunkCrowdSource(w, movers, meshes, centre, isShown);
  kit.menge.add(source);
  disposables.push({ dispose: () => kit.menge.remove(source) });
}

import { type BufferGeometry, Matrix4, Mesh, type Object3D } from "three";
import type { Steps } from "../../../core/steps";
import { isLamp } from "../placement/isLamp";
import { type Placed, placeMatrix } from "../placement/placed";
import { sightBoxes } from "../placement/sightBoxes";
import type { DecorKit } from "./decorKit";
import type { EggSink } from "./eggSink";
import { type Copy, mergedPlaces } from "./mergedPlaces";

/**
 * Up to this many copies of a model are merged with a section's other things. More of them, lamps and, where there are
 * shadows, slatted things are drawn as one instanced mesh.
 */
const maxMergedCopies = 3;
/**
 * Side of the squares within which things are merged: a kilometre in one piece would never leave the picture, nor any
 * shadow map.
 */
const pieceM = 250;
const shadowless: readonly string[] = ["wood_log", "fence_rail"];
/**
 * Models whose bars are thinner than a pixel of a shadow map that has to reach far: nobody would see their shadow
 * there.
 */
const barred = /^pr_barrier_crowd$|fence|zaun/;
/**
 * Models with gaps between their boards, as narrow as a pixel of the shadow map. Instanced meshes close these gaps in
 * the map: otherwise, the shadow would look like a sieve.
 */
const slatted = /bench|_bank_/;

/** Makes a few meshes of all that was placed and of the sink's shapes, and adds them to the sink's group. */
export function* buildDecorMeshes(kit: DecorKit, placed: readonly Placed[], sink: EggSink): Steps {
  const {
    group,
    group: { position: origin },
    owned,
  } = sink;
  const castsShadow = ({ name, isFar }: Placed) =>
    !shadowless.includes(name) && ((kit.site.preset.shadowFarSize > 0 && !isFar) || !barred.test(name));
  const byName = new Map<string, Placed[]>();
  for (const thing of placed) {
    const key = `${thing.name} ${castsShadow(thing)}`;
    const isNew = !byName.has(key);
    if (!kit.geometry(thing.name)) continue;
    listOf(byName, key).push(thing);
    // A pause, as the shape may just have been made.
    if (isNew) yield;
  }
  const pieces = new Map<string, Copy[]>();
  const clear = { glass: [] as Copy[], foil: [] as Copy[] };
  for (const places of byName.values()) {
    const [{ name }] = places;
    const geometry = kit.geometry(name)!;
    const seenThrough = kit.clear(name);
    const matrices = places.map((place) => placeMatrix(new Matrix4(), place, origin));
    if (seenThrough)
      clear[seenThrough.kind].push(...matrices.map((place) => ({ geometry: seenThrough.geometry, place })));
    // Lamps keep a mesh of their own, by whose name their light is found.
    if (places.length > maxMergedCopies || isLamp(name) || (kit.site.preset.shadowMapSize > 0 && slatted.test(name))) {
      const mesh = owned.own(kit.many(geometry, places.length));
      matrices.forEach((place, i) => {
        mesh.setMatrixAt(i, place);
      });
      mesh.computeBoundingSphere();
      add(group, mesh, name, castsShadow(places[0]));
    } else {
      places.forEach(({ x, z }, i) => {
        listOf(pieces, `${Math.floor(x / pieceM)},${Math.floor(z / pieceM)}`).push({ geometry, place: matrices[i] });
      });
    }
    yield;
  }
  for (const copies of pieces.values())
    add(group, new Mesh(owned.own(yield* mergedPlaces(copies)), kit.material), "decor-merged", true);
  for (const kind of ["glass", "foil"] as const) {
    if (clear[kind].length === 0) continue;
    const mesh = add(
      group,
      new Mesh(owned.own(yield* mergedPlaces(clear[kind])), kit.clearMaterials[kind]),
      `decor-${kind}`,
      false,
    );
    mesh.receiveShadow = false;
  }
  yield* addEggs("eggs", sink.still, kit.material, true);
  yield* addEggs("eggs-decal", sink.decal, kit.decalMaterial, false);
  const sight = sightBoxes(
    placed.flatMap((thing) => {
      const size = kit.size(thing.name);
      return size ? [{ place: placeMatrix(new Matrix4(), thing, origin), size }] : [];
    }),
  );
  group.userData.sight = sight && owned.own(sight);

  function* addEggs(name: string, shapes: BufferGeometry[], material: Mesh["material"], castsShadow: boolean): Steps {
    if (shapes.length === 0) return;
    const merged = owned.own(
      yield* mergedPlaces(
        shapes.map((geometry) => ({ geometry, place: new Matrix4() })),
        !castsShadow,
      ),
    );
    for (const shape of shapes) shape.dispose();
    shapes.length = 0;
    add(group, new Mesh(merged, material), name, castsShadow);
  }
}

function listOf<T>(lists: Map<string, T[]>, key: string): T[] {
  let list = lists.get(key);
  if (!list) lists.set(key, (list = []));
  return list;
}

function add<T extends Mesh>(group: Object3D, mesh: T, name: string, castsShadow: boolean): T {
  mesh.name = name;
  mesh.castShadow = castsShadow;
  mesh.receiveShadow = true;
  mesh.matrixAutoUpdate = false;
  group.add(mesh);
  return mesh;
}

import { InstancedMesh, Matrix4, type BufferGeometry, type Object3D, Vector3 } from "three";
import type { Triple } from "../../mesh/polygons";
import { lookupCatalogEntry } from "../../scenery/catalog/sceneryCatalog";
import { lampModelTable } from "./lampModelTable";

/** Depth above which a lamp's model has an arm towards +z. */
const armM = 0.9;
const armEndM = 0.25;

/**
 * The part of a lamp that shines: its middle, and half its size. With both y and z below zero, it is a lantern's glass
 * that is narrower at the top.
 */
export interface LampGlass {
  at: Readonly<Triple>;
  halfM: Readonly<Triple>;
}

/**
 * What an instanced mesh may hold in its `userData`: the place of the bulb in each of its lamps, and the glass that
 * hides it.
 */
export interface LampData {
  lampHead?: Readonly<Triple>;
  lampGlass?: LampGlass;
}

/** A lamp in the world: its head, where it stands, and the matrix that makes its glass of a cube with edges of 2 m. */
export interface LampSpot {
  head: Vector3;
  foot: Vector3;
  glass?: Matrix4;
}

/** Finds all street lamps below a group. */
export function lampSpots(group: Object3D): LampSpot[] {
  const spots: LampSpot[] = [];
  const place = new Matrix4();
  group.updateWorldMatrix(true, true);
  group.traverse((mesh) => {
    const head = mesh instanceof InstancedMesh ? headOf(mesh) : undefined;
    if (!head) return;
    const { count, matrixWorld, userData } = mesh as InstancedMesh;
    const { lampGlass } = userData as LampData;
    for (let i = 0; i < count; i++) {
      (mesh as InstancedMesh).getMatrixAt(i, place);
      place.premultiply(matrixWorld);
      spots.push({
        head: new Vector3(...head).applyMatrix4(place),
        foot: new Vector3().setFromMatrixPosition(place),
        glass: lampGlass && glassOf(lampGlass).premultiply(place),
      });
    }
  });
  return spots;
}

const glassOf = ({ at, halfM }: LampGlass) => new Matrix4().makeScale(...halfM).setPosition(...at);

/** Place of the bulb in a lamp's model; undefined for what is no lamp. */
function headOf({ name, geometry, userData }: InstancedMesh): Readonly<Triple> | undefined {
  const { lampHead } = userData as LampData;
  if (lampHead) return lampHead;
  const isKnown = Object.hasOwn(lampModelTable, name);
  if (!isKnown && lookupCatalogEntry(name)?.category !== "lamp") return undefined;
  return (isKnown ? lampModelTable[name] : null) ?? headInBox(geometry);
}

function headInBox(geometry: BufferGeometry): Readonly<Triple> | undefined {
  if (!geometry.boundingBox && geometry.hasAttribute("position")) geometry.computeBoundingBox();
  const box = geometry.boundingBox;
  if (!box || box.isEmpty()) return undefined;
  const { min, max } = box;
  return [
    (min.x + max.x) / 2,
    max.y - Math.min(0.35, 0.08 * (max.y - min.y)),
    max.z - min.z > armM ? max.z - armEndM : (min.z + max.z) / 2,
  ];
}

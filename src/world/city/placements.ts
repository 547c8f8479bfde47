import {
  type BufferGeometry,
  Color,
  Group,
  InstancedMesh,
  LOD,
  type Material,
  Matrix4,
  Quaternion,
  Vector3,
} from "three";
import type { Point } from "../mesh/polygons";
import { forInstances } from "./materials/forInstances";

/**
 * One of many that look alike: where it stands, how it is turned and how large it is. `c` is a colour, or a number by
 * which its colour is drawn.
 */
export interface InstancePlacement {
  x: number;
  y: number;
  z: number;
  yaw: number;
  s: number;
  c: number;
}
export type StandingPlace = Pick<InstancePlacement, "x" | "y" | "z" | "s">;

const place = new Vector3();
const turn = new Quaternion();
const size = new Vector3();
const upright = new Vector3(0, 1, 0);

/** Matrix of a placement, counted from a centre if one is given. */
export function placementMatrix(
  out: Matrix4,
  { x, y, z, yaw, s }: InstancePlacement,
  [cx, cy, cz]: Point = [0, 0, 0],
): Matrix4 {
  return out.compose(place.set(x - cx, y - cy, z - cz), turn.setFromAxisAngle(upright, yaw), size.setScalar(s));
}

/** Makes one mesh of all placements, colours included. */
export function placedInstances(
  geometry: BufferGeometry,
  material: Material,
  placements: readonly InstancePlacement[],
  name: string,
  colourOf: (out: Color, placement: InstancePlacement) => void,
  centre?: Point,
): InstancedMesh {
  const mesh = new InstancedMesh(geometry, forInstances(material), placements.length);
  mesh.name = name;
  const matrix = new Matrix4();
  const colour = new Color();
  placements.forEach((placement, i) => {
    mesh.setMatrixAt(i, placementMatrix(matrix, placement, centre));
    colourOf(colour, placement);
    mesh.setColorAt(i, colour);
  });
  mesh.computeBoundingSphere();
  return mesh;
}

/**
 * Hides a mesh of thin or small things once the nearest one is more than `seenFromM` away: it would be finer than a
 * pixel.
 */
export function onlyNear(mesh: InstancedMesh, seenFromM = 400): LOD {
  const { center, radius } = mesh.boundingSphere!;
  const lod = Object.assign(new LOD(), { name: mesh.name });
  lod.position.copy(center);
  mesh.position.sub(center);
  return lod.addLevel(mesh, 0).addLevel(new Group(), radius + seenFromM);
}

export const white = (out: Color): void => {
  out.setRGB(1, 1, 1);
};

/** No two trees of a row are equally green. */
export function treeTint(out: Color, { c }: Pick<InstancePlacement, "c">): void {
  const share = (c % 1000) / 1000;
  out.setRGB(0.86 + 0.22 * share, 0.9 + 0.12 * share, 0.8 + 0.2 * (1 - share));
}

export const clothesTint = (out: Color, { c }: Pick<InstancePlacement, "c">): void => {
  out.setHex(c);
};

import {
  BufferAttribute,
  type BufferGeometry,
  CylinderGeometry,
  Euler,
  type Material,
  Matrix4,
  Mesh,
  Quaternion,
  SphereGeometry,
  Vector3,
} from "three";
import { mergeGeometries } from "three/addons/utils/BufferGeometryUtils.js";
import { hexColour, type LinearColour, linearColour, mixColours } from "../../../core/colour";
import { deepWaterAt } from "../../landscape/groundUse";
import type { Point } from "../../mesh/polygons";
import type { EggContext, EggSpot } from "./egg";

/** 0xRRGGBB, or one for each place and normal. */
export type EggColour = number | ((x: number, y: number, z: number, nx: number, ny: number, nz: number) => number);

const upright = new Vector3(0, 1, 0);
const searchM = 80;
const stepM = 4;

/**
 * Moves a shape to its place and paints its vertices. Apart from colours, only positions and normals are left. The
 * given shape is used up.
 */
export function paintGeometry(shape: BufferGeometry, colour: EggColour, place?: Matrix4): BufferGeometry {
  const painted = shape.index ? shape.toNonIndexed() : shape;
  if (painted !== shape) shape.dispose();
  if (place) painted.applyMatrix4(place);
  if (!painted.hasAttribute("normal")) painted.computeVertexNormals();
  for (const name of Object.keys(painted.attributes))
    if (name !== "position" && name !== "normal") painted.deleteAttribute(name);
  const { position, normal } = painted.attributes;
  const colours = new Float32Array(3 * position.count);
  const lights = new Map<number, LinearColour>();
  for (let i = 0; i < position.count; i++) {
    const hex =
      typeof colour === "number"
        ? colour
        : colour(position.getX(i), position.getY(i), position.getZ(i), normal.getX(i), normal.getY(i), normal.getZ(i));
    let light = lights.get(hex);
    if (!light) lights.set(hex, (light = linearColour(hex)));
    colours.set(light, 3 * i);
  }
  return painted.setAttribute("color", new BufferAttribute(colours, 3));
}

/** One colour, and another where a shape faces down. */
export function shaded(colour: number, below: number, turnsAt = -0.3): EggColour {
  return (_x, _y, _z, _nx, ny) => (ny < turnsAt ? below : colour);
}

export function composeMatrix(
  x: number,
  y: number,
  z: number,
  rx = 0,
  ry = 0,
  rz = 0,
  sx = 1,
  sy = sx,
  sz = sx,
): Matrix4 {
  return new Matrix4().compose(
    new Vector3(x, y, z),
    new Quaternion().setFromEuler(new Euler(rx, ry, rz)),
    new Vector3(sx, sy, sz),
  );
}

/** A sphere, or an ellipsoid with a radius for each axis. */
export function ball(
  colour: EggColour,
  radius: number | Point,
  [x, y, z]: Point,
  [tilted, turned, tipped]: Point = [0, 0, 0],
  [around, up]: readonly [number, number] = [12, 8],
): BufferGeometry {
  const [sx, sy, sz] = typeof radius === "number" ? [radius, radius, radius] : radius;
  return paintGeometry(
    new SphereGeometry(1, around, up),
    colour,
    composeMatrix(x, y, z, tilted, turned, tipped, sx, sy, sz),
  );
}

export function mixColour(a: number, b: number, share: number): number {
  return hexColour(mixColours(linearColour(a), linearColour(b), share));
}

export function rodBetween(a: Point, b: Point, radius: number, colour: EggColour, sides = 6): BufferGeometry {
  const from = new Vector3(...a);
  const along = new Vector3(...b).sub(from);
  const length = along.length();
  const turn = new Quaternion().setFromUnitVectors(upright, along.clone().divideScalar(length));
  return paintGeometry(
    new CylinderGeometry(radius, radius, length, sides),
    colour,
    new Matrix4().compose(from.addScaledVector(along, 0.5), turn, new Vector3(1, 1, 1)),
  );
}

/** Merges parts into one shape, and uses them up. */
function mergeEggGeometry(parts: readonly BufferGeometry[]): BufferGeometry | undefined {
  const merged = parts.length > 0 ? (mergeGeometries([...parts]) as BufferGeometry | null) : null;
  for (const part of parts) part.dispose();
  merged?.computeBoundingSphere();
  return merged ?? undefined;
}

export interface EggFrame {
  place: Matrix4;
  world: (right: number, ahead: number) => [x: number, z: number];
}

/** Returns where a surprise's own x and z (its front) lie in the world. */
export function localFrame(x: number, y: number, z: number, yaw: number, scale = 1): EggFrame {
  const sin = Math.sin(yaw) * scale;
  const cos = Math.cos(yaw) * scale;
  return {
    place: composeMatrix(x, y, z, 0, yaw, 0, scale),
    world: (right, ahead) => [x + right * cos + ahead * sin, z - right * sin + ahead * cos],
  };
}

/** A place in the world, as the section's group counts it: for meshes that are added to it. */
export function inSection({ sink }: EggContext, x: number, y: number, z: number): Vector3 {
  return new Vector3(x, y, z).sub(sink.group.position);
}

/** Leaves painted shapes for the section's one mesh of all that stands still. */
export function addStill(
  { sink }: { sink: Pick<EggContext["sink"], "still" | "group"> },
  parts: readonly BufferGeometry[],
  { place }: EggFrame,
): void {
  const { x, y, z } = sink.group.position;
  const fromGroup = new Matrix4().makeTranslation(-x, -y, -z).multiply(place);
  for (const part of parts) sink.still.push(part.applyMatrix4(fromGroup));
}

/** One mesh of painted shapes, still to be placed and added to a group. */
export function makeEggMesh(
  { sink, kit }: EggContext,
  parts: readonly BufferGeometry[],
  name: string,
  material: Material = kit.material,
  shadows = true,
): Mesh | undefined {
  const merged = mergeEggGeometry(parts);
  if (!merged) return undefined;
  // The kit's materials read this attribute. 0 stands for no photo.
  merged.setAttribute("aSurf", new BufferAttribute(new Uint8Array(merged.attributes.position.count), 1));
  const mesh = new Mesh(sink.owned.own(merged), material);
  mesh.name = name;
  mesh.castShadow = shadows;
  mesh.receiveShadow = shadows;
  return mesh;
}

/** The nearest deep water behind a spot. */
export function findWaterSpot(
  { placer: { world } }: EggContext,
  { x, z, yaw }: EggSpot,
  r: number,
  depthM: number,
): { x: number; z: number; level: number } | undefined {
  for (let m = 0; m <= searchM; m += stepM) {
    const atX = x - Math.sin(yaw) * m;
    const atZ = z - Math.cos(yaw) * m;
    const level = deepWaterAt(world, atX, atZ, depthM, r);
    if (level !== undefined) return { x: atX, z: atZ, level };
  }
  return undefined;
}

/** Returns the same angle between half a turn to the left and half a turn to the right. */
export function wrapAngle(rad: number): number {
  return rad - Math.round(rad / (2 * Math.PI)) * 2 * Math.PI;
}

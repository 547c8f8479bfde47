import { BufferAttribute, BufferGeometry, type Color } from "three";
import type { ModelPart, WorldModel } from "../../files/models/worldModel";
import { unit } from "../../mesh/solids";
import { isRoof } from "../buildings/regionTint";

/** Depth of the snow, as on houses that the program builds itself. */
const deepM = 0.24;
/** Least upward part of a normal on which snow lies: from steeper roofs, it slides. */
const lyingY = 0.45;
/** Height up to which an upright face is the lower edge of a row of tiles, and vanishes below the snow. */
const rowM = 0.12;
/** Brightness of the snow, and of its edges: it is brighter than paint. */
const [light, edgeLight] = [1.25, 1.1];

/**
 * Returns a model whose roofs lie below soft snow, without their rows of tiles. Parts without snow are shared with the
 * given model.
 */
export function withSnowyRoofs(model: WorldModel, snow: Color): WorldModel {
  return { ...model, parts: model.parts.flatMap((part) => (isRoof(part.name) ? coveredRoof(part, snow) : [part])) };
}

type Corner = readonly [x: number, y: number, z: number];

function coveredRoof(part: ModelPart, snow: Color): ModelPart[] {
  const { position, normal } = part.geometry.attributes;
  const cover: number[] = [];
  const rest: number[] = [];
  for (let i = 0; i < position.count; i += 3) {
    const heights = [0, 1, 2].map((k) => position.getY(i + k));
    if (normal.getY(i) > lyingY) cover.push(i);
    else if (Math.max(...heights) - Math.min(...heights) > rowM) rest.push(i);
  }
  if (cover.length === 0) return [part];
  // Where two rows of tiles meet, the upper one tells how high the snow lies.
  const tops = new Map<string, number>();
  const keyOf = (x: number, z: number) => `${Math.round(50 * x)} ${Math.round(50 * z)}`;
  const cornersOf = (i: number) =>
    [i, i + 1, i + 2].map((k): Corner => [position.getX(k), position.getY(k), position.getZ(k)]);
  const faces = cover.map(cornersOf);
  for (const [x, y, z] of faces.flat()) tops.set(keyOf(x, z), Math.max(y, tops.get(keyOf(x, z)) ?? -Infinity));
  const edges = new Map<string, readonly [Corner, Corner]>();
  const points: number[] = [];
  const normals: number[] = [];
  const colours: number[] = [];
  const add = (corners: readonly Corner[], [nx, ny, nz]: Corner, bright: number) => {
    for (const corner of corners) {
      points.push(...corner);
      normals.push(nx, ny, nz);
      colours.push(snow.r * bright, snow.g * bright, snow.b * bright);
    }
  };
  const above = ([x, , z]: Corner): Corner => [x, tops.get(keyOf(x, z))! + deepM, z];
  faces.forEach((face, n) => {
    // Snow throws light about: both sides of a roof are bright.
    add(
      face.map(above),
      unit([0.6 * normal.getX(cover[n]), normal.getY(cover[n]), 0.6 * normal.getZ(cover[n])]),
      light,
    );
    face.forEach((from, k) => {
      const to = face[(k + 1) % 3];
      const [own, other] = [
        [from, to],
        [to, from],
      ].map(([[ax, , az], [bx, , bz]]) => `${keyOf(ax, az)} ${keyOf(bx, bz)}`);
      // What two faces share is no edge.
      if (!edges.delete(other)) edges.set(own, [from, to]);
    });
  });
  for (const [from, to] of edges.values()) {
    const [a, b] = [above(from), above(to)];
    const [awayX, awayZ] = [a[2] - b[2], b[0] - a[0]];
    const length = Math.hypot(awayX, awayZ) || 1;
    add([b, a, from, b, from, to], [(0.8 * awayX) / length, 0.6, (0.8 * awayZ) / length], edgeLight);
  }
  const list = (numbers: readonly number[]) => new BufferAttribute(new Float32Array(numbers), 3);
  const geometry = new BufferGeometry()
    .setAttribute("position", list(points))
    .setAttribute("normal", list(normals))
    .setAttribute("color", list(colours));
  return [
    { ...part, name: "schnee", color: snow.clone(), geometry },
    ...(rest.length > 0 ? [{ ...part, geometry: facesOf(part.geometry, rest) }] : []),
  ];
}

/** Only the triangles that begin at these corners. */
function facesOf({ attributes }: BufferGeometry, from: readonly number[]): BufferGeometry {
  const picked = new BufferGeometry();
  for (const [name, attribute] of Object.entries(attributes)) {
    const { array, itemSize } = attribute as BufferAttribute;
    picked.setAttribute(
      name,
      new BufferAttribute(
        new Float32Array(from.flatMap((i) => Array.from(array.slice(itemSize * i, itemSize * (i + 3))))),
        itemSize,
      ),
    );
  }
  return picked;
}

import { type BufferGeometry, Vector3 } from "three";
import type { ModelPart } from "../../../files/models/worldModel";
import { plantGeometry } from "./plantParts";

const closedMark = 5;
const firstSprayMark = 2;
export const firstLightSprayMark = 6;

/**
 * Marks the loose triangles of a model's crown, each of them a spray of leaves, for `leafPatterned` to draw them:
 * `aLeaf` is 2 at their tip and 3 and 4 at their foot, in light forms 6 to 8. What is closed, such as blossom, is 5.
 */
export function markSprays(geometry: BufferGeometry, isLight: boolean): void {
  const { position, aLeaf } = geometry.attributes;
  const places = Array.from(
    { length: position.count },
    (_, i) => `${position.getX(i)} ${position.getY(i)} ${position.getZ(i)}`,
  );
  const uses = new Map<string, number>();
  for (const place of places) uses.set(place, (uses.get(place) ?? 0) + 1);
  const corners = [new Vector3(), new Vector3(), new Vector3()];
  for (let i = 0; i < position.count; i += 3) {
    if (aLeaf.getX(i) !== 1) continue;
    if (corners.some((_, corner) => uses.get(places[i + corner])! > 1)) {
      for (let at = 0; at < 3; at++) aLeaf.setX(i + at, closedMark);
      continue;
    }
    corners.forEach((corner, at) => corner.fromBufferAttribute(position, i + at));
    // The tip lies opposite the shortest edge.
    const edges = corners.map((_, tip) => corners[(tip + 1) % 3].distanceTo(corners[(tip + 2) % 3]));
    const tip = edges.indexOf(Math.min(...edges));
    for (let at = 0; at < 3; at++)
      aLeaf.setX(i + ((tip + at) % 3), (isLight ? firstLightSprayMark : firstSprayMark) + at);
  }
}

/**
 * Marks leaves as closed, for cacti, palms and the like. Their outline is no edge of leaves with the sky between them:
 * drawn as one, thin parts would be torn apart.
 */
export function markClosed({ attributes: { aLeaf } }: BufferGeometry): void {
  for (let i = 0; i < aLeaf.count; i++) if (aLeaf.getX(i) === 1) aLeaf.setX(i, closedMark);
}

/** `aLeaf` at the first corner of a cushion of snow. The marks of everything else are lower. */
export const firstSnowMark = 10;

/**
 * Marks the triangles of a model's part with `firstSnowMark` and the two after it, for `leafPatterned` to round them
 * into cushions of snow. Parts follow each other in the geometry.
 */
export function markSnow(
  { attributes: { aLeaf } }: BufferGeometry,
  parts: readonly Pick<ModelPart, "name" | "geometry">[],
): void {
  let from = 0;
  for (const { name, geometry } of parts) {
    const to = from + geometry.attributes.position.count;
    if (name === "schnee_polster") for (let i = from; i < to; i++) aLeaf.setX(i, firstSnowMark + ((i - from) % 3));
    from = to;
  }
}

/**
 * Makes the far form of a crown: a few of its marked sprays, enlarged so that together they cover nearly as much as all
 * did. None reaches into the ground.
 */
export function fewerSprays(
  { attributes: { position, normal, color, aWind, aLeaf } }: BufferGeometry,
  count: number,
): BufferGeometry {
  const sprays = Array.from({ length: position.count / 3 }, (_, i) => 3 * i).filter(
    (i) => aLeaf.getX(i) > 1.5 && aLeaf.getX(i) < 4.5,
  );
  const kept = Array.from(
    { length: Math.min(count, sprays.length) },
    (_, i) => sprays[Math.floor(((i + 0.5) * sprays.length) / count)],
  );
  const larger = Math.max(1, 0.88 * Math.sqrt(sprays.length / count));
  const vertices = kept.flatMap((i) => [i, i + 1, i + 2]);
  const corner = new Vector3();
  const positions = kept.flatMap((i) => {
    const middle = [0, 1, 2]
      .reduce((sum, at) => sum.add(corner.fromBufferAttribute(position, i + at)), new Vector3())
      .divideScalar(3);
    return [0, 1, 2].flatMap((at) =>
      corner
        .fromBufferAttribute(position, i + at)
        .sub(middle)
        .multiplyScalar(larger)
        .add(middle)
        .setY(Math.max(0, corner.y))
        .toArray(),
    );
  });
  const copied = (from: typeof position) =>
    Float32Array.from(vertices.flatMap((i) => [0, 1, 2].map((axis) => from.getComponent(i, axis))));
  return plantGeometry(
    Float32Array.from(positions),
    copied(normal),
    copied(color),
    Float32Array.from(vertices, (i) => aWind.getX(i)),
    Float32Array.from(vertices, (i) => aLeaf.getX(i) + firstLightSprayMark - firstSprayMark),
  );
}

import { BufferAttribute, BufferGeometry, IcosahedronGeometry, Vector3 } from "three";
import { linearColour } from "../../../../core/colour";
import { seededRandom } from "../../../space/random";

export const trunkColour = 0x6b5038;
/**
 * White, for parts that take the tint of their instance. `mergePlantParts` takes every colour without hue for such a
 * part.
 */
export const foliage = 0xffffff;

/** A piece of a plant or rock. */
export interface PlantPart {
  g: BufferGeometry;
  color: number;
  /** Darker towards its foot. */
  ao?: boolean;
  /** Place from which its normals turn away, so that a crown is lit like one round mass. */
  soft?: Vector3;
}

const place = new Vector3();
const normal = new Vector3();

/**
 * One geometry out of all parts, which it uses up. Besides colours it has what the plants' materials read: `aWind`, the
 * metres above `windBase`, by which a vertex sways, and `aLeaf`, 1 for what takes the tint of its instance.
 */
export function mergePlantParts(parts: readonly PlantPart[], windBase = 1.2): BufferGeometry {
  const pieces = parts.map(({ g, ...how }) => ({ g: g.index ? g.toNonIndexed() : g.clone(), ...how }));
  const count = pieces.reduce((sum, { g }) => sum + g.attributes.position.count, 0);
  const [positions, normals, colors] = [3, 3, 3].map((size) => new Float32Array(size * count));
  const [wind, leaf] = [new Float32Array(count), new Float32Array(count)];
  let i = 0;
  for (const { g, color, ao, soft } of pieces) {
    if (!g.attributes.normal) g.computeVertexNormals();
    const { position, normal: own } = g.attributes;
    g.computeBoundingBox();
    const {
      min: { y: lowest },
      max: { y: highest },
    } = g.boundingBox!;
    const [red, green, blue] = linearColour(color);
    const isGrey = Math.abs(red - blue) < 0.01 && Math.abs(red - green) < 0.01;
    for (let k = 0; k < position.count; k++, i++) {
      place.fromBufferAttribute(position, k).toArray(positions, 3 * i);
      normal.fromBufferAttribute(own, k);
      if (soft) normal.multiplyScalar(0.25).addScaledVector(place.sub(soft).normalize(), 0.75).normalize();
      normal.toArray(normals, 3 * i);
      const y = position.getY(k);
      const light = ao ? 0.55 + (0.55 * (y - lowest)) / Math.max(0.01, highest - lowest) : 1;
      colors.set([red * light, green * light, blue * light], 3 * i);
      wind[i] = Math.max(0, y - windBase);
      leaf[i] = isGrey ? 1 : 0;
    }
    g.dispose();
  }
  for (const { g } of parts) g.dispose();
  return plantGeometry(positions, normals, colors, wind, leaf);
}

/** Triangles without an index: three numbers for each vertex, and one each for wind and foliage. */
export function plantGeometry(
  positions: Float32Array,
  normals: Float32Array,
  colors: Float32Array,
  wind: Float32Array,
  leaf: Float32Array,
): BufferGeometry {
  const merged = new BufferGeometry()
    .setAttribute("position", new BufferAttribute(positions, 3))
    .setAttribute("normal", new BufferAttribute(normals, 3))
    .setAttribute("color", new BufferAttribute(colors, 3))
    .setAttribute("aWind", new BufferAttribute(wind, 1))
    .setAttribute("aLeaf", new BufferAttribute(leaf, 1));
  merged.computeBoundingSphere();
  return merged;
}

/** Moves every vertex; `move` gets the same numbers for all vertices at one place, so that nothing tears. */
export function moveVertices(g: BufferGeometry, move: (at: Vector3) => void): BufferGeometry {
  const { position } = g.attributes;
  const moved = new Map<string, Vector3>();
  for (let i = 0; i < position.count; i++) {
    place.fromBufferAttribute(position, i);
    const key = place
      .toArray()
      .map((value) => Math.round(1000 * value))
      .join();
    let at = moved.get(key);
    if (!at) {
      moved.set(key, (at = place.clone()));
      move(at);
    }
    position.setXYZ(i, at.x, at.y, at.z);
  }
  g.computeVertexNormals();
  return g;
}

/** A lumpy, closed ball of 20 × (`detail` + 1)² triangles. */
export function jitteredBlob(
  radius: number,
  detail: number,
  seed: number,
  scale: readonly [number, number, number] = [1, 1, 1],
  jitter = 0.22,
): BufferGeometry {
  const random = seededRandom(seed);
  const stretch = new Vector3(...scale);
  return moveVertices(new IcosahedronGeometry(radius, detail), (at) => {
    at.multiplyScalar(1 + (random() - 0.5) * 2 * jitter).multiply(stretch);
  });
}

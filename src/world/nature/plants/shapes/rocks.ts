import { BufferAttribute, BufferGeometry, Vector3 } from "three";
import { seededRandom } from "../../../space/random";
import { valueNoise } from "../../../space/valueNoise";
import { foliage, jitteredBlob, mergePlantParts, moveVertices } from "./plantParts";
import { softStone } from "./softStone";

/** Higher than any rock: the wind leaves it alone. */
const noWind = 99;

/** With ledges. Like foliage it takes the tint of its instance. */
export function rockGeometry(isDetailed: boolean, seed: number): BufferGeometry {
  const rock = moveVertices(jitteredBlob(1, isDetailed ? 2 : 1, seed, [1.3, 0.75, 1], 0.28), (at) => {
    at.y = at.y < -0.2 ? -0.2 + (at.y + 0.2) * 0.3 : at.y + 0.02 * Math.round(4 * at.y);
  });
  return softStone(mergePlantParts([{ g: rock, color: foliage, ao: true }], noWind));
}

/** Lies half sunk in the grass, mottled. Frost has broken faces off it: round all over, it would be a potato. */
export function stoneGeometry(seed: number, color: number, detail = 2): BufferGeometry {
  const random = seededRandom(seed);
  const faces = Array.from({ length: 7 }, (_, i) => {
    const [turn, up] = [(i + 0.7 * random()) * 2 * Math.PI / 6, i === 6 ? 2.5 : 0.1 + 0.9 * random()];
    return { away: 0.13 + 0.06 * random(), way: new Vector3(Math.cos(turn), up, Math.sin(turn)).normalize() };
  });
  const stone = moveVertices(jitteredBlob(0.27, detail, seed, [1.15, 0.85, 0.95], 0.04), (at) => {
    for (const { away, way } of faces) at.addScaledVector(way, -0.92 * Math.max(0, at.dot(way) - away));
    // Widest below the ground.
    at.y = at.y < 0 ? 0.25 * at.y - 0.03 : at.y - 0.03;
  });
  return softStone(mottled(mergePlantParts([{ g: stone, color, ao: true }], noWind), seed));
}

function mottled(stone: BufferGeometry, seed: number): BufferGeometry {
  const { position, color } = stone.attributes;
  for (let i = 0; i < position.count; i++) {
    const light = 1 + 0.6 * valueNoise(14 * position.getX(i), 14 * (position.getZ(i) + position.getY(i)), seed);
    color.setXYZ(i, light * color.getX(i), light * color.getY(i), light * color.getZ(i));
  }
  return stone;
}

/** Fallen from a wall: a broken block of two beds, half sunk in sand. Its sides are flat and its edges hardly worn. */
export function slabGeometry(seed: number, color: number, detail = 2): BufferGeometry {
  const random = seededRandom(seed);
  const corners = detail > 1 ? 8 : 6;
  const outline = Array.from({ length: corners }, (_, k) => {
    const turn = (k + 0.6 * random()) * 2 * Math.PI / corners;
    const awayM = 0.27 * (0.82 + 0.36 * random());
    // Of the upper bed, more has broken off here than there.
    return { x: 1.25 * Math.cos(turn) * awayM, z: Math.sin(turn) * awayM, left: 0.48 + 0.4 * random() };
  });
  const [fallX, fallZ] = [0.16 * (random() - 0.5), 0.16 * (random() - 0.5)];
  const at = (x: number, y: number, z: number) => [x, y + fallX * x + fallZ * z, z];
  const ring = (y: number, share: number, isUpper = false) => outline.map(({ x, z, left }) => at(x * share * (isUpper ? left : 1), y, z * share * (isUpper ? left : 1)));
  const rings = [ring(-0.06, 1.05), ring(0.07, 1), ring(0.085, 0.94), ring(0.085, 1, true), ring(0.14, 0.97, true), ring(0.152, 0.86, true)];
  const top = at(0, 0.155, 0);
  const faces = rings.flatMap((row, i) => row.flatMap((corner, k) => {
    const next = row[(k + 1) % corners];
    if (i === rings.length - 1) return [corner, top, next];
    const [above, nextAbove] = [rings[i + 1][k], rings[i + 1][(k + 1) % corners]];
    return [corner, above, next, next, above, nextAbove];
  }));
  const slab = new BufferGeometry().setAttribute("position", new BufferAttribute(new Float32Array(faces.flat()), 3));
  return softStone(mottled(mergePlantParts([{ g: slab, color, ao: true }], noWind), seed), 0.5);
}

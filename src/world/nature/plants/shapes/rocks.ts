import { type BufferGeometry, Vector3 } from "three";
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
  const made = mergePlantParts([{ g: stone, color, ao: true }], noWind);
  const { position, color: colours } = made.attributes;
  for (let i = 0; i < position.count; i++) {
    const light = 1 + 0.6 * valueNoise(14 * position.getX(i), 14 * (position.getZ(i) + position.getY(i)), seed);
    colours.setXYZ(i, light * colours.getX(i), light * colours.getY(i), light * colours.getZ(i));
  }
  return softStone(made);
}

/** Fallen from a wall in beds: a flat block, half sunk in sand, whose lowest edge is a dark rim on the ground. */
export function slabGeometry(seed: number, color: number, detail = 2): BufferGeometry {
  const slab = moveVertices(jitteredBlob(0.24, detail, seed, [1.3, 0.72, 1], 0.1), (at) => {
    const across = Math.hypot(at.x, at.z);
    if (at.y < -0.03) {
      at.set(1.32 * at.x, 0, 1.32 * at.z);
      return;
    }
    // Nearer to a square than to a circle, and broken off along its beds.
    const corner = across > 0.05 ? (across / Math.max(Math.abs(at.x), Math.abs(at.z))) ** 0.7 : 1;
    const bed = 0.065 * Math.round(at.y / 0.065);
    at.set(at.x * corner, 0.05 + 0.25 * at.y + 0.7 * bed + 0.12 * at.x, at.z * corner);
  });
  return softStone(mergePlantParts([{ g: slab, color, ao: true }], noWind));
}

import type { BufferGeometry } from "three";
import { foliage, jitteredBlob, mergePlantParts, moveVertices } from "./plantParts";

/** Higher than any rock: the wind leaves it alone. */
const noWind = 99;

/** With ledges. Like foliage it takes the tint of its instance. */
export function rockGeometry(isDetailed: boolean, seed: number): BufferGeometry {
  const rock = moveVertices(jitteredBlob(1, isDetailed ? 2 : 1, seed, [1.3, 0.75, 1], 0.28), (at) => {
    at.y = at.y < -0.2 ? -0.2 + (at.y + 0.2) * 0.3 : at.y + 0.02 * Math.round(4 * at.y);
  });
  return mergePlantParts([{ g: rock, color: foliage, ao: true }], noWind);
}

/** Lies in the grass. */
export function stoneGeometry(seed: number, color: number, detail = 1): BufferGeometry {
  const stone = moveVertices(jitteredBlob(0.3, detail, seed, [1.25, 0.6, 1], 0.3), (at) => { if (at.y < -0.04) at.y = -0.04 + (at.y + 0.04) * 0.25; });
  return mergePlantParts([{ g: stone, color, ao: true }], noWind);
}

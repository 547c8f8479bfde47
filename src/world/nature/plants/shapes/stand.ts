import { BufferAttribute, type BufferGeometry } from "three";
import { seededRandom } from "../../../space/random";
import { stalksM } from "../materials/stalks";
import { plantGeometry } from "./plantParts";

const rowsM = 0.42;

/**
 * A piece of a field: upright pictures of its stalks, in rows that cross each other. It is 1 high; the shader knows how
 * high its crop stands.
 */
export function standGeometry(seed: number): BufferGeometry {
  const random = seededRandom(seed);
  const [positions, wind, uvs]: number[][] = [[], [], []];
  for (const isAcross of [false, true]) {
    for (const row of [-1, 0, 1]) {
      const shift = random();
      const [skew, aside] = [0.5 * (random() - 0.5), row * rowsM];
      for (const [end, y] of [
        [-1, 0],
        [1, 0],
        [1, 1],
        [-1, 0],
        [1, 1],
        [-1, 1],
      ]) {
        const [along, off] = [0.5 * stalksM * end, aside + skew * end];
        positions.push(isAcross ? off : along, y, isAcross ? along : off);
        wind.push(0.9 * y);
        uvs.push(shift + 0.5 * end, y);
      }
    }
  }
  const count = wind.length;
  return plantGeometry(
    new Float32Array(positions),
    new Float32Array(3 * count).map((_, i) => (i % 3 === 1 ? 1 : 0)),
    new Float32Array(3 * count).fill(1),
    new Float32Array(wind),
    new Float32Array(count),
  ).setAttribute("uv", new BufferAttribute(new Float32Array(uvs), 2));
}

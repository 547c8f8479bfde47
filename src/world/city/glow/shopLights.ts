import type { BufferGeometry } from "three";
import { FacadeCell, facadeCellsAcross } from "../atlas/facadeCells";
import type { GroundPlace } from "./streetGlow";

const shops: readonly number[] = [FacadeCell.SHOP, FacadeCell.SHOP2, FacadeCell.GASTRO];
const everyM = 2;
const beforeM = 1;

/** Where light falls out of shop windows: points on the ground along each wall that wears one. */
export function shopLights({ attributes: { position, normal, aCell }, index }: BufferGeometry): GroundPlace[] {
  const lights: GroundPlace[] = [];
  for (let at = 0; index && at < index.count; at += 3) {
    const first = index.getX(at);
    // Each wall has two triangles. Only the first counts, which holds two opposite corners of the wall.
    if (index.getX(at + 1) !== first + 1) continue;
    if (!shops.includes(Math.round(facadeCellsAcross * (aCell.getX(first) + facadeCellsAcross * aCell.getY(first)))))
      continue;
    const last = index.getX(at + 2);
    const [x, z] = [
      position.getX(first) + beforeM * normal.getX(first),
      position.getZ(first) + beforeM * normal.getZ(first),
    ];
    const [alongX, alongZ] = [position.getX(last) - position.getX(first), position.getZ(last) - position.getZ(first)];
    const count = Math.ceil(Math.hypot(alongX, alongZ) / everyM);
    for (let k = 0; k < count; k++)
      lights.push({ x: x + ((k + 0.5) / count) * alongX, z: z + ((k + 0.5) / count) * alongZ });
  }
  return lights;
}

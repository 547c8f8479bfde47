import { modelSpec } from "../catalog/modelSpec";
import type { SectionPlacer } from "./sectionPlacer";

/** Puts something long or wide on the ground so that it lies on it with its whole length, also on a slope. */
export function layFlat(
  placer: SectionPlacer,
  name: string,
  x: number,
  z: number,
  yaw: number,
  scale = 1,
  aboveM = 0,
): boolean {
  const size = modelSpec(name) && placer.shelf.size(name);
  if (!size) return false;
  const { groundAt } = placer;
  const [rightM, aheadM] = [(size.x * scale) / 2, (size.z * scale) / 2];
  const [cos, sin] = [Math.cos(yaw), Math.sin(yaw)];
  const [right, left] = [groundAt(x + cos * rightM, z - sin * rightM), groundAt(x - cos * rightM, z + sin * rightM)];
  const [front, back] = [groundAt(x + sin * aheadM, z + cos * aheadM), groundAt(x - sin * aheadM, z - cos * aheadM)];
  return placer.put(name, x, z, yaw, scale, aboveM, (right + left + front + back) / 4, {
    rise: (right - left) / 2 / rightM,
    riseAhead: (front - back) / 2 / aheadM,
  });
}

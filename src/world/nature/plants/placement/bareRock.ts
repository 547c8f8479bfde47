import type { HeightAt } from "../../../landscape/buildSite";
import { terrainLevelSteps } from "../../../terrain/tiles/tileLevel";
import { itemSize } from "../layer/vegetationLayer";
import { type NodeAt, terrainSurfaceAt } from "./rocksOnGround";

/**
 * Slope from which on rain leaves no soil on rock, in metres of rise per metre. It is measured over `aroundM`, which is
 * wider than a ledge.
 */
const steepest = 0.45;
const aroundM = 7;
const sides = [
  [aroundM, 0],
  [-aroundM, 0],
  [0, aroundM],
  [0, -aroundM],
] as const;
/**
 * Metres that a plant may stand above or below the coarse ground of the distance: with more, it would float or drown
 * there.
 */
const mostOffM = 1.2;

/** Takes the plants that need soil off cliffs in dry land, which are bare. */
export function clearSteepRock(items: Float32Array, heightAt: HeightAt, nodeAt: NodeAt): Float32Array {
  const kept = new Float32Array(items.length);
  let length = 0;
  for (let at = 0; at < items.length; at += itemSize) {
    const x = items[at];
    const z = items[at + 2];
    const y = heightAt(x, z);
    if (sides.some(([u, v]) => Math.abs(heightAt(x + u, z + v) - y) > steepest * aroundM)) continue;
    if (terrainLevelSteps.some((step) => Math.abs(terrainSurfaceAt(nodeAt, x, z, step) - y) > mostOffM)) continue;
    for (let k = 0; k < itemSize; k++) kept[length + k] = items[at + k];
    length += itemSize;
  }
  return length === items.length ? items : kept.slice(0, length);
}

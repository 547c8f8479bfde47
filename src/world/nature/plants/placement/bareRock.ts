import type { HeightAt } from "../../../landscape/buildSite";
import { terrainLevelSteps } from "../../../terrain/tiles/tileLevel";
import { itemSize } from "../layer/vegetationLayer";
import { type NodeAt, terrainSurfaceAt } from "./rocksOnGround";

/** Metres that rock rises for each across: from there on, rain leaves no soil on it. Measured over more than a ledge. */
const steepest = 0.45;
const aroundM = 7;
const sides = [
  [aroundM, 0],
  [-aroundM, 0],
  [0, aroundM],
  [0, -aroundM],
] as const;
/** From afar, ground is coarse: what stands so far above or below it would float or drown. */
const mostOffM = 1.2;

/** Cliffs in dry land are bare: keeps the plants that stand on soil. */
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

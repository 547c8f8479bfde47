import type { HeightAt } from "../../../landscape/buildSite";
import { terrainLevelSteps } from "../../../terrain/tiles/tileLevel";
import { itemSize } from "../layer/vegetationLayer";

/** Height of the ground's node at a place of the grid with this step. */
export type NodeAt = (x: number, z: number, step: number) => number;

/** Height of the drawn ground at a place, in the level of detail with this step. */
export function terrainSurfaceAt(nodeAt: NodeAt, x: number, z: number, step: number): number {
  const [x0, z0] = [Math.floor(x / step) * step, Math.floor(z / step) * step];
  const [fx, fz] = [(x - x0) / step, (z - z0) / step];
  const [h00, h10, h01, h11] = [
    nodeAt(x0, z0, step),
    nodeAt(x0 + step, z0, step),
    nodeAt(x0, z0 + step, step),
    nodeAt(x0 + step, z0 + step, step),
  ];
  // Squares are cut into two triangles along the flatter diagonal, like those of the ground itself.
  if (Math.abs(h11 - h00) <= Math.abs(h10 - h01))
    return fx >= fz ? h00 + (h10 - h00) * fx + (h11 - h10) * fz : h00 + (h11 - h01) * fx + (h01 - h00) * fz;
  return fx + fz <= 1
    ? h00 + (h10 - h00) * fx + (h01 - h00) * fz
    : h11 + (h01 - h11) * (1 - fx) + (h10 - h11) * (1 - fz);
}

/** Least depth of a rock's foot below the lowest ground around it, in metres. */
export const sunkM = 0.3;
/**
 * Steepest slope on which rocks lie, in metres of rise per metre (30°): from steeper ones they would have rolled down.
 */
const steepest = 0.58;

/**
 * Keeps the rocks that lie on no steep slope and neither float nor drown in any level of detail of the ground, and
 * sinks them in. `radius` is that of a rock of scale 1.
 */
export function fitRocksToGround(
  items: Float32Array,
  radius: number,
  heightAt: HeightAt,
  nodeAt: NodeAt,
): Float32Array {
  const kept = new Float32Array(items.length);
  let length = 0;
  for (let at = 0; at < items.length; at += itemSize) {
    const x = items[at];
    const z = items[at + 2];
    const r = radius * items[at + 4] * 0.85;
    const middle = heightAt(x, z);
    let low = middle;
    let high = middle;
    for (const step of terrainLevelSteps) {
      const surface = terrainSurfaceAt(nodeAt, x, z, step);
      low = Math.min(low, surface);
      high = Math.max(high, surface);
    }
    if (high - low > 0.6 * r) continue;
    let fall = 0;
    for (let k = 0; k < 12; k++) {
      // Looks at six places around the rock and six below it, or large ones would hang over ledges.
      const away = k % 2 ? 0.5 * r : r;
      const foot = heightAt(x + Math.cos((k * Math.PI) / 6) * away, z + Math.sin((k * Math.PI) / 6) * away);
      fall = Math.max(fall, (middle - foot) / away);
      low = Math.min(low, foot);
    }
    if (fall > steepest) continue;
    for (let k = 0; k < itemSize; k++) kept[length + k] = items[at + k];
    kept[length + 1] = Math.min(items[at + 1], low - sunkM);
    length += itemSize;
  }
  return kept.slice(0, length);
}

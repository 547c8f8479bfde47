import { roadHalfWidthM } from "../../../routes/roadProfile";
import { hash3 } from "../../../space/random";
import { itemSize } from "../layer/vegetationLayer";

/** Between a road's edge and the nearest leaf. */
const besideM = 0.8;

/** What the model of a layer takes: its radius at scale 1, its share among all, and a factor on its size. */
export interface ModelShare { radius: number; weight: number; size: number }

/** Gives each plant a model, drawn by its place. Where that one would reach onto the road, a smaller one stands, or none. */
export function splitByModel(items: Float32Array, models: readonly ModelShare[], seed: number, dRoadAt: (x: number, z: number) => number): Float32Array[] {
  const total = models.reduce((sum, { weight }) => sum + weight, 0);
  const smallestFirst = models.map((_, i) => i).sort((a, b) => models[a].radius - models[b].radius);
  const lists = models.map((): number[] => []);
  for (let at = 0; at < items.length; at += itemSize) {
    const [x, y, z, yaw, scale, pick] = items.subarray(at, at + itemSize);
    let draw = hash3(Math.floor(x), Math.floor(z), seed) * total;
    const drawn = models.findIndex(({ weight }) => (draw -= weight) < 0);
    const roomM = dRoadAt(x, z) - roadHalfWidthM - besideM;
    const fits = (i: number) => models[i].radius * scale * models[i].size <= roomM;
    const wanted = drawn < 0 ? models.length - 1 : drawn;
    const model = fits(wanted) ? wanted : smallestFirst.find(fits);
    if (model !== undefined) lists[model].push(x, y, z, yaw, scale * models[model].size, pick);
  }
  return lists.map((list) => Float32Array.from(list));
}

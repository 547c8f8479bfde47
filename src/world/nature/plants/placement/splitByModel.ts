import { roadHalfWidthM } from "../../../routes/roadProfile";
import { hash3 } from "../../../space/random";
import { itemSize } from "../layer/vegetationLayer";

/** Between a road's edge and the nearest leaf. */
const besideM = 0.8;
const scaleAt = 4;
const none = new Float32Array();

/** Trees of one model stand together over so many metres, and this share of them follows the rest of their grove. */
const groveM = 90;
const followers = 0.78;

/** What the model of a layer takes: its radius at scale 1, its share among all, and a factor on its size. */
export interface ModelShare {
  radius: number;
  weight: number;
  /** The same in woods. */
  woodWeight?: number;
  size: number;
  /** Place of its list in the answer, if several share one; its own without. */
  list?: number;
}

/** Gives each plant a model, drawn by its place. Where that one would reach onto the road, a smaller one stands, or none. Trees, which ask for woods, mostly take the same as their grove. */
export function splitByModel(
  items: Float32Array,
  models: readonly ModelShare[],
  seed: number,
  dRoadAt: (x: number, z: number) => number,
  isWood?: (x: number, z: number) => boolean,
): Float32Array[] {
  const openWeights = models.map(({ weight }) => weight);
  const woodWeights = models.map(({ weight, woodWeight = weight }) => woodWeight);
  const hasOwnWoods = woodWeights.some((weight, i) => weight !== openWeights[i]);
  const [openTotal, woodTotal] = [openWeights, woodWeights].map((weights) =>
    weights.reduce((sum, weight) => sum + weight, 0),
  );
  const smallestFirst = models
    .map((_, i) => i)
    .sort((a, b) => models[a].radius * models[a].size - models[b].radius * models[b].size);
  const listOf = models.map(({ list }, i) => list ?? i);
  const counts = Array.from({ length: Math.max(...listOf) + 1 }, () => 0);
  // Tiles are planted in mid-ride, with hundreds of plants each: no plant makes a list or a view of its own.
  const chosen = new Int8Array(items.length / itemSize);
  for (let i = 0; i < chosen.length; i++) {
    const at = i * itemSize;
    const x = items[at];
    const z = items[at + 2];
    const room = (dRoadAt(x, z) - roadHalfWidthM - besideM) / items[at + 4];
    const isFollower = isWood !== undefined && hash3(Math.floor(x), Math.floor(z), seed + 1) < followers;
    const inWood = hasOwnWoods && isWood?.(x, z) === true;
    const weights = inWood ? woodWeights : openWeights;
    let draw =
      (isFollower ? groveDraw(x, z, seed) : hash3(Math.floor(x), Math.floor(z), seed)) *
      (inWood ? woodTotal : openTotal);
    let model = 0;
    while ((draw -= weights[model]) >= 0 && model < models.length - 1) model++;
    for (let next = 0; model >= 0 && !fits(models[model], room); next++)
      model = next < models.length ? smallestFirst[next] : -1;
    chosen[i] = model;
    if (model >= 0) counts[listOf[model]]++;
  }
  const lists = counts.map((count) => (count > 0 ? new Float32Array(count * itemSize) : none));
  counts.fill(0);
  for (let i = 0; i < chosen.length; i++) {
    const model = chosen[i];
    if (model < 0) continue;
    const list = lists[listOf[model]];
    const to = itemSize * counts[listOf[model]]++;
    for (let k = 0; k < itemSize; k++) list[to + k] = items[i * itemSize + k];
    list[to + scaleAt] *= models[model].size;
  }
  return lists;
}

/** `room` is for a plant of scale 1. */
const fits = ({ radius, size }: ModelShare, room: number) => radius * size <= room;

/** The same for a whole grove, whose edges are bent. */
const groveDraw = (x: number, z: number, seed: number) =>
  hash3(
    Math.floor((x + 28 * Math.sin(0.037 * z + seed)) / groveM),
    Math.floor((z + 28 * Math.sin(0.041 * x)) / groveM),
    seed + 2,
  );

import { roadHalfWidthM } from "../../../routes/roadProfile";
import { hash3 } from "../../../space/random";
import { itemSize } from "../layer/vegetationLayer";

/** Least distance between a road's edge and the nearest leaf. */
const besideM = 0.8;
const scaleAt = 4;
const none = new Float32Array();

/**
 * Size of groves in which trees of one model stand together, and the share of trees that take the model of their grove.
 */
const groveM = 90;
const followers = 0.78;

/** What is known of a model: its radius at scale 1, its share among all, and a factor on its size. */
export interface ModelShare {
  radius: number;
  weight: number;
  /** Its share among all in woods; by default `weight`. */
  woodWeight?: number;
  size: number;
  /** Index of its list in the answer, if several models share one. By default, each has its own. */
  list?: number;
}

/**
 * Gives each plant a model, drawn by its place. Where that one would reach onto the road, the smallest one stands, or
 * none. With `isWood`, which is given for trees, most take the model of their grove.
 */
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
  // Tiles are planted in mid-ride, with hundreds of plants each: no arrays or views are made for single plants.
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

/** Whether a model has room. `room` is the free radius for a plant of scale 1. */
const fits = ({ radius, size }: ModelShare, room: number) => radius * size <= room;

/** Random number that is the same for a whole grove. The edges of groves are bent. */
const groveDraw = (x: number, z: number, seed: number) =>
  hash3(
    Math.floor((x + 28 * Math.sin(0.037 * z + seed)) / groveM),
    Math.floor((z + 28 * Math.sin(0.041 * x)) / groveM),
    seed + 2,
  );

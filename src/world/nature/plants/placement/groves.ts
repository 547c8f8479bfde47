import { smoothStep } from "../../../../core/easing";
import { hash3 } from "../../../space/random";
import { valueNoise } from "../../../space/valueNoise";
import { itemSize } from "../layer/vegetationLayer";

/** How far groves of one kind reach, about. */
const groveM = 150;
/** Share of trees that stand among others. */
const strayShare = 0.1;
/** Share of poplars that a wood of other trees takes in: columns stand in rows and groups of their own. */
const inWoods = 0.7;

export const groveKinds = ["pine", "broadleaf", "poplar"] as const;
type GroveKind = typeof groveKinds[number];

/**
 * Real woods have one or two leading kinds, where the land mixes them tree by tree: each tree joins those around it. Places stay, and nearly
 * each kind's share of the land. Hedges, rows and groups in the open have their own kinds.
 */
export function gatherGroves(layers: Readonly<Record<GroveKind, Float32Array>>, seed: number, isWood: (x: number, z: number) => boolean = () => true): Record<GroveKind, Float32Array> {
  const counts = groveKinds.map((kind) => layers[kind].length / itemSize);
  const total = counts[0] + counts[1] + counts[2];
  if (counts.includes(total)) return layers;
  const pineTo = counts[0] / total;
  const broadleafTo = pineTo + (counts[1] + inWoods * counts[2]) / total;
  const joined = counts.map(() => 0);
  const kinds = new Uint8Array(total);
  let tree = 0;
  for (let own = 0; own < 3; own++) {
    const items = layers[groveKinds[own]];
    for (let at = 0; at < items.length; at += itemSize, tree++) {
      const [x, z] = [items[at], items[at + 2]];
      const place = smoothStep(-0.62, 0.62, valueNoise(x / groveM, z / groveM, seed));
      const isStray = hash3(Math.floor(x), Math.floor(z), seed) < strayShare;
      const kind = isStray || !isWood(x, z) ? own : place < pineTo ? 0 : place < broadleafTo ? 1 : 2;
      kinds[tree] = kind;
      joined[kind]++;
    }
  }
  const lists = joined.map((count) => new Float32Array(count * itemSize));
  joined.fill(0);
  tree = 0;
  for (let own = 0; own < 3; own++) {
    const items = layers[groveKinds[own]];
    for (let at = 0; at < items.length; at += itemSize, tree++) {
      const to = itemSize * joined[kinds[tree]]++;
      for (let k = 0; k < itemSize; k++) lists[kinds[tree]][to + k] = items[at + k];
    }
  }
  return { pine: lists[0], broadleaf: lists[1], poplar: lists[2] };
}

import { smoothStep } from "../../../../core/easing";
import { hash3 } from "../../../space/random";
import { valueNoise } from "../../../space/valueNoise";
import { itemSize } from "../layer/vegetationLayer";

/** How far groves of one kind reach, about. */
const groveM = 150;
/** Share of trees that stand among those of another kind. */
const strayShare = 0.1;

const groveKinds = ["pine", "broadleaf", "poplar"] as const;
const [pine, broadleaf, poplar] = [0, 1, 2];
const felled = -1;
/**
 * Half the radius of a crown of scale 1, for pines, broadleaf trees and poplars. Where these circles of two trees
 * overlap, the smaller tree is felled.
 */
const coreM = [1.3, 2, 1];

export type TreeLists = Readonly<Record<(typeof groveKinds)[number], Float32Array>>;
export type AtPlace = (x: number, z: number) => boolean;

/**
 * Gathers the trees of woods into groves: real woods have one or two leading kinds, while the land's own lists mix them
 * tree by tree. Each tree keeps its place, and each kind nearly its share. Trees outside of woods keep their kind, and
 * so do poplars. Where `isView` holds in a wood, pines become broadleaf trees, whose branches don't hang to the ground.
 */
export function gatherGroves(
  layers: TreeLists,
  seed: number,
  isWood: AtPlace = () => true,
  isView: AtPlace = () => false,
): TreeLists {
  const [pines, others] = [layers.pine.length, layers.broadleaf.length];
  if (pines === 0 || others === 0) return layers;
  const pineTo = pines / (pines + others);
  return regroup(layers, (own, x, z) => {
    if (own === poplar || !isWood(x, z)) return own;
    if (isView(x, z)) return broadleaf;
    if (hash3(Math.floor(x), Math.floor(z), seed) < strayShare) return own;
    return smoothStep(-0.62, 0.62, valueNoise(x / groveM, z / groveM, seed)) < pineTo ? pine : broadleaf;
  });
}

/** Keeps poplars where somebody would have planted them, and puts a broadleaf tree in place of all others. */
export const keepPlantedPoplars = (layers: TreeLists, isPlanted: AtPlace): TreeLists =>
  layers.poplar.length === 0
    ? layers
    : regroup(layers, (own, x, z) => (own === poplar && !isPlanted(x, z) ? broadleaf : own));

/** Fells trees that stand within a larger one. */
export function fellCrowded(layers: TreeLists): TreeLists {
  const lists = groveKinds.map((kind) => layers[kind]);
  return regroup(layers, (own, x, z, scale) => {
    for (let kind = 0; kind < lists.length; kind++) {
      const items = lists[kind];
      for (let at = 0; at < items.length; at += itemSize) {
        // Tiles are planted in mid-ride, with thousands of pairs of trees each: no arrays are made here.
        const other = items[at + 4];
        if (other < scale) continue;
        const dx = items[at] - x;
        const dz = items[at + 2] - z;
        const roomM = coreM[own] * scale + coreM[kind] * other;
        if (dx * dx + dz * dz < roomM * roomM && (other > scale || dx > 0 || (dx === 0 && dz > 0))) return felled;
      }
    }
    return own;
  });
}

/** Gives each tree the kind that `kindOf` returns, and leaves out felled ones. */
function regroup(layers: TreeLists, kindOf: (own: number, x: number, z: number, scale: number) => number): TreeLists {
  const lists = groveKinds.map((kind) => layers[kind]);
  const kinds = new Int8Array(lists.reduce((sum, { length }) => sum + length, 0) / itemSize);
  const counts = lists.map(() => 0);
  let tree = 0;
  lists.forEach((items, own) => {
    for (let at = 0; at < items.length; at += itemSize) {
      const kind = (kinds[tree++] = kindOf(own, items[at], items[at + 2], items[at + 4]));
      if (kind !== felled) counts[kind]++;
    }
  });
  const sorted = counts.map((count) => new Float32Array(count * itemSize));
  counts.fill(0);
  tree = 0;
  for (const items of lists) {
    for (let at = 0; at < items.length; at += itemSize) {
      const kind = kinds[tree++];
      if (kind === felled) continue;
      const to = itemSize * counts[kind]++;
      for (let k = 0; k < itemSize; k++) sorted[kind][to + k] = items[at + k];
    }
  }
  return { pine: sorted[pine], broadleaf: sorted[broadleaf], poplar: sorted[poplar] };
}

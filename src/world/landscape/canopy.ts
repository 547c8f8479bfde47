import { smoothStep } from "../../core/easing";
import type { Felling, ScatterKind, ScatterTile } from "../records";
import { BoundedMap } from "../space/boundedMap";
import { cellKey, tileM } from "../space/cells";

const stepM = 4;
const cells = tileM / stepM;
/** How many nodes beyond its border a tile's crowns can shade. */
const margin = 3;
const side = cells + 2 * margin;
/** Distance beyond which nothing shades a place. */
export const canopyReachM = (margin + 1) * stepM;
/** How dark it is below each thing of scale 1, and how far its shade reaches. */
const shades: readonly (readonly [kind: ScatterKind, depth: number, reachM: number])[] = [
  ["broadleaf", 0.9, 7],
  ["pine", 0.9, 5.5],
  ["poplar", 0.85, 4.5],
  ["bush", 0.6, 3.6],
  ["rock", 0.4, 3],
];

/**
 * How much stands above each place, on a grid of 4 m: the ground below is darker and bears leaves in place of grass.
 */
export class Canopy {
  /** How much light each tile's plants let through. */
  readonly #tiles = new BoundedMap<number, Float32Array>(900);

  constructor(
    private readonly tileAt: (ix: number, iz: number) => ScatterTile,
    private readonly fell: Felling = (_, plants) => plants,
  ) {}

  /** How much stands above a square of `widthM` on average, from 0 under an open sky to 1. */
  at(x: number, z: number, widthM: number): number {
    const reach = Math.floor(widthM / (2 * stepM));
    const i0 = Math.floor(x / stepM);
    const j0 = Math.floor(z / stepM);
    const u = x / stepM - i0;
    const v = z / stepM - j0;
    let light = 0;
    for (let dj = -reach; dj <= reach + 1; dj++) {
      const across = dj === -reach ? 1 - v : dj === reach + 1 ? v : 1;
      for (let di = -reach; di <= reach + 1; di++) {
        const weight = across * (di === -reach ? 1 - u : di === reach + 1 ? u : 1);
        if (weight > 0) light += weight * this.#lightAt(i0 + di, j0 + dj);
      }
    }
    return 1 - light / (2 * reach + 1) ** 2;
  }

  /** Light at a node, through the crowns of all tiles that reach so far. */
  #lightAt(i: number, j: number): number {
    let light = 1;
    for (let iz = Math.floor((j - margin) / cells); iz <= Math.floor((j + margin) / cells); iz++) {
      for (let ix = Math.floor((i - margin) / cells); ix <= Math.floor((i + margin) / cells); ix++) {
        const key = cellKey(ix, iz);
        let tile = this.#tiles.get(key);
        if (!tile) this.#tiles.set(key, (tile = lightBelow(this.tileAt(ix, iz), this.fell)));
        light *= tile[(j - iz * cells + margin) * side + i - ix * cells + margin];
      }
    }
    return light;
  }
}

function lightBelow({ ix, iz, layers }: ScatterTile, fell: Felling): Float32Array {
  const light = new Float32Array(side * side).fill(1);
  for (const [kind, depth, usualM] of shades) {
    const plants = fell(kind, layers[kind], ix, iz);
    for (let k = 0; k < plants.length; k += 6) {
      const x = (plants[k] - ix * tileM) / stepM + margin;
      const z = (plants[k + 2] - iz * tileM) / stepM + margin;
      const reach = Math.min(margin, (usualM * plants[k + 4]) / stepM);
      for (let j = Math.max(0, Math.ceil(z - reach)); j <= Math.min(side - 1, z + reach); j++) {
        for (let i = Math.max(0, Math.ceil(x - reach)); i <= Math.min(side - 1, x + reach); i++) {
          const away = Math.sqrt((i - x) ** 2 + (j - z) ** 2);
          light[j * side + i] *= 1 - depth * (1 - smoothStep(0.3 * reach, reach, away));
        }
      }
    }
  }
  return light;
}

import { smoothStep } from "../../core/easing";
import type { ScatterKind, ScatterTile } from "../records";
import { BoundedMap } from "../space/boundedMap";
import { cellKey, tileM } from "../space/cells";

const stepM = 4;
const cells = tileM / stepM;
/** No crown reaches further. */
const marginM = 12;
/** How dark it is below each thing of scale 1, and how far its shade reaches. */
const shades: Partial<Readonly<Record<ScatterKind, readonly [depth: number, reachM: number]>>> = {
  broadleaf: [0.9, 7], pine: [0.9, 5.5], poplar: [0.85, 4.5], bush: [0.6, 3.6], rock: [0.4, 3],
};

/** How much stands above each place, on a grid of 4 m: the ground below is darker and bears leaves in place of grass. */
export class Canopy {
  readonly #blocks = new BoundedMap<number, Float32Array>(900);

  constructor(private readonly tileAt: (ix: number, iz: number) => ScatterTile) {}

  /** From 0 under an open sky to 1, as the mean of a square of about `widthM`. */
  at(x: number, z: number, widthM: number): number {
    const reach = Math.round(widthM / (2 * stepM));
    const i = x / stepM;
    const j = z / stepM;
    const i0 = Math.floor(i);
    const j0 = Math.floor(j);
    const u = i - i0;
    const v = j - j0;
    let sum = 0;
    for (let dj = -reach; dj <= reach + 1; dj++) {
      const weight = dj === -reach ? 1 - v : dj === reach + 1 ? v : 1;
      if (weight === 0) continue;
      for (let di = -reach; di <= reach + 1; di++) {
        sum += weight * (di === -reach ? 1 - u : di === reach + 1 ? u : 1) * this.#node(i0 + di, j0 + dj);
      }
    }
    return sum / (2 * reach + 1) ** 2;
  }

  #node(i: number, j: number): number {
    const ix = Math.floor(i / cells);
    const iz = Math.floor(j / cells);
    const key = cellKey(ix, iz);
    let block = this.#blocks.get(key);
    if (!block) this.#blocks.set(key, block = this.#shade(ix, iz));
    return block[(j - iz * cells) * cells + i - ix * cells];
  }

  #shade(ix: number, iz: number): Float32Array {
    const open = new Float32Array(cells * cells).fill(1);
    const [x0, z0] = [ix * tileM, iz * tileM];
    for (let dx = -1; dx <= 1; dx++) {
      for (let dz = -1; dz <= 1; dz++) {
        const { layers } = this.tileAt(ix + dx, iz + dz);
        for (const [kind, [depth, reachM]] of Object.entries(shades) as [ScatterKind, readonly [number, number]][]) {
          const plants = layers[kind];
          for (let k = 0; k < plants.length; k += 6) {
            const x = plants[k] - x0;
            const z = plants[k + 2] - z0;
            if (x > -marginM && x < tileM + marginM && z > -marginM && z < tileM + marginM) dim(open, x, z, depth, Math.min(marginM, reachM * plants[k + 4]));
          }
        }
      }
    }
    return open.map((light) => 1 - light);
  }
}

function dim(open: Float32Array, x: number, z: number, depth: number, reachM: number): void {
  const last = (at: number) => Math.min(cells - 1, Math.floor((at + reachM) / stepM));
  const first = (at: number) => Math.max(0, Math.ceil((at - reachM) / stepM));
  for (let j = first(z); j <= last(z); j++) {
    for (let i = first(x); i <= last(x); i++) {
      open[j * cells + i] *= 1 - depth * (1 - smoothStep(0.3 * reachM, reachM, Math.hypot(i * stepM - x, j * stepM - z)));
    }
  }
}

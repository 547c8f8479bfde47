import { type BufferGeometry, type Color, InstancedMesh, type Material } from "three";
import { instanceList } from "./instanceList";
import type { Casting, ShadowReach } from "./shadowReach";

const matrixSize = 16;
const tintSize = 3;
/**
 * How much plants of one form differ: `height` and `girth` as shares of a plant's own, `lean` as the range in which its
 * top leans aside, as a share of its height.
 */
export interface Variety {
  height: number;
  girth: number;
  lean: number;
}

/**
 * Plants of one form, drawn in one call. Its lists are written anew as the rider moves, and grow with what stands
 * around them.
 */
export class PlantMesh implements Casting {
  readonly mesh: InstancedMesh;
  casting = 0;
  sharp = 0;
  /** Differences between the plants. None is stouter than its model. */
  variety: Variety | undefined;
  /** Number of plants added since `empty`, also those that found no room. */
  #wanted = 0;

  constructor(
    geometry: BufferGeometry,
    material: Material,
    capacity: number,
    private readonly max: number,
  ) {
    this.mesh = Object.assign(new InstancedMesh(geometry, material, 0), {
      visible: false,
      frustumCulled: false,
      receiveShadow: true,
      matrixAutoUpdate: false,
    });
    this.#giveRoom(Math.max(1, capacity));
  }

  empty(): void {
    this.#wanted = this.casting = this.sharp = 0;
  }

  /**
   * Adds a plant of a tile's list. `calm`, 0 to 1, is how much its tint is like the first of the palette. `shadows` is
   * given for plants that cast one.
   */
  add(
    items: Float32Array,
    at: number,
    slopes: Float32Array | undefined,
    palette: readonly Color[],
    calm: number,
    shadows: ShadowReach | undefined,
  ): void {
    const {
      instanceMatrix: { array: matrix, count },
      instanceColor,
    } = this.mesh;
    let index = this.#wanted++;
    if (index >= count) return;
    if (shadows) {
      index = this.#makeWay(this.casting++, index);
      if (shadows.touches(items, at)) index = this.#makeWay(this.sharp++, index);
    }
    const yaw = items[at + 3];
    const scale = items[at + 4];
    const pick = items[at + 5];
    const { variety } = this;
    const wide = variety ? scale * (1 - variety.girth * ((pick * 23.7) % 1)) : scale;
    const cos = Math.cos(yaw) * wide;
    const sin = Math.sin(yaw) * wide;
    const m = index * matrixSize;
    matrix[m] = cos;
    matrix[m + 2] = -sin;
    matrix[m + 5] = variety ? scale * (1 + variety.height * (((pick * 91.3) % 1) - 0.5)) : scale;
    matrix[m + 8] = sin;
    matrix[m + 10] = cos;
    matrix[m + 12] = items[at];
    matrix[m + 13] = items[at + 1];
    matrix[m + 14] = items[at + 2];
    matrix[m + 15] = 1;
    if (variety) {
      matrix[m + 4] = scale * variety.lean * (((pick * 57.1) % 1) - 0.5);
      matrix[m + 6] = scale * variety.lean * (((pick * 37.9) % 1) - 0.5);
    }
    if (slopes) {
      const s = at / 3;
      matrix[m + 1] = slopes[s + 1] * scale;
      matrix[m + 9] = slopes[s] * scale;
    }
    const colour = palette[Math.min(palette.length - 1, Math.floor(pick * palette.length))];
    const light = (0.85 + 0.3 * ((pick * 7.31) % 1)) * (1 - calm);
    const [first] = palette;
    const tints = instanceColor!.array;
    const c = index * tintSize;
    tints[c] = colour.r * light + first.r * calm;
    tints[c + 1] = colour.g * light + first.g * calm;
    tints[c + 2] = colour.b * light + first.b * calm;
  }

  /** Returns whether there is more room now, and the plants have to be added anew. */
  growToFit(): boolean {
    return this.#wanted > this.mesh.instanceMatrix.count && this.grow(this.#wanted);
  }

  /**
   * Makes room for the wanted number and a few more, up to `max`. Mesh and material stay, so that nothing waits for its
   * shader.
   */
  grow(wanted: number): boolean {
    const { max, mesh } = this;
    let capacity = 256;
    while (capacity < 1.2 * wanted && capacity < max) capacity *= 2;
    capacity = Math.min(capacity, max);
    if (capacity <= mesh.instanceMatrix.count) return false;
    mesh.dispose();
    this.#giveRoom(capacity);
    return true;
  }

  show(): void {
    const {
      mesh,
      mesh: { instanceMatrix, instanceColor },
    } = this;
    mesh.count = Math.min(this.#wanted, instanceMatrix.count);
    mesh.visible = mesh.count > 0;
    if (mesh.count === 0) return;
    instanceMatrix.updateRanges[0].count = mesh.count * matrixSize;
    instanceColor!.updateRanges[0].count = mesh.count * tintSize;
    instanceMatrix.needsUpdate = instanceColor!.needsUpdate = true;
  }

  #giveRoom(capacity: number): void {
    this.mesh.instanceMatrix = instanceList(new Float32Array(capacity * matrixSize), matrixSize);
    this.mesh.instanceColor = instanceList(new Float32Array(capacity * tintSize), tintSize);
  }

  /** Moves the plant at `from` to the free place `to`, and returns `from`, which is free now. */
  #makeWay(from: number, to: number): number {
    if (from === to) return from;
    const { instanceMatrix, instanceColor } = this.mesh;
    instanceMatrix.array.copyWithin(to * matrixSize, from * matrixSize, (from + 1) * matrixSize);
    instanceColor!.array.copyWithin(to * tintSize, from * tintSize, (from + 1) * tintSize);
    return from;
  }
}

import { InstancedMesh, type Material } from "three";
import type { SightData } from "../../../landscape/buildSite";
import { unmirroredLayer } from "../../../shaders/mirrors";
import { instanceList } from "../layer/instanceList";
import type { CoverForm } from "./coverForms";
import { plantAt } from "./coverPlants";

const { x, y, z, cos, sin, scale, keep, tone } = plantAt;
const [matrixSize, dataSize, footSize] = [16, 3, 4];

/**
 * Lists of one mesh: transforms, data for the shader, and the ground's colour with the share of open sky, as square
 * roots in bytes.
 */
interface Lists {
  matrix: Float32Array;
  data: Float32Array;
  foot: Uint8Array;
}

const lists = (capacity: number): Lists => ({
  matrix: new Float32Array(capacity * matrixSize),
  data: new Float32Array(capacity * dataSize),
  foot: new Uint8Array(capacity * footSize),
});

/** All plants of one form. What is written stays hidden until `swap`. */
export class CoverMesh {
  readonly mesh: InstancedMesh;
  readonly #capacity: number;
  readonly #foot;
  #back: Lists | undefined;
  #written = 0;

  constructor({ geometry, capacity }: CoverForm, material: Material) {
    this.#capacity = capacity;
    const { matrix, data, foot } = lists(capacity);
    this.#foot = instanceList(foot, footSize, true);
    const mesh = (this.mesh = new InstancedMesh(geometry.setAttribute("aFoot", this.#foot), material, 0));
    mesh.instanceMatrix = instanceList(matrix, matrixSize);
    mesh.instanceColor = instanceList(data, dataSize);
    Object.assign(mesh, { visible: false, frustumCulled: false, receiveShadow: true, matrixAutoUpdate: false });
    mesh.layers.set(unmirroredLayer);
    // Grass hides no rider.
    (mesh.userData as SightData).sight = null;
  }

  begin(): void {
    this.#back ??= lists(this.#capacity);
    this.#written = 0;
  }

  /**
   * Takes over a plant from a list of `CoverPlants`, unless there is no room left. It shows between two distances,
   * which stand in `bands` from `band` on.
   */
  write(plants: Float32Array, at: number, bands: Float64Array, band: number): void {
    const index = this.#written;
    if (index >= this.#capacity) return;
    this.#written = index + 1;
    const { matrix, data, foot } = this.#back!;
    const m = index * matrixSize;
    matrix[m] = matrix[m + 10] = plants[at + cos];
    matrix[m + 2] = -plants[at + sin];
    matrix[m + 8] = plants[at + sin];
    matrix[m + 5] = plants[at + scale];
    matrix[m + 12] = plants[at + x];
    matrix[m + 13] = plants[at + y];
    matrix[m + 14] = plants[at + z];
    matrix[m + 15] = 1;
    const d = index * dataSize;
    data[d] = plants[at + keep];
    data[d + 1] = bands[band];
    data[d + 2] = bands[band + 1];
    const f = index * footSize;
    for (let k = 0; k < footSize; k++) foot[f + k] = 255.5 * Math.sqrt(Math.min(1, plants[at + tone + k]));
  }

  /** Shows what was written. What was on show until now is overwritten next. */
  swap(): void {
    const {
      mesh,
      mesh: { instanceMatrix, instanceColor },
    } = this;
    const back = this.#back!;
    const { matrix, data, foot } = back;
    back.matrix = instanceMatrix.array as Float32Array;
    back.data = instanceColor!.array as Float32Array;
    back.foot = this.#foot.array as Uint8Array;
    instanceMatrix.array = matrix;
    instanceColor!.array = data;
    this.#foot.array = foot;
    mesh.count = this.#written;
    mesh.visible = mesh.count > 0;
    if (mesh.count === 0) return;
    instanceMatrix.updateRanges[0].count = mesh.count * matrixSize;
    instanceColor!.updateRanges[0].count = mesh.count * dataSize;
    this.#foot.updateRanges[0].count = mesh.count * footSize;
    instanceMatrix.needsUpdate = instanceColor!.needsUpdate = this.#foot.needsUpdate = true;
  }

  dispose(): void {
    this.mesh.geometry.dispose();
    this.mesh.dispose();
  }
}

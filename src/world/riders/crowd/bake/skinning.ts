import { Matrix4 } from "three";
import type { PersonMesh } from "./personMesh";

/** Works out where all vertices are while the bones stand as they do now. */
export class Skinning {
  readonly positions: Float32Array;
  readonly normals: Float32Array;
  readonly #matrices: Float64Array;
  readonly #matrix = new Matrix4();

  constructor(private readonly mesh: PersonMesh) {
    this.positions = new Float32Array(3 * mesh.count);
    this.normals = new Float32Array(3 * mesh.count);
    this.#matrices = new Float64Array(12 * mesh.bones.length);
  }

  /** `fit` leads from the model's space to that of the result, and scales evenly. The bones' world matrices must be up to date. */
  pose(fit: Matrix4): void {
    const { mesh: { bones, count, positions: from, normals: restNormals, joints, weights }, positions, normals } = this;
    const matrices = this.#matrices;
    for (const [i, { bone, inverse }] of bones.entries()) {
      const { elements: e } = this.#matrix.multiplyMatrices(fit, bone.matrixWorld).multiply(inverse);
      for (let column = 0; column < 4; column++) for (let row = 0; row < 3; row++) matrices[12 * i + 3 * column + row] = e[4 * column + row];
    }
    const m = new Float64Array(12);
    for (let vertex = 0; vertex < count; vertex++) {
      m.fill(0);
      for (let k = 4 * vertex; k < 4 * vertex + 4; k++) {
        const weight = weights[k];
        if (weight === 0) continue;
        for (let i = 0, at = 12 * joints[k]; i < 12; i++) m[i] += weight * matrices[at + i];
      }
      const at = 3 * vertex;
      const x = from[at];
      const y = from[at + 1];
      const z = from[at + 2];
      positions[at] = m[0] * x + m[3] * y + m[6] * z + m[9];
      positions[at + 1] = m[1] * x + m[4] * y + m[7] * z + m[10];
      positions[at + 2] = m[2] * x + m[5] * y + m[8] * z + m[11];
      const nx = restNormals[at];
      const ny = restNormals[at + 1];
      const nz = restNormals[at + 2];
      const sx = m[0] * nx + m[3] * ny + m[6] * nz;
      const sy = m[1] * nx + m[4] * ny + m[7] * nz;
      const sz = m[2] * nx + m[5] * ny + m[8] * nz;
      const length = Math.sqrt(sx * sx + sy * sy + sz * sz) || 1;
      normals[at] = sx / length;
      normals[at + 1] = sy / length;
      normals[at + 2] = sz / length;
    }
  }
}

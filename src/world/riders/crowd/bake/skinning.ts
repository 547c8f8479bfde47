import { Matrix4 } from "three";
import type { PersonMesh } from "./personMesh";

/** Numbers of a bone's matrix: three for each of its four columns. */
export const boneSize = 12;

/** Works out where all vertices are while the bones stand as they do now. */
export class Skinning {
  readonly positions: Float32Array;
  readonly normals: Float32Array;
  /** Matrix of each bone, from rest to its place now. */
  readonly bones: Float32Array;
  readonly #matrix = new Matrix4();

  constructor(private readonly mesh: PersonMesh) {
    this.positions = new Float32Array(3 * mesh.count);
    this.normals = new Float32Array(3 * mesh.count);
    this.bones = new Float32Array(boneSize * mesh.bones.length);
  }

  /**
   * Moves all vertices with the bones, whose world matrices must be up to date. `fit` leads from the model's space to
   * that of the result, and scales evenly.
   */
  pose(fit: Matrix4): void {
    const {
      mesh: { bones, count, positions: from, normals: restNormals, joints, weights },
      positions,
      normals,
      bones: m,
    } = this;
    for (const [i, { bone, inverse }] of bones.entries()) {
      const { elements: e } = this.#matrix.multiplyMatrices(fit, bone.matrixWorld).multiply(inverse);
      for (let column = 0; column < 4; column++)
        for (let row = 0; row < 3; row++) m[boneSize * i + 3 * column + row] = e[4 * column + row];
    }
    // A figure has thousands of vertices in a hundred poses: plain numbers take a third of the time.
    for (let vertex = 0, at = 0; vertex < count; vertex++, at += 3) {
      const x = from[at];
      const y = from[at + 1];
      const z = from[at + 2];
      const u = restNormals[at];
      const v = restNormals[at + 1];
      const w = restNormals[at + 2];
      let px = 0;
      let py = 0;
      let pz = 0;
      let nx = 0;
      let ny = 0;
      let nz = 0;
      for (let k = 4 * vertex; k < 4 * vertex + 4; k++) {
        const weight = weights[k];
        if (weight === 0) continue;
        const b = boneSize * joints[k];
        px += weight * (m[b] * x + m[b + 3] * y + m[b + 6] * z + m[b + 9]);
        py += weight * (m[b + 1] * x + m[b + 4] * y + m[b + 7] * z + m[b + 10]);
        pz += weight * (m[b + 2] * x + m[b + 5] * y + m[b + 8] * z + m[b + 11]);
        nx += weight * (m[b] * u + m[b + 3] * v + m[b + 6] * w);
        ny += weight * (m[b + 1] * u + m[b + 4] * v + m[b + 7] * w);
        nz += weight * (m[b + 2] * u + m[b + 5] * v + m[b + 8] * w);
      }
      positions[at] = px;
      positions[at + 1] = py;
      positions[at + 2] = pz;
      const length = Math.sqrt(nx * nx + ny * ny + nz * nz) || 1;
      normals[at] = nx / length;
      normals[at + 1] = ny / length;
      normals[at + 2] = nz / length;
    }
  }
}

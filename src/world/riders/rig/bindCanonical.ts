import { BufferAttribute, type BufferGeometry, type Matrix4, Vector3 } from "three";

const [rest, moved, bound] = [new Vector3(), new Vector3(), new Vector3()];

/**
 * Moves the vertices of what lies on the skin, such as a zip, to where the bones expect the unposed skin. `places` are
 * those on the resting body, `matrices` the model's `toBind`.
 */
export function bindCanonical(geometry: BufferGeometry, places: ArrayLike<number>, matrices: readonly Matrix4[]): void {
  const { skinIndex, skinWeight } = geometry.attributes;
  const positions = new Float32Array(places.length);
  for (let vertex = 0; vertex < places.length / 3; vertex++) {
    rest.set(places[3 * vertex], places[3 * vertex + 1], places[3 * vertex + 2]);
    bound.set(0, 0, 0);
    let whole = 0;
    for (let k = 0; k < 4; k++) {
      const weight = skinWeight.getComponent(vertex, k);
      const matrix = matrices[skinIndex.getComponent(vertex, k)] as Matrix4 | undefined;
      if (weight <= 0 || !matrix) continue;
      bound.addScaledVector(moved.copy(rest).applyMatrix4(matrix), weight);
      whole += weight;
    }
    (whole > 0 ? bound.divideScalar(whole) : rest).toArray(positions, 3 * vertex);
  }
  geometry.setAttribute("position", new BufferAttribute(positions, 3)).computeVertexNormals();
  geometry.computeBoundingSphere();
}

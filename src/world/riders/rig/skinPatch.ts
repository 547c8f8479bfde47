import { type BufferGeometry, type Skeleton, Vector3 } from "three";

const [point, moved] = [new Vector3(), new Vector3()];

/** Some of a body's skin, followed vertex by vertex as the bones move. */
export class SkinPatch {
  readonly #vertices: { at: Vector3; bones: readonly (readonly [bone: number, weight: number])[] }[] = [];

  constructor(
    { attributes: { position, skinIndex, skinWeight } }: BufferGeometry,
    isWanted: (vertex: number) => boolean,
  ) {
    for (let i = 0; i < position.count; i++) {
      if (!isWanted(i)) continue;
      const bones = [0, 1, 2, 3]
        .map((k) => [skinIndex.getComponent(i, k), skinWeight.getComponent(i, k)] as const)
        .filter(([, weight]) => weight > 0);
      const whole = bones.reduce((sum, [, weight]) => sum + weight, 0);
      this.#vertices.push({
        at: new Vector3().fromBufferAttribute(position, i),
        bones: bones.map(([bone, weight]) => [bone, weight / whole]),
      });
    }
  }

  get size(): number {
    return this.#vertices.length;
  }

  /** Calls `see` with the place of each vertex as it is now, in the figure's space. The vector is used again. */
  forEach({ bones, boneInverses }: Skeleton, see: (at: Vector3, vertex: number) => void): void {
    const matrices = bones.map((bone, i) => bone.matrixWorld.clone().multiply(boneInverses[i]));
    for (const [i, { at, bones: influences }] of this.#vertices.entries()) {
      moved.set(0, 0, 0);
      for (const [bone, weight] of influences)
        moved.addScaledVector(point.copy(at).applyMatrix4(matrices[bone]), weight);
      see(moved, i);
    }
  }
}

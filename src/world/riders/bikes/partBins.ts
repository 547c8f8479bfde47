import { type BufferGeometry, type Matrix4, Mesh, type Object3D } from "three";
import type { Steps } from "../../../core/steps";
import { joinGeometries } from "../../mesh/joinGeometries";
import type { BikeMaterials } from "./bikeMaterials";

type Bin = keyof BikeMaterials;

/** Whatever takes the pieces of a part. */
export type PieceTaker = Pick<PartBins, "add">;

/** Gathers pieces by their material, so that each becomes one mesh. */
export class PartBins {
  readonly #bins = new Map<Bin, BufferGeometry[]>();

  /** With `isLow` everything lands in one bin. */
  constructor(private readonly isLow: boolean) {}

  add(bin: Bin, ...pieces: readonly BufferGeometry[]): void {
    const name = this.isLow ? "low" : bin;
    const known = this.#bins.get(name);
    if (known) known.push(...pieces);
    else this.#bins.set(name, [...pieces]);
  }

  /** Hangs a mesh for each bin below a node. The matrix leads from the space of the pieces to that of the node. */
  *into(parent: Object3D, materials: BikeMaterials, castShadow: boolean, matrix?: Matrix4): Steps {
    for (const [name, pieces] of this.#bins) {
      yield;
      const joined = joinGeometries(pieces);
      for (const piece of pieces) piece.dispose();
      if (!joined) continue;
      if (matrix) joined.applyMatrix4(matrix);
      joined.computeBoundingSphere();
      const mesh = new Mesh(joined, materials[name]);
      mesh.name = `bike-${name}`;
      mesh.castShadow = castShadow;
      parent.add(mesh);
    }
  }
}

import { BufferGeometry } from "three";
import { attributeOf, emptyList, normalBytes } from "./floatLists";

/** The triangles of a geometry to come: each has a colour, and wears one cell of a sheet with surfaces. */
export class TiledFaces {
  readonly positions = emptyList();
  readonly normals = emptyList();
  readonly colours = emptyList();
  readonly tiles = emptyList();
  readonly cells = emptyList();

  get triangles(): number { return this.positions.n / 9; }

  /** A copy: there may come more. */
  toGeometry(): BufferGeometry {
    const made = new BufferGeometry()
      .setAttribute("position", attributeOf(this.positions, 3))
      .setAttribute("normal", normalBytes(this.normals))
      .setAttribute("color", attributeOf(this.colours, 3))
      .setAttribute("uv", attributeOf(this.tiles, 2))
      .setAttribute("aTile", attributeOf(this.cells, 2));
    made.computeBoundingSphere();
    made.computeBoundingBox();
    return made;
  }
}

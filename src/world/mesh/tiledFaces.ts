import { BufferGeometry } from "three";
import { type Steps, whole } from "../../core/steps";
import { append, attributeOf, cellShorts, emptyList, fanIndex, normalBytes, pushPoints, repeat } from "./floatLists";

/** Collects the faces of a geometry. Each has a colour, and shows one cell of a sheet with surfaces. */
export class TiledFaces {
  readonly #positions = emptyList();
  readonly #normals = emptyList();
  readonly #colours = emptyList();
  readonly #tiles = emptyList();
  /** One entry for each polygon. */
  readonly #cells = emptyList();
  /** Number of corners of each polygon. */
  readonly #polygons: number[] = [];
  #triangles = 0;

  get triangles(): number {
    return this.#triangles;
  }

  /**
   * Adds a convex face. Places and tiles are lists for all points, of which `order` takes some; normals and colours as
   * well, or one for the whole face.
   */
  add(
    order: readonly number[],
    places: readonly number[],
    normals: readonly number[],
    colours: readonly number[],
    tiles: readonly number[],
    cell: readonly number[],
  ): void {
    const { length } = order;
    pushPoints(this.#positions, 3, places, order);
    if (normals.length === 3) repeat(this.#normals, 3, normals, length);
    else pushPoints(this.#normals, 3, normals, order);
    if (colours.length === 3) repeat(this.#colours, 3, colours, length);
    else pushPoints(this.#colours, 3, colours, order);
    pushPoints(this.#tiles, 2, tiles, order);
    append(this.#cells, cell, 2);
    this.#polygons.push(length);
    this.#triangles += length - 2;
  }

  /** Makes a copy, as more faces may come. */
  toGeometry(): BufferGeometry {
    return whole(this.geometrySteps());
  }

  /** Does the work of `toGeometry` a little at a time, for whole churches. */
  *geometrySteps(): Steps<BufferGeometry> {
    const made = new BufferGeometry();
    made.setAttribute("position", yield* attributeOf(this.#positions, 3));
    made.setAttribute("normal", yield* normalBytes(this.#normals));
    made.setAttribute("color", yield* attributeOf(this.#colours, 3));
    made.setAttribute("uv", yield* attributeOf(this.#tiles, 2));
    made.setAttribute("aTile", yield* cellShorts(this.#cells, this.#polygons));
    made.setIndex(yield* fanIndex(this.#polygons, this.#positions.n / 3, this.#triangles));
    yield;
    made.computeBoundingSphere();
    made.computeBoundingBox();
    return made;
  }
}

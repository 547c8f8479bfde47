import { BufferAttribute, BufferGeometry } from "three";
import type { LinearColour } from "../../../core/colour";
import { joinGeometries } from "../../mesh/joinGeometries";
import type { Paint } from "./paints";

/** Something rigid that hangs on one joint. */
export interface Piece {
  /** In the joint's own space, with an index and normals. */
  geometry: BufferGeometry;
  paint: Paint | ((vertex: number) => Paint);
  isShiny?: boolean;
}

/**
 * All pieces of a figure as one mesh: its joints move them like bones. What differs from rider to rider is only the
 * colours.
 */
export class JointedShape {
  readonly #joined: BufferGeometry;
  readonly #paints: Paint[] = [];
  /** For each vertex the number of its paint. */
  readonly #paintOf: Uint8Array;
  readonly #gloss: Uint8Array;

  /** One list of pieces for each joint. The pieces are used up. */
  constructor(joints: readonly (readonly Piece[])[]) {
    const pieces = joints.flat();
    for (const { geometry } of pieces) {
      for (const name of Object.keys(geometry.attributes))
        if (name !== "position" && name !== "normal") geometry.deleteAttribute(name);
    }
    const joined = joinGeometries(pieces.map(({ geometry }) => geometry));
    if (!joined) throw new Error("a piece without index or normals");
    this.#joined = joined;
    const { count } = joined.attributes.position;
    this.#paintOf = new Uint8Array(count);
    this.#gloss = new Uint8Array(count);
    const bones = new Uint8Array(4 * count);
    const weights = new Uint8Array(4 * count);
    let at = 0;
    for (const [joint, hung] of joints.entries()) {
      for (const { geometry, paint, isShiny = false } of hung) {
        for (let vertex = 0; vertex < geometry.attributes.position.count; vertex++, at++) {
          this.#paintOf[at] = this.#numberOf(typeof paint === "function" ? paint(vertex) : paint);
          this.#gloss[at] = isShiny ? 1 : 0;
          bones[4 * at] = joint;
          weights[4 * at] = 255;
        }
        geometry.dispose();
      }
    }
    joined
      .setAttribute("skinIndex", new BufferAttribute(bones, 4))
      .setAttribute("skinWeight", new BufferAttribute(weights, 4, true));
  }

  get triangles(): number {
    return this.#joined.index!.count / 3;
  }

  /** Creates the shape in a rider's colours, whose fourth value is the gloss. */
  painted(light: (paint: Paint) => LinearColour): BufferGeometry {
    const palette = this.#paints.map(light);
    const colours = new Float32Array(4 * this.#paintOf.length);
    for (let i = 0; i < this.#paintOf.length; i++) {
      const [red, green, blue] = palette[this.#paintOf[i]];
      colours[4 * i] = red;
      colours[4 * i + 1] = green;
      colours[4 * i + 2] = blue;
      colours[4 * i + 3] = this.#gloss[i];
    }
    const geometry = new BufferGeometry();
    for (const [name, { array, itemSize, normalized }] of Object.entries(this.#joined.attributes)) {
      geometry.setAttribute(name, new BufferAttribute(array, itemSize, normalized));
    }
    return geometry
      .setAttribute("color", new BufferAttribute(colours, 4))
      .setIndex(new BufferAttribute(this.#joined.index!.array, 1));
  }

  #numberOf(paint: Paint): number {
    const known = this.#paints.indexOf(paint);
    return known < 0 ? this.#paints.push(paint) - 1 : known;
  }
}

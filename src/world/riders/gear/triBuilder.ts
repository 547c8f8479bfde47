import { BufferAttribute, BufferGeometry, Float32BufferAttribute, Vector3 } from "three";
import type { LinearColour } from "../../../core/colour";

type Corners<T> = readonly [T, T, T];
export type FourCorners = readonly [Vector3, Vector3, Vector3, Vector3];

const [first, second, sum] = [new Vector3(), new Vector3(), new Vector3()];
const white: LinearColour = [1, 1, 1];

/** Gathers triangles of a rider's gear, three vertices for each. */
export class TriBuilder {
  readonly positions: number[] = [];
  readonly normals: number[] = [];
  readonly colours: number[] = [];

  get triangles(): number {
    return this.positions.length / 9;
  }

  push({ x, y, z }: Vector3, normal: Vector3, [red, green, blue]: Readonly<LinearColour>): void {
    this.positions.push(x, y, z);
    this.normals.push(normal.x, normal.y, normal.z);
    this.colours.push(red, green, blue);
  }

  /** Adds a triangle that faces where its normals point, in whatever order the corners come. */
  tri([a, b, c]: Corners<Vector3>, [na, nb, nc]: Corners<Vector3>, colour: Readonly<LinearColour>): void {
    const isOutwards = first.subVectors(b, a).cross(second.subVectors(c, a)).dot(sum.copy(na).add(nb).add(nc)) >= 0;
    this.push(a, na, colour);
    this.push(isOutwards ? b : c, isOutwards ? nb : nc, colour);
    this.push(isOutwards ? c : b, isOutwards ? nc : nb, colour);
  }

  quad([a, b, c, d]: FourCorners, normals: Vector3 | FourCorners, colour: Readonly<LinearColour>): void {
    const [na, nb, nc, nd] = normals instanceof Vector3 ? [normals, normals, normals, normals] : normals;
    this.tri([a, b, c], [na, nb, nc], colour);
    this.tri([a, c, d], [na, nc, nd], colour);
  }

  /** Takes over a geometry and frees it. Without a colour it keeps its own. */
  addGeometry(geometry: BufferGeometry, colour?: Readonly<LinearColour>): void {
    const flat = geometry.index ? geometry.toNonIndexed() : geometry;
    if (!("normal" in flat.attributes)) flat.computeVertexNormals();
    const { position, normal, color } = flat.attributes as Partial<typeof flat.attributes>;
    const [at, towards] = [new Vector3(), new Vector3()];
    for (let i = 0; i < position!.count; i++) {
      const own = colour ?? (color ? ([color.getX(i), color.getY(i), color.getZ(i)] as const) : white);
      this.push(at.fromBufferAttribute(position!, i), towards.fromBufferAttribute(normal!, i), own as LinearColour);
    }
    geometry.dispose();
  }

  append({ positions, normals, colours }: TriBuilder): void {
    for (const [to, from] of [
      [this.positions, positions],
      [this.normals, normals],
      [this.colours, colours],
    ] as const)
      for (const value of from) to.push(value);
  }

  /** Creates the geometry. The colours' fourth value is the gloss, from 0 for cloth to 1 for lacquer. */
  build(gloss = 0): BufferGeometry {
    const count = this.positions.length / 3;
    const colours = new Float32Array(4 * count).fill(gloss);
    for (let i = 0; i < count; i++) for (let k = 0; k < 3; k++) colours[4 * i + k] = this.colours[3 * i + k];
    const geometry = new BufferGeometry()
      .setAttribute("position", new Float32BufferAttribute(this.positions, 3))
      .setAttribute("normal", new Float32BufferAttribute(this.normals, 3))
      .setAttribute("color", new BufferAttribute(colours, 4));
    geometry.computeBoundingBox();
    geometry.computeBoundingSphere();
    return geometry;
  }
}

import { Matrix4, Vector3 } from "three";
import type { Chance } from "../chance";
import { addVertex, emptyMesh, type Mesh, placed } from "../mesh";
import type { Part } from "../model";
import type { Ramp } from "../ramp";
import { type Point, unit } from "../vectors";

/** Sides of a box, as one text, such as "-y-z". */
type Sides = string;

interface BoxOptions {
  /** Radians around X, Y and Z, by which the box is turned around its foot. */
  turned?: Point;
  shade?: number;
  /** Sides that are left out, because nobody sees them. */
  without?: Sides;
}

/**
 * Whatever is built of walls, boards and stones: houses, fences, carts. Each flat face has one shade, because the
 * program gives each triangle one colour: cut a face where the light changes, and nowhere else.
 */
export class Structure<Material extends string = string> {
  readonly #meshes = new Map<Material, Mesh>();
  #frame = new Matrix4();

  constructor(
    readonly paints: Readonly<Record<Material, Ramp>>,
    readonly chance: Chance,
  ) {}

  /** Runs `build`, and places all that it adds in this frame. */
  within(frame: Matrix4, build: () => void): void {
    const outer = this.#frame;
    this.#frame = outer.clone().multiply(frame);
    build();
    this.#frame = outer;
  }

  /**
   * Adds a flat face; its corners run anticlockwise as one looks at it. With `normals`, it is shaded as a part of
   * something round.
   */
  face(material: Material, corners: readonly Point[], shade = 0.5, normals?: readonly Point[]): void {
    const mesh = this.#meshOf(material);
    const places = corners.map(
      (corner) => new Vector3(...corner).applyMatrix4(this.#frame).toArray() as unknown as Point,
    );
    const normal = normalOf(places);
    const first = mesh.shades.length;
    places.forEach((place, i) => {
      addVertex(
        mesh,
        place,
        normals ? (new Vector3(...normals[i]).transformDirection(this.#frame).toArray() as unknown as Point) : normal,
        shade,
      );
    });
    for (let i = 2; i < places.length; i++) mesh.indices.push(first, first + i - 1, first + i);
  }

  /** Adds a box, such as a board, a beam or a stone: `at` is the middle of its foot. */
  box(
    material: Material,
    [width, height, depth]: Point,
    at: Point,
    { turned, shade = 0.5, without = "" }: BoxOptions = {},
  ): void {
    const [x, z] = [width / 2, depth / 2];
    this.within(placed({ at, turned }), () => {
      const side = (name: string, light: number, ...corners: Point[]) => {
        if (!without.includes(name)) this.face(material, corners, shade + light);
      };
      side("+z", 0, [-x, 0, z], [x, 0, z], [x, height, z], [-x, height, z]);
      side("-z", 0, [x, 0, -z], [-x, 0, -z], [-x, height, -z], [x, height, -z]);
      side("+x", -0.03, [x, 0, z], [x, 0, -z], [x, height, -z], [x, height, z]);
      side("-x", -0.03, [-x, 0, -z], [-x, 0, z], [-x, height, z], [-x, height, -z]);
      side("+y", 0.12, [-x, height, z], [x, height, z], [x, height, -z], [-x, height, -z]);
      side("-y", -0.25, [-x, 0, -z], [x, 0, -z], [x, 0, z], [-x, 0, z]);
    });
  }

  /** Adds a finished mesh: tubes, lathes and whatever else isn't flat. */
  add(material: Material, mesh: Readonly<Mesh>, shade?: number): void {
    const own = this.#meshOf(material);
    const first = own.shades.length;
    const place = new Vector3();
    for (let i = 0; i < mesh.shades.length; i++) {
      const at = place
        .fromArray(mesh.positions, 3 * i)
        .applyMatrix4(this.#frame)
        .toArray() as unknown as Point;
      const normal = place
        .fromArray(mesh.normals, 3 * i)
        .transformDirection(this.#frame)
        .toArray() as unknown as Point;
      addVertex(own, at, normal, shade ?? mesh.shades[i]);
    }
    for (const index of mesh.indices) own.indices.push(first + index);
  }

  parts(): Part[] {
    return [...this.#meshes].map(([material, mesh]) => ({ material, mesh, paint: { ramp: this.paints[material] } }));
  }

  #meshOf(material: Material): Mesh {
    const known = this.#meshes.get(material) ?? emptyMesh();
    this.#meshes.set(material, known);
    return known;
  }
}

/** Returns the normal of a flat face, also where two of its corners fall together. */
function normalOf(corners: readonly Point[]): Point {
  const sum: [number, number, number] = [0, 0, 0];
  corners.forEach(([x, y, z], i) => {
    const [nextX, nextY, nextZ] = corners[(i + 1) % corners.length];
    sum[0] += (y - nextY) * (z + nextZ);
    sum[1] += (z - nextZ) * (x + nextX);
    sum[2] += (x - nextX) * (y + nextY);
  });
  return unit(sum);
}

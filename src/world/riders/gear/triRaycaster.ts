import { Ray, Triangle, Vector3 } from "three";

const slabsPerM = 50;

/**
 * Finds where level rays meet a surface. Its triangles lie sorted in slabs of 2 cm, so that each ray sees only those at
 * its height.
 */
export class TriRaycaster {
  readonly #slabs = new Map<number, Triangle[]>();

  constructor(positions: ArrayLike<number>, index?: ArrayLike<number>) {
    const corner = (k: number) => new Vector3().fromArray(positions as number[], 3 * (index ? index[k] : k));
    for (let k = 0; k < (index ? index.length : positions.length / 3); k += 3) {
      const triangle = new Triangle(corner(k), corner(k + 1), corner(k + 2));
      const heights = [triangle.a.y, triangle.b.y, triangle.c.y];
      for (let slab = slabAt(Math.min(...heights)); slab <= slabAt(Math.max(...heights)); slab++) {
        const known = this.#slabs.get(slab);
        if (known) known.push(triangle);
        else this.#slabs.set(slab, [triangle]);
      }
    }
  }

  /** Finds the nearest place that a ray meets, with a normal that faces back to its origin. */
  hit(origin: Vector3, direction: Vector3): { point: Vector3; normal: Vector3 } | undefined {
    const ray = new Ray(origin, direction);
    const met = new Vector3();
    let nearest: { point: Vector3; triangle: Triangle; distance: number } | undefined;
    for (const triangle of this.#slabs.get(slabAt(origin.y)) ?? []) {
      if (!ray.intersectTriangle(triangle.a, triangle.b, triangle.c, false, met)) continue;
      const distance = met.distanceTo(origin);
      if (!nearest || distance < nearest.distance) nearest = { point: met.clone(), triangle, distance };
    }
    if (!nearest) return undefined;
    const normal = nearest.triangle.getNormal(new Vector3());
    return { point: nearest.point, normal: normal.dot(direction) > 0 ? normal.negate() : normal };
  }
}

const slabAt = (y: number): number => Math.floor(y * slabsPerM);

import { BufferAttribute, BufferGeometry } from "three";

/**
 * Radii of the rings of vertices, as shares of the disc's own. They crowd towards the shore, where the water changes
 * fastest.
 */
const rings = [0.25, 0.45, 0.55, 0.62, 0.68, 0.74, 0.79, 0.84, 0.88, 0.92, 0.96, 1];
const sides = 96;

/** Builds a level disc that faces up. */
export function lakeDiscGeometry(radius: number): BufferGeometry {
  const positions = [0, 0, 0];
  for (const ring of rings) {
    for (let k = 0; k < sides; k++) {
      const angle = (k / sides) * 2 * Math.PI;
      positions.push(Math.cos(angle) * ring * radius, 0, -Math.sin(angle) * ring * radius);
    }
  }
  const index: number[] = [];
  const corner = (ring: number, k: number) => 1 + ring * sides + (k % sides);
  for (let k = 0; k < sides; k++) {
    index.push(0, corner(0, k), corner(0, k + 1));
    for (let ring = 0; ring < rings.length - 1; ring++) {
      const [a, b, c, d] = [corner(ring, k), corner(ring + 1, k), corner(ring + 1, k + 1), corner(ring, k + 1)];
      index.push(a, b, c, a, c, d);
    }
  }
  const disc = new BufferGeometry()
    .setAttribute("position", new BufferAttribute(new Float32Array(positions), 3))
    .setAttribute("normal", new BufferAttribute(new Float32Array(positions.map((_, i) => (i % 3 === 1 ? 1 : 0))), 3))
    .setIndex(index);
  disc.computeBoundingSphere();
  return disc;
}

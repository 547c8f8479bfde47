import { BufferGeometry, CatmullRomCurve3, Float32BufferAttribute, Vector3 } from "three";

/**
 * An elliptic cross-section of a body that lies along x: its place on x, the height of its middle, half its height and
 * half its width.
 */
export type LoftRing = readonly [at: number, above: number, halfHeight: number, halfWidth: number];

/** A smooth body through ellipses. It lies along x; the first ring is where x is highest. */
export function loft(rings: readonly LoftRing[], steps: number, sides: number): BufferGeometry {
  const way = new CatmullRomCurve3(
    rings.map(([at, above]) => new Vector3(at, above)),
    false,
    "catmullrom",
  );
  const girth = new CatmullRomCurve3(
    rings.map(([, , height, width]) => new Vector3(height, width)),
    false,
    "catmullrom",
  );
  const places: number[] = [];
  const index: number[] = [];
  for (let k = 0; k <= steps; k++) {
    const { x, y } = way.getPoint(k / steps);
    const { x: height, y: width } = girth.getPoint(k / steps);
    for (let i = 0; i < sides; i++) {
      const angle = (2 * Math.PI * i) / sides;
      places.push(x, y + Math.max(0, height) * Math.cos(angle), Math.max(0, width) * Math.sin(angle));
      if (k === steps) continue;
      const here = k * sides + i;
      const next = k * sides + ((i + 1) % sides);
      index.push(here, here + sides, next, next, here + sides, next + sides);
    }
  }
  const body = new BufferGeometry().setAttribute("position", new Float32BufferAttribute(places, 3));
  body.setIndex(index);
  body.computeVertexNormals();
  return body;
}

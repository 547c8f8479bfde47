import { addVertex, emptyMesh, type Mesh } from "../mesh";
import { cross, plus, type Point, times, unit } from "../vectors";

/** Sawn wood at the end of a trunk, with its rings. */
export function sawnEnd(at: Point, facing: Point, radiusM: number, sides: number, rings: number): Mesh {
  const mesh = emptyMesh();
  const normal = unit(facing);
  const right = unit(cross(normal, [0.13, 0.31, 0.94]));
  const up = cross(normal, right);
  const corner = (ring: number, side: number, shade: number) => {
    const [turn, out] = [(side / sides) * 2 * Math.PI, (radiusM * ring) / rings];
    return addVertex(
      mesh,
      plus(at, plus(times(right, Math.cos(turn) * out), times(up, Math.sin(turn) * out))),
      normal,
      shade,
    );
  };
  for (let ring = 0; ring < rings; ring++) {
    const shade = ring === rings - 1 ? 0.1 : ring % 2 ? 0.55 : 0.9;
    for (let side = 0; side < sides; side++) {
      const [a, b, c, d] = [
        corner(ring, side, shade),
        corner(ring + 1, side, shade),
        corner(ring + 1, side + 1, shade),
        corner(ring, side + 1, shade),
      ];
      mesh.indices.push(a, b, c);
      if (ring > 0) mesh.indices.push(a, c, d);
    }
  }
  return mesh;
}

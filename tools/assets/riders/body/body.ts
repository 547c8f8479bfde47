import { smoothStep } from "../../../../src/core/easing";
import { type Box, joined, type Mesh, pointOf } from "../../kit/mesh";
import { polygonised } from "../../kit/polygonised";
import { ball, blended, normalAt, type Shape, turned } from "../../kit/shapes";
import type { Point } from "../../kit/vectors";
import { type Form, joints } from "./form";
import { head, neck } from "./head";
import { arms, feet, hands, legs } from "./limbs";
import { trunk } from "./trunk";

/** Shape of the whole body in a T-pose. */
export function bodyShape(form: Form): Shape {
  const side: Box = { min: [0.6, 1.35, -0.1], max: [0.9, 1.55, 0.1] };
  const body = blended(
    0.025,
    blended(
      0.045,
      near({ min: [0, 0.8, -0.2], max: [0.26, 1.6, 0.2] }, trunk(form)),
      near({ min: [0, 0.06, -0.14], max: [0.36, 1.02, 0.14] }, legs(form)),
      near({ min: [0.12, 1.37, -0.1], max: [0.75, 1.52, 0.08] }, arms(form)),
      near({ min: [0, 1.4, -0.12], max: [0.12, 1.72, 0.08] }, neck(form)),
    ),
    near(side, hands(form)),
    near({ min: [0, 1.55, -0.13], max: [0.1, 1.83, 0.13] }, head(form)),
    near({ min: [0.05, 0, -0.1], max: [0.34, 0.18, 0.2] }, feet(form)),
  );
  return blended(0.03, body, pad(form));
}

/** The pad that cycling shorts have between the legs. Without it, one would see through between seat and saddle. */
function pad({ isRider = false }: Form): Shape {
  const at: Point = [0, isRider ? 0.908 : 0.9, 0.024];
  return turned(ball(at, [0.074, 0.06, 0.11]), at, [-0.62, 0, 0]);
}

/**
 * Evaluates a shape only close to its box, which is that of the left half: further away the distance to the box is
 * enough.
 */
function near({ min, max }: Box, shape: Shape): Shape {
  return (x, y, z) => {
    const out = Math.abs(x);
    const away = Math.hypot(
      Math.max(min[0] - out, 0, out - max[0]),
      Math.max(min[1] - y, 0, y - max[1]),
      Math.max(min[2] - z, 0, z - max[2]),
    );
    return away > 0.06 ? away : shape(x, y, z);
  };
}

/**
 * Tells the simplification of the mesh where elbows and knees are: they look smooth while stretched, but need enough
 * rings of triangles to bend.
 */
const bendAt = ([x, y]: Point): number =>
  y > 1.3 ? smoothStep(-bendM, bendM, Math.abs(x) - joints.lowerarm[0]) : smoothStep(-bendM, bendM, y - joints.calf[1]);
const bendM = 0.06;

/** Level of detail: 0 for close by, 1 plainer, 2 for the distance. */
export type Fineness = 0 | 1 | 2;
const coarser = [1, 1.5, 2.4] as const;

interface Region {
  box: Box;
  cell: number;
  /**
   * Number of triangles for each fineness. Other riders' faces and fingers are small beside their backs and limbs, so
   * they lose most in the coarser ones.
   */
  triangles: readonly [number, number, number];
}

// Head, hands and the rest of the body, each with its own cell size. They overlap on the same surface, so that no seam
// shows.
const regions: readonly Region[] = [
  { box: { min: [-0.12, 1.53, -0.14], max: [0.12, 1.84, 0.14] }, cell: 0.0039, triangles: [4500, 1300, 330] },
  { box: { min: [0.69, 1.38, -0.08], max: [0.9, 1.5, 0.09] }, cell: 0.0036, triangles: [1250, 240, 60] },
  { box: { min: [-0.9, 1.38, -0.08], max: [-0.69, 1.5, 0.09] }, cell: 0.0036, triangles: [1250, 240, 60] },
  { box: { min: [-0.7, -0.03, -0.22], max: [0.7, 1.545, 0.22] }, cell: 0.0115, triangles: [6100, 2700, 790] },
];

export function bodyMesh(shape: Shape, fineness: Fineness): Mesh {
  const mesh = joined(
    ...regions.map(({ box, cell, triangles }) =>
      polygonised(shape, box, {
        cell: cell * coarser[fineness],
        triangles: triangles[fineness],
        keepEdge: true,
        bendAt,
      }),
    ),
  );
  return {
    ...mesh,
    normals: mesh.shades.flatMap((_, vertex) => {
      const at = pointOf(mesh.positions, vertex);
      // Normals are measured over some millimetres, as the triangles are large: a smaller crease would show as a dirty
      // spot.
      return normalAt(shape, at, at[1] > 1.58 ? 0.0025 : 0.006);
    }),
  };
}

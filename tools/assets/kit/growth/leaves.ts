import { smoothStep } from "../../../../src/core/easing";
import { clamp } from "../../../../src/core/numbers";
import type { Chance } from "../chance";
import { addVertex, emptyMesh, type Mesh } from "../mesh";
import { noise3 } from "../noise";
import { cross, minus, onSphere, plus, type Point, times, unit } from "../vectors";
import { coarseBall, facesOfBall } from "./ball";

/** A ball of twigs and leaves, one of many in a crown. */
export interface Clump {
  at: Point;
  radius: Point;
}

/** A crown as a whole: its outside is light, its inside dark. */
export interface Outline {
  middle: Point;
  reach: Point;
}

export interface LeafLook {
  /** One for each leaf. */
  triangles: number;
  /** Half the length of a leaf, or of a spray of them. */
  leafM: number;
  /** Breadth against length. */
  breadth?: number;
  /** 0: every way, 1: hanging. */
  hang?: number;
}

/** The inside of each clump, so that no daylight falls through: 20 triangles, or 8 in the distance. */
export function clumpBodies(clumps: readonly Clump[], outline: Outline, isCoarse = false): Mesh {
  const mesh = emptyMesh();
  clumps.forEach(({ at, radius }, i) => {
    for (const corners of isCoarse ? coarseBall(i) : facesOfBall(0)) {
      mesh.indices.push(...corners.map((to) => {
        const bulge = (isCoarse ? 0.8 : 0.66) + 0.5 * noise3(to[0] * 2.3 + i, to[1] * 2.3, to[2] * 2.3);
        const place = plus(at, [to[0] * radius[0] * bulge, to[1] * radius[1] * bulge, to[2] * radius[2] * bulge]);
        const normal = outward(to, place, outline);
        return addVertex(mesh, place, normal, clamp((isCoarse ? 0.2 : 0.08) + 0.74 * lightAt(place, to, outline), 0, 1));
      }));
    }
  });
  return mesh;
}

/** Leaves on the clumps, where they can be seen. */
export function leavesOn(draw: Chance, clumps: readonly Clump[], outline: Outline, { triangles, leafM, breadth = 0.65, hang = 0 }: LeafLook): Mesh {
  const mesh = emptyMesh();
  for (let tries = 0, found = 0; found < triangles && tries < triangles * 12; tries++) {
    const { at, radius } = clumps[tries % clumps.length];
    const to = onSphere(draw() * 2 * Math.PI, draw.between(-0.85, 1));
    const out = draw.between(0.86, 1.2);
    const place = plus(at, [to[0] * radius[0] * out, to[1] * radius[1] * out, to[2] * radius[2] * out]);
    if (clumps.some((clump, i) => i !== tries % clumps.length && inside(place, clump) < 0.8)) continue;
    found++;
    const facing = unit([to[0] + draw.between(-0.6, 0.6), to[1] + 0.25 + draw.between(-0.6, 0.6), to[2] + draw.between(-0.6, 0.6)]);
    const any: Point = [draw.between(-1, 1) * (1 - hang), draw.between(-1, 1) * (1 - hang) - hang * 2, draw.between(-1, 1) * (1 - hang)];
    const across = unit(cross(facing, any));
    const along = cross(across, facing);
    const size = leafM * draw.between(0.7, 1.35);
    const shade = clamp(0.24 + 0.78 * lightAt(place, to, outline) + draw.between(-0.1, 0.1), 0, 1);
    const normal = outward(to, place, outline);
    mesh.indices.push(...([[1.2, 0], [-0.8, 1], [-0.8, -1]] as const).map(([far, side]) => addVertex(mesh,
      plus(place, plus(times(along, size * (far + draw.between(-0.25, 0.25))), times(across, size * breadth * (side + draw.between(-0.25, 0.25))))), normal, shade)));
  }
  return mesh;
}

/** Half the length of leaves that cover these clumps once, times `cover`. */
export function leafSize(clumps: readonly Clump[], { triangles, breadth = 0.65 }: Pick<LeafLook, "triangles" | "breadth">, cover = 1): number {
  // About half of each ball is hidden by others.
  const area = clumps.reduce((sum, { radius: [x, y, z] }) => sum + 2 * Math.PI * (x * y * z) ** (2 / 3), 0);
  return Math.sqrt(cover * area / triangles / (2 * breadth));
}

export function inside(place: Point, { at, radius }: Clump): number {
  return Math.hypot((place[0] - at[0]) / radius[0], (place[1] - at[1]) / radius[1], (place[2] - at[2]) / radius[2]);
}

export function lightAt(place: Point, normal: Point, { middle, reach }: Outline): number {
  const out = inside(place, { at: middle, radius: reach });
  const above = clamp((place[1] - middle[1]) / reach[1], -1, 1);
  return 0.5 * smoothStep(0.45, 1.05, out) + 0.16 * normal[1] + 0.12 * above + 0.34 * (noise3(place[0] * 1.1, place[1] * 1.1, place[2] * 1.1, 3) - 0.5);
}

/** Shades a crown as one round body rather than leaf by leaf. */
export function outward(to: Point, place: Point, { middle, reach }: Outline): Point {
  const from = minus(place, middle);
  return unit([to[0] * 0.55 + from[0] / reach[0] * 0.7, to[1] * 0.55 + from[1] / reach[1] * 0.7 + 0.2, to[2] * 0.55 + from[2] / reach[2] * 0.7]);
}

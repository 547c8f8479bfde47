import { clamp } from "../../../../src/core/numbers";
import type { Chance } from "../chance";
import { addVertex, type Box, emptyMesh, joined, type Mesh, pointOf, triangleCount } from "../mesh";
import { noise3 } from "../noise";
import { polygonised } from "../polygonised";
import { ball, type Shape, union } from "../shapes";
import { cross, length, minus, plus, type Point, times, unit } from "../vectors";
import { type Clump, lightAt, type Outline, outward } from "./leaves";

export interface FoliageLook {
  triangles: number;
  /** Share of the triangles that form the closed body below the leaves. */
  body?: number;
  /** Share of the body's surface that the leaves would cover, laid side by side. */
  cover?: number;
  /** Breadth of a leaf against its length. */
  breadth?: number;
}

/**
 * Builds all clumps as one closed, lumpy body, dark in its hollows, with small leaves where light falls and where the
 * outline is.
 */
export function foliageOn(
  draw: Chance,
  clumps: readonly Clump[],
  outline: Outline,
  { triangles, body = 0.4, cover = 0.5, breadth = 0.5 }: FoliageLook,
): Mesh {
  const crown = crownBody(clumps, outline, Math.round(triangles * body));
  return joined(
    crown,
    leavesAround(draw, crown, outline, { triangles: triangles - triangleCount(crown), cover, breadth }),
  );
}

function crownBody(clumps: readonly Clump[], outline: Outline, triangles: number): Mesh {
  const sizeM = clumps.reduce((sum, { radius: [x, y, z] }) => sum + Math.cbrt(x * y * z), 0) / clumps.length;
  const whole = union(...clumps.map(({ at, radius }) => ball(at, radius)));
  const lumpy: Shape = (x, y, z) =>
    whole(x, y, z) + 0.5 * sizeM * (noise3((x * 1.7) / sizeM, (y * 1.7) / sizeM, (z * 1.7) / sizeM, 5) - 0.4);
  const { min, max } = clumps
    .map(({ at, radius }): Box => ({ min: minus(at, times(radius, 1.3)), max: plus(at, times(radius, 1.3)) }))
    .reduce((all, one) => ({
      min: all.min.map((value, axis) => Math.min(value, one.min[axis])) as unknown as Point,
      max: all.max.map((value, axis) => Math.max(value, one.max[axis])) as unknown as Point,
    }));
  const hollowM = 0.7 * sizeM;
  const mesh = polygonised(lumpy, { min, max }, { cell: sizeM * 0.3, triangles, hollowM });
  const shades = mesh.shades.map((open, i) =>
    clamp(
      1.25 * lightAt(pointOf(mesh.positions, i), pointOf(mesh.normals, i), outline) * (0.2 + 0.8 * open) + 0.04,
      0,
      1,
    ),
  );
  return {
    ...mesh,
    // Few triangles get softer shades: a dark hollow between them would look like a fold in paper.
    shades: triangles < 600 ? evened(shades, mesh.indices) : shades,
    normals: mesh.shades.flatMap((_, i) => outward(pointOf(mesh.normals, i), pointOf(mesh.positions, i), outline)),
  };
}

/** Returns the value of each vertex, mixed with those of its neighbours. */
function evened(values: readonly number[], indices: readonly number[]): number[] {
  const [sums, counts] = [values.map((value) => 3 * value), values.map(() => 3)];
  indices.forEach((vertex, i) => {
    const next = indices[i % 3 === 2 ? i - 2 : i + 1];
    sums[vertex] += values[next];
    counts[vertex]++;
  });
  return sums.map((sum, i) => sum / counts[i]);
}

/** Leaves that stand out of a body: most on its crests, few in its hollows and below. */
function leavesAround(
  draw: Chance,
  body: Mesh,
  outline: Outline,
  { triangles, cover, breadth }: Required<Omit<FoliageLook, "body">>,
): Mesh {
  const mesh = emptyMesh();
  const faces = Array.from({ length: body.indices.length / 3 }, (_, face) => {
    const corners = [0, 1, 2].map((corner) => body.indices[3 * face + corner]);
    const [a, b, c] = corners.map((corner) => pointOf(body.positions, corner));
    const across = cross(minus(b, a), minus(c, a));
    const light = corners.reduce((sum, corner) => sum + body.shades[corner] / 3, 0);
    const area = length(across) / 2;
    return { a, b, c, area, normal: unit(across), light, weight: area * (0.12 + light) };
  });
  const [area, weight] = faces.reduce(([areas, weights], face) => [areas + face.area, weights + face.weight], [0, 0]);
  const leafM = Math.sqrt((cover * area) / triangles / (2 * breadth));
  // How much leaves differ in shade from what lies below them. Large ones differ less, or they would look like sheets
  // of paper.
  const contrast = clamp(0.3 / leafM, 0.25, 1);
  let [face, passed] = [0, 0];
  for (let i = 0; i < triangles; i++) {
    const place = ((i + draw()) / triangles) * weight;
    while (face < faces.length - 1 && passed + faces[face].weight < place) passed += faces[face++].weight;
    const { a, b, c, normal, light } = faces[face];
    const [s, t] = [draw(), draw()];
    const [u, v] = s + t > 1 ? [1 - s, 1 - t] : [s, t];
    const foot = plus(a, plus(times(minus(b, a), u), times(minus(c, a), v)));
    const spread = (): number => draw.between(-0.9, 0.9);
    const facing = unit([normal[0] + spread(), normal[1] + 0.2 + spread(), normal[2] + spread()]);
    // Leaves point out of the body and sideways, which breaks up its outline.
    const heading: Point = [normal[0] + spread(), normal[1] + 0.3 + spread(), normal[2] + spread()];
    const across = unit(cross(facing, heading));
    const along = cross(across, facing);
    const size = leafM * draw.between(0.6, 1.5);
    const shade = light + contrast * draw.between(0, 0.2);
    const soft = outward(normal, foot, outline);
    mesh.indices.push(
      ...(
        [
          [1.6, 0, 0.16],
          [-0.4, 1, -0.02],
          [-0.4, -1, -0.02],
        ] as const
      ).map(([far, side, lighter]) => {
        const lengthwise = times(along, size * (far + draw.between(-0.2, 0.2)));
        const sideways = times(across, size * breadth * (side + draw.between(-0.25, 0.25)));
        return addVertex(mesh, plus(foot, plus(lengthwise, sideways)), soft, clamp(shade + contrast * lighter, 0, 1));
      }),
    );
  }
  return mesh;
}

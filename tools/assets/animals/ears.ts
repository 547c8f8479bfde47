import { addVertex, emptyMesh, type Mesh } from "../kit/mesh";
import { cross, dot, minus, plus, type Point, times, unit } from "../kit/vectors";
import { headOf } from "./body";
import type { QuadrupedForm } from "./form";

/**
 * Ears like leaves, with a dark hollow in front and a rounded back. Such thin things would be lost within the shape of
 * the skin.
 */
export function earsOf(form: QuadrupedForm, isLow: boolean): Mesh {
  const mesh = emptyMesh();
  for (const way of [1, -1])
    ear(
      mesh,
      form,
      way,
      isLow
        ? [[0, 0.8]]
        : [
            [0, 0.5],
            [0.45, 1],
          ],
    );
  return mesh;
}

type Ring = readonly [share: number, width: number];

function ear(mesh: Mesh, form: QuadrupedForm, way: number, rings: readonly Ring[]): void {
  const {
    ears: { length, up, width, back = 0.2 },
    head: {
      radii: [forehead],
      deep,
    },
  } = form;
  const along = unit([way * Math.cos(up), Math.sin(up), -back]);
  const ahead: Point = [0, -0.35, 0.94];
  const front = unit(minus(ahead, times(along, dot(ahead, along))));
  const across = cross(along, front);
  const root = plus(headOf(form).at(0.05, forehead * 0.55), [(way * forehead * 0.7) / deep, 0, 0]);
  const at = (share: number, side: number, depth: number) =>
    plus(plus(root, times(along, share * length)), plus(times(across, side * width), times(front, depth * width)));
  const tip = at(1, 0, -0.1);
  const edges = rings.map(([share, wide]) => ({
    left: at(share, -wide, 0),
    right: at(share, wide, 0),
    back: at(share, 0, -0.7 * wide),
  }));
  const strip = (side: (edge: (typeof edges)[number]) => readonly [Point, Point], normal: Point, shade: number) => {
    const pairs = edges.map((edge) => side(edge).map((corner) => addVertex(mesh, corner, normal, shade)));
    const end = addVertex(mesh, tip, normal, shade);
    pairs.forEach(([left, right], i) => {
      const next = pairs[i + 1];
      mesh.indices.push(...(next ? [left, right, next[1], left, next[1], next[0]] : [left, right, end]));
    });
  };
  strip(({ left, right }) => [left, right], front, 0.22);
  strip(({ right, back }) => [right, back], unit(minus(across, front)), 0.5);
  strip(({ back, left }) => [back, left], unit(plus(times(across, -1), times(front, -1))), 0.5);
}

import { addVertex, type Mesh } from "../mesh";
import { cross, plus, type Point, times, unit } from "../vectors";

/** Petals around a heart. The heart has shade 0, petals have the lightest shades. */
export function addFlower(
  mesh: Mesh,
  at: Point,
  facing: Point,
  { sizeM, petals, heart }: { sizeM: number; petals: number; heart: number },
): void {
  const right = unit(cross(facing, [0.13, 0.31, 0.94]));
  const up = cross(facing, right);
  const around = (turn: number, out: number, lift: number): Point =>
    plus(
      at,
      plus(
        times(facing, lift * sizeM),
        plus(times(right, (Math.cos(turn) * out * sizeM) / 2), times(up, (Math.sin(turn) * out * sizeM) / 2)),
      ),
    );
  const wide = 2.6 / petals;
  for (let i = 0; i < petals; i++) {
    const turn = (i / petals) * 2 * Math.PI;
    mesh.indices.push(
      ...[around(0, 0, 0), around(turn - wide, 1, 0.06), around(turn + wide, 0.85, 0.06)].map((corner) =>
        addVertex(mesh, corner, facing, i % 2 ? 1 : 0.6),
      ),
    );
  }
  const edges = Math.max(3, Math.floor(petals / 2));
  for (let i = 0; i < edges; i++) {
    const turns = [i, i + 1].map((edge) => (edge / edges) * 2 * Math.PI);
    mesh.indices.push(
      ...[around(0, 0, 0.1), ...turns.map((turn) => around(turn, heart, 0.07))].map((corner) =>
        addVertex(mesh, corner, facing, 0),
      ),
    );
  }
}

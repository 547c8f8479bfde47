import { chance } from "../kit/chance";
import { addVertex, emptyMesh } from "../kit/mesh";
import type { Part } from "../kit/model";
import { cross, onSphere, plus, type Point, times, unit } from "../kit/vectors";

/** A ball of dry twigs that bend around each other. */
export function tumbleweed(name: string): Part[] {
  const draw = chance(name);
  const mesh = emptyMesh();
  const radiusM = 0.45;
  for (let twig = 0; twig < 95; twig++) {
    const axis = onSphere(draw() * 2 * Math.PI, draw.between(-1, 1));
    const first = unit(cross(axis, [0.31, 0.2, 0.93]));
    const second = cross(axis, first);
    const [away, start, arc] = [radiusM * draw.between(0.55, 1), draw() * 6.3, draw.between(1, 1.9)];
    const shade = draw();
    const at = (share: number, wide: number): Point => {
      const turn = start + share * arc;
      const out = away * (1 - 0.25 * (1 - share));
      return plus(
        [0, radiusM, 0],
        plus(times(first, Math.cos(turn) * out), plus(times(second, Math.sin(turn) * out), times(axis, wide))),
      );
    };
    for (let i = 0; i < 3; i++) {
      const wide = (j: number) => 0.011 * (1 - j / 3.4);
      const corners = [at(i / 3, wide(i)), at(i / 3, -wide(i)), at((i + 1) / 3, 0)];
      for (const around of [corners, [...corners].reverse()]) {
        mesh.indices.push(
          ...around.map((corner) => addVertex(mesh, corner, unit(plus(corner, [0, -radiusM, 0])), shade)),
        );
      }
    }
  }
  return [{ material: "holz_tot", mesh, paint: { ramp: [0x6b5533, 0x9d8455, 0xc9b482] } }];
}

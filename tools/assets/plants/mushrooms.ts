import { goldenAngle } from "../../../src/core/numbers";
import { chance } from "../kit/chance";
import { addVertex, emptyMesh, joined, shaded, tube } from "../kit/mesh";
import type { Part } from "../kit/model";
import type { Ramp } from "../kit/ramp";
import { onSphere, type Point } from "../kit/vectors";

/** A group of three mushrooms, with white spots if `hasSpots`. */
export function mushrooms(
  name: string,
  { heightM, cap, hasSpots }: { heightM: number; cap: Ramp; hasSpots: boolean },
): Part[] {
  const draw = chance(name);
  const spots = emptyMesh();
  const grown = (
    [
      [0, 0, 1],
      [0.55, 0.25, 0.7],
      [-0.3, 0.5, 0.5],
    ] as const
  ).map(([x, z, size]) => {
    const [foot, top, capM] = [[x * heightM, 0, z * heightM] as Point, heightM * size, heightM * size * 0.42];
    const at = (y: number): Point => [foot[0], y, foot[2]];
    if (hasSpots) {
      for (let i = 0; i < 7; i++) {
        const to = onSphere(i * goldenAngle + draw(), draw.between(0.35, 0.95));
        const middle: Point = [
          foot[0] + to[0] * capM * 0.98,
          top * 0.62 + to[1] * top * 0.38,
          foot[2] + to[2] * capM * 0.98,
        ];
        const half = capM * 0.13;
        const corners: Point[] = [
          [0, half, 0],
          [half * to[2], -half * 0.6, -half * to[0]],
          [-half * to[2], -half * 0.6, half * to[0]],
        ];
        const place = (corner: Point): Point => [
          middle[0] + corner[0] + to[0] * 0.004,
          middle[1] + corner[1] + to[1] * 0.004,
          middle[2] + corner[2] + to[2] * 0.004,
        ];
        spots.indices.push(...corners.map((corner) => addVertex(spots, place(corner), to, 1)));
      }
    }
    return {
      stalk: tube([at(0), at(0.62 * top)], [0.11 * top, 0.075 * top], 5),
      cap: tube([at(0.6 * top), at(0.63 * top), at(0.84 * top), at(top)], [0.02, capM, capM * 0.72, 0.003], 8),
    };
  });
  return [
    {
      material: "stiel",
      mesh: shaded(joined(...grown.map(({ stalk }) => stalk), spots), () => 0.7),
      paint: { ramp: [0xb8a888, 0xf2ead8] },
    },
    {
      material: "hut",
      mesh: shaded(joined(...grown.map((one) => one.cap)), ([, y]) => 0.2 + (0.7 * y) / heightM),
      paint: { ramp: cap },
    },
  ];
}

import { linearColour, mixColours } from "../../../../src/core/colour";
import { joined, tube } from "../../kit/mesh";
import { polygonised } from "../../kit/polygonised";
import { ball, blended, block, common, frontOf, grown, limb, mirrored, type Shape, without } from "../../kit/shapes";
import type { Point } from "../../kit/vectors";
import type { Thing } from "../draw/plate";
import type { Outfit } from "./figure";

const box = { min: [-0.16, -0.2, -0.26], max: [0.16, 0.18, 0.18] } as const;
const skull = ball([0, 0.015, -0.01], [0.077, 0.098, 0.097]);

/** A face that looks along +Z; the origin is the middle of the head. */
const face: Shape = blended(
  0.03,
  skull,
  ball([0, -0.055, 0.028], [0.054, 0.058, 0.062]),
  limb([0, -0.002, 0.084], [0, -0.026, 0.1], 0.007, 0.0095),
  mirrored(ball([0.078, -0.012, -0.008], [0.01, 0.026, 0.018])),
);

const helmet: Shape = without(
  0.006,
  common(
    blended(0.02, ball([0, 0.032, -0.018], [0.098, 0.094, 0.132]), ball([0, 0.035, -0.1], [0.066, 0.06, 0.07])),
    // The helmet's lower edge rises towards the forehead.
    (_, y, z) => (0.022 + 0.18 * z - y) * 0.98,
  ),
  ...[0, 0.034, 0.064].map((x) =>
    mirrored(limb([x, 0.145 - x * 0.55, 0.07], [x * 0.9, 0.135 - x * 0.5, -0.13], 0.0115)),
  ),
  mirrored(limb([0.034, 0.07, 0.13], [0.034, 0.14, 0.05], 0.01)),
);
const glasses: Shape = common(
  without(0.004, grown(ball([0, 0.0, 0], [0.082, 0.09, 0.104]), 0.002), skull),
  block([0, -0.004, 0.07], [0.09, 0.02, 0.055], 0.015),
);

/** Returns the point of the face at `x` and `y`, seen from the front. */
const onFace = (x: number, y: number): Point => [x, y, frontOf(face, x, y)];
const smile = tube(
  [-0.024, -0.016, -0.007, 0.002, 0.011, 0.019, 0.026].map((x) => onFace(x, -0.0625 + 9 * x * x)),
  [0.001, 0.0022, 0.003, 0.0032, 0.003, 0.0022, 0.001],
  8,
);
const strap = joined(
  ...[1, -1].map((side) =>
    tube(
      [
        [side * 0.084, 0.025, 0.004],
        [side * 0.077, -0.03, 0.01],
        [side * 0.062, -0.075, 0.022],
        [side * 0.03, -0.112, 0.036],
        [0, -0.119, 0.04],
      ],
      [0.004, 0.004, 0.004, 0.004, 0.004],
      6,
    ),
  ),
);

const made = new Map<string, ReturnType<typeof polygonised>>();
function surface(name: string, shape: Shape, cell: number) {
  const key = `${name}${cell}`;
  if (!made.has(key)) made.set(key, polygonised(shape, box, { cell }));
  return made.get(key)!;
}

export function headMeshes({ skin, helmet: shell, hair }: Outfit, cell: number): Thing[] {
  const fine = cell * 0.5;
  const tail = blended(
    0.02,
    limb([0, -0.02, -0.1], [0, -0.06, -0.15], 0.022, 0.026),
    limb([0, -0.06, -0.15], [0, -0.15, -0.17], 0.026, 0.008),
    ball([0, -0.02, -0.035], [0.078, 0.06, 0.08]),
  );
  const short = ball([0, -0.005, -0.03], [0.08, 0.07, 0.085]);
  return [
    { mesh: surface("face", face, fine), paint: { colour: linearColour(skin) } },
    { mesh: surface("helmet", helmet, fine), paint: { colour: linearColour(shell) } },
    { mesh: surface("glasses", glasses, fine), paint: { colour: linearColour(0x0b2a33) } },
    { mesh: strap, paint: { colour: linearColour(0x12303a) } },
    // Riders who are far away have no smile: it would be too fine.
    ...(cell < 0.0105
      ? [{ mesh: smile, paint: { colour: mixColours(linearColour(skin), linearColour(0x6b1f1c), 0.7) } }]
      : []),
    hair === undefined
      ? { mesh: surface("short", short, fine), paint: { colour: linearColour(0x2a1d18) } }
      : { mesh: surface("tail", tail, fine), paint: { colour: linearColour(hair) } },
  ];
}

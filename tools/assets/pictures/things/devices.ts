import { PlaneGeometry, TorusGeometry } from "three";
import { linearColour } from "../../../../src/core/colour";
import { joined, type Mesh, meshOf, placed, tube } from "../../kit/mesh";
import { polygonised } from "../../kit/polygonised";
import { block, type Shape, union } from "../../kit/shapes";
import type { Point } from "../../kit/vectors";
import type { Paint } from "../draw/paint";
import type { Thing } from "../draw/plate";
import { box, flat, pillar, placedAll, shining } from "./shapes";

const rounded = (shape: Shape, from: Point, to: Point, cell: number): Mesh =>
  polygonised(shape, { min: from, max: to }, { cell });

/** A trainer that holds a bike by its rear axle at 0, 0.34, −0.495. */
export function trainer(): Thing[] {
  const housing = union(
    block([0.02, 0.27, -0.495], [0.075, 0.2, 0.13], 0.05),
    block([0.02, 0.09, -0.495], [0.09, 0.06, 0.2], 0.03),
  );
  const body = rounded(housing, [-0.12, -0.02, -0.75], [0.16, 0.52, -0.25], 0.011);
  const wheel = placed({ at: [-0.105, 0.3, -0.495], turned: [0, 0, Math.PI / 2] });
  const legs = [-0.14, 0.14].map((z) =>
    tube(
      [
        [-0.38, 0.03, -0.495 + 2.2 * z],
        [0, 0.07, -0.495 + z],
        [0.38, 0.03, -0.495 + 2.2 * z],
      ],
      [0.026, 0.032, 0.026],
      12,
    ),
  );
  return [
    { mesh: joined(body, ...legs), paint: flat(0x1f4c59) },
    ...placedAll(
      [
        { mesh: pillar([0, -0.02, 0], 0.165, 0.05, 0.165, 48), paint: flat(0x2a5c68) },
        { mesh: pillar([0, 0.028, 0], 0.05, 0.012, 0.05, 32), paint: flat(0xff8152) },
      ],
      wheel,
    ),
    { mesh: box([0.096, 0.3, -0.495], [0.004, 0.02, 0.12]), paint: shining(0x8ff3e3) },
  ];
}

/** A controller on each side of the bar of `bike`, with buttons that shine. */
export function controllers(): Thing[] {
  return [1, -1].flatMap((side) => {
    const at = (y: number, z: number): Point => [side * 0.168, y, z];
    const [low, high] = [at(0.84, 0.34), at(1.01, 0.52)];
    const buttons: [number, number, number][] = [
      [0.955, 0.452, 0xff8152],
      [0.955, 0.425, 0x8ff3e3],
      [0.955, 0.398, 0xffc95c],
    ];
    return [
      {
        mesh: rounded(
          block(at(0.925, 0.425), [0.024, 0.03, 0.05], 0.014),
          [low[0] - 0.05, low[1], low[2]],
          [high[0] + 0.05, high[1], high[2]],
          0.004,
        ),
        paint: flat(0x1d4a57),
      },
      ...buttons.map(([y, z, colour]) => ({
        mesh: pillar(at(y - 0.002, z), 0.0095, 0.005, 0.008, 20),
        paint: shining(colour),
      })),
    ];
  });
}

/** A small computer before the bar; bars of power on its screen. */
export function computer(at: Point, tilt = 0.5, width = 0.085): Thing[] {
  const bars = [0.35, 0.55, 0.48, 0.8, 0.66, 0.95, 0.72].map((high, i) =>
    box([(i - 3) * 0.1, 0.071, 0.42 - high * 0.4], [0.07, 0.004, high * 0.8]),
  );
  const line = tube(
    [-0.42, -0.25, -0.1, 0.1, 0.28, 0.42].map((x, i) => [x, 0.075, -0.42 - 0.12 * Math.sin(i * 1.9)] as Point),
    Array<number>(6).fill(0.018),
    6,
  );
  const mount = {
    mesh: tube(
      [
        [at[0], 0.892, 0.392],
        [at[0], at[1] - 0.01, at[2] - 0.01],
      ],
      [0.008, 0.008],
      8,
    ),
    paint: flat(0x0b2a33),
  };
  return [
    mount,
    ...placedAll(
      [
        {
          mesh: rounded(block([0, 0, 0], [0.56, 0.06, 0.82], 0.055), [-0.65, -0.1, -0.95], [0.65, 0.1, 0.95], 0.03),
          paint: flat(0x0b2a33),
        },
        { mesh: box([0, 0.06, 0], [0.98, 0.006, 1.42]), paint: shining(0x0f4a57) },
        { mesh: joined(...bars), paint: shining(0xff9161) },
        { mesh: line, paint: shining(0x8ff3e3) },
      ],
      placed({ at, turned: [tilt, Math.PI, 0], scaled: width }),
    ),
  ];
}

/** A round dial that is filled up to `share`. */
export function dial(at: Point, radius: number, share: number, colour: number, tilt = 0.5): Thing[] {
  const arc = (length: number, tubeRadius: number) =>
    meshOf(new TorusGeometry(0.74, tubeRadius, 10, 60, length), placed({ turned: [-Math.PI / 2, 0, 0] }));
  return placedAll(
    [
      { mesh: pillar([0, -0.2, 0], 1, 0.2, 0.97, 60), paint: flat(0x0f3440) },
      { mesh: arc(2 * Math.PI, 0.045), paint: shining(0x24566a) },
      { mesh: arc(2 * Math.PI * share, 0.085), paint: shining(colour) },
      {
        mesh: tube(
          [
            [0, 0.05, 0],
            [0.5 * Math.cos(2 * Math.PI * share), 0.05, -0.5 * Math.sin(2 * Math.PI * share)],
          ],
          [0.07, 0.03],
          8,
        ),
        paint: shining(0xeef6f4),
      },
    ],
    placed({ at, turned: [tilt, Math.PI, 0], scaled: radius }),
  );
}

/** Signal waves of a device, seen from the front, spreading upwards. */
export function waves(at: Point, sizeM: number, colour: number, count = 3, opening = 1.5): Thing[] {
  return [
    {
      mesh: joined(
        ...Array.from({ length: count }, (_, i) =>
          meshOf(
            new TorusGeometry((sizeM * (i + 1)) / count, sizeM * 0.035, 8, 40, opening),
            placed({ at, turned: [0, 0, (Math.PI - opening) / 2] }),
          ),
        ),
      ),
      paint: { colour: linearColour(colour), glows: true, isShadowless: true },
    },
  ];
}

/** A room with a wide window at Z = `depth`; what lies beyond is the landscape. */
export function room(depth = 2.6, sill = 0.75): Thing[] {
  const wall = flat(0x2f7d88);
  const planks = [0x6f9ea6, 0x64949e, 0x7aa8ae].map(linearColour);
  const floor: Paint = {
    colour: ({ x, z }) =>
      planks[(((Math.floor(x / 0.22) * 7 + Math.floor(z / 1.7 + Math.floor(x / 0.22) * 0.4) * 3) % 3) + 3) % 3],
  };
  const [left, right, top] = [2.7, -2.7, 2.7];
  const parts = [
    box([0, -1, depth], [14, 1 + sill, 0.2]),
    box([0, top, depth], [14, 4, 0.2]),
    box([left + 3, 0, depth], [6, 4, 0.2]),
    box([right - 3, 0, depth], [6, 4, 0.2]),
  ];
  const bars = [
    box([0.9, sill, depth], [0.05, top - sill, 0.1]),
    box([-0.9, sill, depth], [0.05, top - sill, 0.1]),
    box([0, sill - 0.04, depth - 0.14], [5.6, 0.05, 0.3]),
  ];
  return [
    { mesh: joined(...parts), paint: wall },
    { mesh: joined(...bars), paint: flat(0xdcebe6) },
    ...furniture(depth),
    {
      mesh: meshOf(new PlaneGeometry(14, 10, 56, 40).rotateX(-Math.PI / 2), placed({ at: [0, 0.02, depth - 5] })),
      paint: floor,
    },
  ];
}

/** A lamp that is on, and a plant. */
function furniture(depth: number): Thing[] {
  const leaves = Array.from({ length: 15 }, (_, i) => {
    const [angle, out] = [i * 2.4, 0.16 + 0.02 * i];
    const [x, z] = [Math.cos(angle) * out, Math.sin(angle) * out];
    return tube(
      [
        [0, 0.45, 0],
        [x * 0.6, 0.95 + 0.02 * i, z * 0.6],
        [x * 1.5, 1.15 + 0.01 * i, z * 1.5],
        [x * 2, 1.0, z * 2],
      ],
      [0.008, 0.035, 0.03, 0.002],
      5,
    );
  });
  return [
    ...placedAll(
      [
        { mesh: joined(pillar([0, 0, 0], 0.16, 0.03), pillar([0, 0, 0], 0.014, 1.5)), paint: flat(0x0b2a33) },
        { mesh: pillar([0, 1.45, 0], 0.2, 0.28, 0.13, 32), paint: shining(0xffd9a0) },
      ],
      placed({ at: [2.35, 0, depth - 0.5] }),
    ),
    ...placedAll(
      [
        { mesh: pillar([0, 0, 0], 0.15, 0.45, 0.2, 32), paint: flat(0xd9744a) },
        { mesh: joined(...leaves), paint: flat(0x3f9f83) },
      ],
      placed({ at: [-2.3, 0, depth - 0.55] }),
    ),
  ];
}

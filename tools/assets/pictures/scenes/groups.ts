import { IcosahedronGeometry } from "three";
import { linearColour } from "../../../../src/core/colour";
import { joined, meshOf, placed, tube } from "../../kit/mesh";
import { roughNoise3 } from "../../kit/noise";
import { type Point, times } from "../../kit/vectors";
import { direction } from "../draw/light";
import type { Thing } from "../draw/plate";
import { arch } from "../things/arch";
import { bike } from "../things/bike";
import { flat, pillar, placedAll, shining, slab } from "../things/shapes";
import { conifer } from "../things/plants";
import type { Riding } from "../things/ridingPose";
import { cyclist, onRoad, people, type Person } from "./cyclists";
import type { Outdoors } from "./outdoors";
import { valley } from "./valley";

const facing = (things: readonly Thing[], turn = 0) => placedAll(things, placed({ turned: [0, Math.PI + turn, 0] }));
const straight = {
  passes: [
    [0, -60],
    [0, 0],
    [0, 60],
    [8, 120],
    [40, 200],
  ],
} as const;
const up: Point = [0.4, 1.93, -0.02];
const upRight: Point = [-0.4, 1.9, -0.02];

/** Picture for the waiting area of a group ride: everybody is there, and it begins in a moment. */
const wartebereich: Outdoors = {
  ...valley("evening", 128, 28),
  road: { ...straight, halfWidthM: 4 },
  look: { at: [1.2, -5.6], eyeM: 1.45, heading: -6, pitch: 4, fovDegrees: 40 },
  things: (place) => [
    ...valley("evening", 128, 28).things(place),
    ...onRoad(place.road, 67, 0, arch(false)),
    ...(
      [
        ["orange", 61.6, 0.1, { turn: 0.5 }],
        ["ice", 62, -1.5, { turn: -0.5 }],
        ["petrol", 62.2, 1.75, { right: [-0.42, 1.72, 0.1] }],
        ["sun", 64, -0.75, { turn: 0.2 }],
        ["white", 64.3, 0.95, { turn: -0.3 }],
      ] as [Person, number, number, Riding][]
    ).flatMap(([who, along, beside, pose]) =>
      onRoad(
        place.road,
        along,
        beside,
        facing(
          cyclist(who, { stance: "astride", lean: 0.42, grip: "tops", crank: 1.5, nod: 0, ...pose }, 0.012),
          -0.1 * beside,
        ),
      ),
    ),
  ],
  focus: ({ road }) => ({ at: road.at(63).at, radiusM: 5 }),
};

/** Picture for the finish of a group ride. */
const ziel: Outdoors = {
  ...valley("evening", 132, 30),
  road: { ...straight, halfWidthM: 4 },
  look: { at: [-1.2, -5.8], eyeM: 1.35, heading: 6, pitch: 5, fovDegrees: 40 },
  things: (place) => [
    ...valley("evening", 132, 30).things(place),
    ...onRoad(place.road, 65.6, 0, arch(true)),
    ...(
      [
        ["ice", 61.4, -0.15, { left: up, right: upRight }],
        ["orange", 62.4, 1.4, { left: up }],
        ["petrol", 62.9, -1.7, { right: upRight }],
        ["sun", 65, 0.6, {}],
      ] as [Person, number, number, Riding][]
    ).flatMap(([who, along, beside, pose], i) =>
      onRoad(
        place.road,
        along,
        beside,
        facing(cyclist(who, { lean: pose.left ? 0.25 : 0.6, crank: i * 1.7, nod: -0.08, ...pose }, 0.012)),
      ),
    ),
  ],
  focus: ({ road }) => ({ at: road.at(63).at, radiusM: 5 }),
};

/** Picture for invitations: two riders side by side, whose hands meet. */
const einladen: Outdoors = {
  ...valley("evening", 135, 32),
  road: straight,
  look: { at: [0, -4.1], eyeM: 1.25, heading: 0, pitch: 0.5, fovDegrees: 36 },
  things: (place) => [
    ...valley("evening", 135, 32).things(place),
    ...[
      { who: "orange", aside: 0.56, arm: { right: [-0.52, 1.72, 0.12], turn: -0.6 } } as const,
      { who: "ice", aside: -0.56, arm: { left: [0.52, 1.72, 0.12], turn: 0.6 } } as const,
    ].flatMap(({ who, aside, arm }) =>
      onRoad(
        place.road,
        60.4,
        aside,
        facing(cyclist(who, { stance: "astride", lean: 0.22, grip: "tops", ...arm, nod: -0.05, crank: 1.5 }, 0.01)),
      ),
    ),
  ],
  focus: ({ road }) => ({ at: road.at(60).at, radiusM: 3 }),
};

/** Picture for an empty list of group rides: a bike without a rider, at a signpost. */
const leer: Outdoors = {
  ...valley("evening", 122, 27, { disc: direction(-9, 10) }),
  road: {
    passes: [
      [3, -60],
      [1.6, 0],
      [-4, 40],
      [8, 90],
      [30, 160],
    ],
  },
  look: { at: [-0.2, -3.6], eyeM: 1.5, heading: -17, pitch: 1.5, fovDegrees: 36 },
  things: (place) => {
    const at = (x: number, z: number): Point => [x, place.land(x, z), z];
    const board = (y: number, turn: number, side: number) => ({
      mesh: slab(
        [
          [0, -0.14],
          [0.95, -0.14],
          [1.16, 0],
          [0.95, 0.14],
          [0, 0.14],
        ].map(([x, dy]) => [side * x, dy] as const),
        0.05,
      ),
      paint: flat(side > 0 ? 0xff8152 : 0xf3f1e6),
      place: placed({ at: [0, y, -0.07], turned: [0, turn, 0] }),
    });
    return [
      ...valley("evening", 122, 27).things(place),
      ...placedAll(
        [
          { mesh: pillar([0, -0.3, 0], 0.055, 2.75), paint: flat(0x7e6553) },
          board(2.18, 0.2, 1),
          board(1.82, -0.15, -1),
        ],
        placed({ at: at(-2.6, 2.3) }),
      ),
      ...placedAll(bike(people.ice.frame, 1.3), placed({ at: at(-2.5, 1.95), turned: [0, -Math.PI / 2 + 0.1, 0.16] })),
    ];
  },
  focus: () => ({ at: [-2.5, 0.8, 2], radiusM: 3 }),
};

const planetM = 2.7;

/** Riders all around a small world, linked by light. */
const verbinden: Outdoors = {
  ...valley("night", 142, 38, { sunlight: linearColour(0xffe9d2), shade: linearColour(0x5fa3b4) }),
  road: {
    passes: [
      [0, -900],
      [0, -800],
    ],
  },
  look: { at: [0, 0], eyeM: 500, heading: 0, pitch: 20, fovDegrees: 30 },
  things: ({ view }) =>
    placedAll(planet(), placed({ at: [view.at[0], view.at[1] + 8.3, view.at[2] + 21.5], turned: [0, 0, 0] })),
  focus: ({ view }) => ({ at: [view.at[0], view.at[1] + 8.3, view.at[2] + 21.5], radiusM: 8 }),
};

function planet(): Thing[] {
  const ball = meshOf(new IcosahedronGeometry(planetM, 60));
  const [sea, meadow, wood] = [0x1d7f8c, 0x5fb083, 0x3f9678].map(linearColour);
  const shades = ball.shades.map((_, i) => {
    const [x, y, z] = [0, 1, 2].map((axis) => ball.positions[3 * i + axis] / 1.5);
    return roughNoise3(x, y, z, 14, 4);
  });
  const standing = (turn: number, things: readonly Thing[], depth = 0, scaled = 1) =>
    placedAll(things, placed({ turned: [depth, 0, turn] }).multiply(placed({ at: [0, planetM - 0.02, 0], scaled })));
  const links = [
    [-1.2, 0],
    [0, 1.2],
    [1.2, 2.4],
    [-1.2, -2.4],
    [2.4, 2 * Math.PI - 2.4],
  ].map(([from, to]) =>
    tube(
      Array.from({ length: 40 }, (_, i) => {
        const share = i / 39;
        const turn = from + (to - from) * share;
        return times([-Math.sin(turn), Math.cos(turn), 0], planetM + 2.5 + 0.45 * Math.sin(Math.PI * share));
      }),
      Array<number>(40).fill(0.05),
      8,
    ),
  );
  const firs = conifer("planet", [0x2d7a6b, 0x3a8a74]);
  return [
    {
      mesh: { ...ball, shades },
      paint: { colour: ({ shade }) => (shade < 0.47 ? sea : shade < 0.56 ? meadow : wood) },
    },
    { mesh: joined(...links), paint: { ...shining(0x8ff3e3), isShadowless: true } },
    ...(
      [
        ["orange", 0],
        ["ice", -1.2],
        ["petrol", 1.2],
        ["sun", 2.4],
        ["white", -2.4],
      ] as [Person, number][]
    ).flatMap(([who, turn], i) =>
      standing(
        turn,
        placedAll(cyclist(who, { crank: i * 1.3 }, 0.013), placed({ turned: [0, -Math.PI / 2, 0], scaled: 1.3 })),
      ),
    ),
    ...Array.from({ length: 16 }, (_, i) => {
      const fir = firs.parts.map(({ mesh, paints }) => ({ mesh, paint: paints[0] }));
      return standing(i * 0.42 + 0.2, fir, -0.3 - 0.15 * (i % 5), 0.6 + 0.1 * (i % 4));
    }).flat(),
  ];
}

export const groups = { wartebereich, ziel };
export const groupSquares = { einladen, leer, verbinden };

import { CatmullRomCurve3, Vector3 } from "three";
import { joined, placed, tube } from "../../kit/mesh";
import type { Point } from "../../kit/vectors";
import { direction, light } from "../draw/light";
import { flat, pillar, placedAll, shining } from "../things/shapes";
import { cyclist, onRoad } from "./cyclists";
import type { Outdoors } from "./outdoors";
import { noSignal } from "./settings";
import { valley } from "./valley";

const evening = valley("evening", 68, 22, { disc: direction(-4, 9) });

/** Picture for being offline: the telephone line beside the road is cut. */
const offline: Outdoors = {
  ...evening,
  road: {
    passes: [
      [3, -60],
      [1.5, 0],
      [2, 40],
      [10, 90],
      [8, 150],
      [-20, 230],
    ],
  },
  look: { at: [0.5, -8], eyeM: 2, heading: -6, pitch: 8, fovDegrees: 42 },
  things: (place) => {
    const poles = [4, 24, 46, 70, 96].map((z, i): Point => [-4.6 - i * 0.4, place.land(-4.6 - i * 0.4, z), z]);
    const top = ([x, y, z]: Point, side: number): Point => [x + side * 0.62, y + 6.5, z];
    const wire = (...points: Point[]) => {
      const curve = new CatmullRomCurve3(points.map((point) => new Vector3(...point))).getPoints(40);
      return tube(
        curve.map(({ x, y, z }) => [x, y, z]),
        Array<number>(41).fill(0.028),
        6,
      );
    };
    const sagging = (a: Point, b: Point) => wire(a, [(a[0] + b[0]) / 2, (a[1] + b[1]) / 2 - 0.9, (a[2] + b[2]) / 2], b);
    const [near, next] = poles;
    const loose = [top(near, 1), top(next, 1)];
    const ends: [Point, Point] = [
      [near[0] + 0.9, near[1] + 2.4, near[2] + 4.6],
      [next[0] + 1, next[1] + 1.8, next[2] - 5],
    ];
    return [
      ...evening.things(place),
      {
        mesh: joined(
          ...poles.flatMap(([x, y, z]) => [
            pillar([x, y - 0.5, z], 0.13, 7.5, 0.09),
            tube(
              [
                [x - 0.85, y + 6.4, z],
                [x + 0.85, y + 6.4, z],
              ],
              [0.07, 0.07],
              6,
            ),
          ]),
        ),
        paint: flat(0x6b5547),
      },
      {
        mesh: joined(
          ...poles
            .slice(1)
            .flatMap((pole, i) => [
              sagging(top(poles[i], -1), top(pole, -1)),
              ...(i > 0 ? [sagging(top(poles[i], 1), top(pole, 1))] : []),
            ]),
          wire(
            loose[0],
            [loose[0][0] + 0.1, loose[0][1] - 1.5, near[2] + 2],
            [ends[0][0], ends[0][1] + 0.9, ends[0][2] - 0.5],
            ends[0],
          ),
          wire(
            loose[1],
            [loose[1][0] + 0.1, loose[1][1] - 1.8, next[2] - 2.4],
            [ends[1][0], ends[1][1] + 1, ends[1][2] + 0.4],
            ends[1],
          ),
        ),
        paint: flat(0x12303a),
      },
      {
        mesh: joined(
          ...ends.flatMap(([x, y, z]) =>
            Array.from({ length: 7 }, (_, i) => {
              const spark: Point = [x + 0.62 * Math.cos(i * 0.9), y - 0.1 + 0.6 * Math.sin(i * 0.9), z + 0.1];
              return tube([[x, y, z], spark], [0.05, 0.006], 5);
            }),
          ),
        ),
        paint: shining(0xffc95c),
      },
    ];
  },
};

/** Picture for a finished training: a rider with both arms up. */
const done: Outdoors = {
  ...valley("evening", 138, 30),
  road: {
    passes: [
      [0, -60],
      [0, 0],
      [0, 60],
      [10, 120],
      [50, 200],
    ],
  },
  look: { at: [1.1, -4.6], eyeM: 1.15, heading: -13, pitch: 4, fovDegrees: 36 },
  things: (place) => [
    ...valley("evening", 138, 30).things(place),
    ...onRoad(
      place.road,
      60.6,
      0.1,
      placedAll(
        cyclist(
          "orange",
          { left: [0.46, 1.97, 0.02], right: [-0.46, 1.97, 0.02], lean: 0.22, crank: 1.9, nod: -0.2 },
          0.01,
        ),
        placed({ turned: [0, Math.PI + 0.35, 0] }),
      ),
    ),
  ],
  focus: ({ road }) => ({ at: road.at(60.6).at, radiusM: 3 }),
};

/** Picture for an empty history: a road that nobody has ridden yet. */
const emptyRoad: Outdoors = {
  ...evening,
  light: light("evening", 64, 22, { disc: direction(0, 5.5), discDegrees: 5 }),
  wild: (x, z) => evening.wild(x, z) * Math.min(1, Math.abs(x) / 500),
  road: {
    passes: [
      [0, -60],
      [0, 0],
      [0, 100],
      [0, 300],
      [0, 700],
      [0, 1500],
    ],
  },
  look: { at: [0, -8], eyeM: 1.9, heading: 0, pitch: 3, fovDegrees: 40 },
};

export const notes: Readonly<Record<string, Outdoors>> = {
  "geraete-leer": noSignal,
  offline,
  "training-fertig": done,
  "verlauf-leer": emptyRoad,
};

/** The picture behind every screen: the valley at night. */
export const backdrop: Outdoors = {
  ...valley("night", 120, 30, { disc: direction(-9, 27) }),
  look: { at: [3, -8], eyeM: 3, heading: 0, pitch: 11, fovDegrees: 62 },
};

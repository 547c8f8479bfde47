import { IcosahedronGeometry, TorusGeometry } from "three";
import { type LinearColour, linearColour } from "../../../../src/core/colour";
import { smoothStep } from "../../../../src/core/easing";
import { onSphere, type Point, times } from "../../kit/vectors";
import { chance } from "../../kit/chance";
import { joined, meshOf, placed, tube } from "../../kit/mesh";
import { polygonised } from "../../kit/polygonised";
import { ball, blended, limb } from "../../kit/shapes";
import { direction, light } from "../draw/light";
import type { Thing } from "../draw/plate";
import { arch } from "../things/arch";
import { box, flat, placedAll, shining, slab } from "../things/buildings";
import { clouds } from "../things/clouds";
import { peaks } from "../things/relief";
import { fields, mountains, patches } from "../things/soil";
import { cyclist, onRoad } from "./cyclists";
import type { Outdoors } from "./outdoors";
import { valley } from "./valley";
import { firs, wood } from "./woods";

/** Away from a wall of snow that rolls down behind the rider. */
const avalanche: Outdoors = {
  light: light("winter", 118, 30, { hazeM: 1500 }),
  wild: (x, z) => 0.22 * Math.max(0, z - 4) + smoothStep(60, 900, z) * 520 * peaks(x, z, 420, 81) + 0.02 * Math.abs(x) ** 1.3,
  soil: mountains({ low: patches([0xe9f2f2, 0xdcebee, 0xf5f8f4]), rock: [0x5d8fa3, 0x6f9db0, 0x4f8196], steep: 0.7 }),
  road: { passes: [[3, -30], [1, 0], [-3, 20], [-8, 50], [-4, 90], [10, 140]], colour: 0x8fb3c2, isMarked: false, slopeM: 8 },
  look: { at: [2.2, -0.6], eyeM: 1.0, heading: -12, pitch: 9, fovDegrees: 36 },
  things: (place) => [
    ...snowCloud(),
    ...wood(place, { seed: "bent firs", plants: firs(0x3b7f86, 0xb9d6da, 0x5c9aa0), count: 240, heightM: [6, 12], from: 22, to: 190, groveM: 20, share: 0.5, roomM: 7 }),
    ...onRoad(place.road, 37, 0, placedAll(cyclist("orange", { lean: 1.02, grip: "drops", crank: 1.5, nod: -0.05 }, 0.011), placed({ turned: [0, Math.PI + 0.1, 0] }))),
  ],
  focus: ({ road }) => ({ at: road.at(37).at, radiusM: 4 }),
};

/** Billows on billows, small in front and towering behind. */
function snowCloud(): Thing[] {
  const draw = chance("avalanche");
  const count = 58;
  const balls = Array.from({ length: count }, (_, i) => {
    const layer = i / count;
    const x = -60 + 104 * (i * 0.618 % 1);
    const radius = draw.between(3, 5.5) * (0.6 + 0.9 * layer);
    const z = 38 + 50 * layer + 0.012 * (x + 6) ** 2;
    const middle: Point = [x, 0.22 * z + layer * draw.between(6, 31), z];
    return Array.from({ length: 26 }, (_, k) => {
      const out = onSphere(k * 2.4, 1 - 1.5 * (k + 0.5) / 26);
      const [dx, dy, dz] = times(out, radius * draw.between(0.7, 0.95));
      return meshOf(new IcosahedronGeometry(radius * draw.between(0.22, 0.5), 4), placed({ at: [middle[0] + dx, middle[1] + dy * 0.85, middle[2] + dz] }));
    });
  }).flat();
  const colour = linearColour(0xf4f9fa).map((part) => part * 1.12) as LinearColour;
  return [{ mesh: joined(...balls), paint: { colour, isSoft: true } }];
}

/** Beats come up the road in three lanes. */
const beat: Outdoors = {
  ...valley("night", 150, 34, { disc: direction(-6, 12), discDegrees: 6.5, discColour: linearColour(0xff9a66), glow: linearColour(0x6a3426), sunlight: linearColour(0xb9dcd8) }),
  road: { passes: [[0, -60], [0, 0], [0, 60], [0, 140], [0, 260]], colour: 0x123f4c, isMarked: false, halfWidthM: 3.6 },
  look: { at: [0.9, -4], eyeM: 2.3, heading: 5, pitch: 1.5, fovDegrees: 34 },
  things: (place) => {
    const { road } = place;
    const lanes = [-3.45, -1.15, 1.15, 3.45].map((beside) => tube(Array.from({ length: 100 }, (_, i) => {
      const { at: [x, y, z] } = road.at(50 + i * 1.8, beside);
      return [x, y + 0.05, z] as const;
    }), Array<number>(100).fill(0.05), 6));
    const beats = [[70, 0, 0], [76, 2.3, 1], [82, -2.3, 2], [90, 0, 0], [97, 2.3, 2], [103, 0, 1], [112, -2.3, 0], [121, 2.3, 1], [131, 0, 2], [142, -2.3, 1]];
    return [
      ...valley("night", 8, 13).things(place),
      { mesh: joined(...lanes), paint: { ...shining(0x59cfc6), isShadowless: true, haze: 0.3 } },
      ...beats.flatMap(([along, beside, colour]) => onRoad(road, along, beside, [
        { mesh: box([0, 0.06, 0], [1.7, 0.34, 0.9]), paint: { ...shining([0xff8152, 0x8ff3e3, 0xffc95c][colour]), haze: 0.3 } },
        { mesh: box([0, 0.4, 0], [1.74, 0.05, 0.94]), paint: shining(0xf6fbf7) },
      ])),
      ...onRoad(road, 62, 0, cyclist("ice", { crank: 1.9, lean: 0.95, grip: "drops" }, 0.012)),
    ];
  },
  focus: ({ road }) => ({ at: road.at(62).at, radiusM: 4 }),
};

/** A glider on its way through rings in the air. */
const flight: Outdoors = {
  ...valley("day", 58, 34, { hazeM: 4200 }),
  soil: mountains({ low: fields([0x74b67d, 0xa9c67c, 0x5da777, 0xd8cb86, 0x4c9a78, 0x8cc07e], 60), rock: [0x5f8f9b, 0x7da7ab, 0x5d8b97], snowM: 300 }),
  road: { passes: [[40, -40], [60, 100], [10, 260], [60, 420], [-60, 600]] },
  look: { at: [0, 0], eyeM: 95, heading: 0, pitch: -6, fovDegrees: 38 },
  things: (place) => {
    const [x, y, z] = place.view.at;
    const rings = [[-5.5, -4, 38, 0], [-13, -1, 66, 1], [-17, 4, 100, 2], [-12, 11, 142, 0], [0, 17, 190, 1]] as const;
    return [
      ...valley("day", 58, 34).things(place),
      ...clouds("beside the glider", [[-25, 3, 10], [22, 5, 13]]),
      ...rings.map(([right, up, away, colour]) => ({
        mesh: meshOf(new TorusGeometry(5, 0.34, 14, 80)), paint: { ...shining([0xff8152, 0xf2fffb, 0xffc95c][colour]), haze: 0.2 }, place: placed({ at: [x + right, y + up, z + away], turned: [0, -0.18 + away * 0.002, 0] }),
      })),
      ...placedAll(glider(), placed({ at: [x + 1.6, y - 3.4, z + 14.5], turned: [-0.05, -0.62, 0.42] })),
    ];
  },
};

/** Its nose at +Z, 11 m from tip to tip. */
function glider(): Thing[] {
  const hull = polygonised(blended(0.2, ball([0, 0, 0.7], [0.36, 0.42, 1.1]), limb([0, 0.05, -0.2], [0, 0.22, -3.4], 0.22, 0.06)), { min: [-0.6, -0.6, -3.7], max: [0.6, 0.6, 2] }, { cell: 0.045 });
  const glass = polygonised(ball([0, 0.2, 0.85], [0.3, 0.34, 0.72]), { min: [-0.5, -0.3, -0.1], max: [0.5, 0.7, 1.8] }, { cell: 0.04 });
  const wing = (side: number) => {
    const flatWing = slab([[0, -0.45], [5.6, -0.22], [5.7, 0.02], [0, 0.5]], 0.07);
    return meshOfWing(flatWing, side);
  };
  const tail = slab([[-1.1, -0.16], [1.1, -0.16], [0.9, 0.16], [-0.9, 0.16]], 0.05);
  const fin = placed({ at: [0, 0.75, -3.3], turned: [0, Math.PI / 2, 0] });
  return [
    { mesh: hull, paint: flat(0xf6f4ea) }, { mesh: glass, paint: flat(0x1b6672) },
    { mesh: joined(wing(1), wing(-1)), paint: flat(0xff8152) },
    { mesh: tail, paint: flat(0xff8152), place: placed({ at: [0, 1.22, -3.35], turned: [-Math.PI / 2, 0, 0] }) },
    { mesh: slab([[-0.28, -0.6], [0.3, -0.6], [0.2, 0.5], [-0.2, 0.5]], 0.06), paint: flat(0xf6f4ea), place: fin },
  ];
}

/** Laid flat, with tips that rise a little. */
function meshOfWing({ positions, normals, ...rest }: ReturnType<typeof slab>, side: number): ReturnType<typeof slab> {
  const turnedAround = (list: readonly number[], isPosition: boolean) => list.map((_, i) => {
    const [x, y, z] = list.slice(i - i % 3, i - i % 3 + 3);
    return [side * x, (isPosition ? 0.3 + 0.012 * x * x : 0) - z, y][i % 3];
  });
  return { ...rest, positions: turnedAround(positions, true), normals: turnedAround(normals, false) };
}

/** Four riders, one line. */
const sprint: Outdoors = {
  ...valley("evening", 126, 26),
  road: { passes: [[0, -60], [0, 0], [0, 50], [4, 110], [30, 190]] },
  look: { at: [2.4, -6.4], eyeM: 0.85, heading: -12, pitch: 4.5, fovDegrees: 32 },
  things: (place) => [
    ...valley("evening", 126, 26).things(place),
    ...onRoad(place.road, 81, 0, arch(true)),
    ...([["orange", 61.6, 0.2, 1.6], ["ice", 62.2, 1.35, 4.6], ["petrol", 63.2, -0.95, 0.9], ["sun", 63.8, -2.2, 3.4]] as const).flatMap(([who, along, beside, crank]) =>
      onRoad(place.road, along, beside, placedAll(cyclist(who, { stance: "up", lean: 1.02, grip: "drops", crank, nod: -0.1 }, 0.012), placed({ turned: [0, Math.PI, Math.sin(crank) * 0.09] })))),
  ],
  focus: ({ road }) => ({ at: road.at(63).at, radiusM: 5 }),
};

export const games: Readonly<Record<string, Outdoors>> = { avalanche, beat, flight, sprint };

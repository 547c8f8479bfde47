import { TorusGeometry } from "three";
import { smoothStep } from "../../../../src/core/easing";
import { meshOf, placed } from "../../kit/mesh";
import { direction, light } from "../draw/light";
import { placedAll, shining } from "../things/shapes";
import { bike } from "../things/bike";
import { computer, controllers, room, trainer, waves } from "../things/devices";
import { rider } from "../things/rider";
import { riding } from "../things/ridingPose";
import { hills, peaks } from "../things/relief";
import { cyclist, onRoad, people } from "./cyclists";
import type { Outdoors } from "./outdoors";
import { indoors } from "./settings";
import { valley } from "./valley";

const evening = valley("evening", -27, 16);

/** Picture for training: a rider at home on the trainer, with mountains outside the window. */
const training: Outdoors = {
  ...indoors,
  road: {
    passes: [
      [-60, 60],
      [0, 70],
      [60, 64],
    ],
  },
  look: { at: [0.25, -3.6], eyeM: 1.35, heading: 0, pitch: -3, fovDegrees: 32 },
  things: (place) => [
    ...indoors.things(place).slice(0, 3),
    ...room(),
    ...placedAll(
      [
        ...trainer(),
        ...bike(people.orange.frame, 2.2, true),
        ...rider(riding({ crank: 2.2, lean: 0.86, grip: "hoods" }), people.orange, 0.011),
      ],
      placed({ at: [-0.45, 0.02, 0.2], turned: [0, -Math.PI / 2 + 0.25, 0] }),
    ),
  ],
  focus: () => ({ at: [0, 0.8, 0.5], radiusM: 4 }),
};

/** Picture for the history: a rider who looks back on a long way. */
const verlauf: Outdoors = {
  ...evening,
  light: light("evening", 52, 24, { disc: direction(-2, 10) }),
  wild: (x, z) =>
    62 * smoothStep(120, 6, Math.hypot(x * 0.5, z)) +
    22 * hills(x, z, 210, 75) * smoothStep(30, 200, z) +
    smoothStep(1200, 4200, z) * 560 * peaks(x, z, 1500, 76),
  road: {
    passes: [
      [3, -24],
      [-2, 0],
      [-12, 22],
      [-34, 50],
      [-20, 84],
      [30, 110],
      [44, 150],
      [-30, 186],
      [-56, 230],
      [20, 280],
      [50, 340],
      [-50, 410],
      [-70, 490],
      [20, 580],
    ],
    halfWidthM: 4.4,
  },
  look: { at: [4.4, -9], eyeM: 2.7, heading: -14, pitch: -3.5, fovDegrees: 40 },
  things: (place) => [
    ...evening.things(place),
    ...onRoad(place.road, 25, 1.6, cyclist("orange", { stance: "astride", lean: 0.4, grip: "tops", turn: 0.3 }, 0.012)),
  ],
  focus: ({ road }) => ({ at: road.at(25).at, radiusM: 5 }),
};

const ring = (colour: number) => ({
  mesh: meshOf(new TorusGeometry(2.3, 0.11, 14, 90)),
  paint: { ...shining(colour), isShadowless: true },
});

/** Picture for the mini games: a rider in front of a row of shining rings. */
const minispiele: Outdoors = {
  ...valley("night", 152, 36, { disc: direction(14, 16) }),
  road: {
    passes: [
      [2, -40],
      [0, 0],
      [-4, 30],
      [6, 64],
      [26, 100],
      [10, 150],
      [-30, 210],
    ],
    colour: 0x3f7f8c,
  },
  look: { at: [3.2, -2], eyeM: 1.6, heading: -2, pitch: 4, fovDegrees: 38 },
  things: (place) => [
    ...valley("night", 152, 36, { disc: direction(14, 16) }).things(place),
    ...[53, 62, 73, 86, 102].flatMap((along, i) =>
      onRoad(
        place.road,
        along,
        0,
        placedAll([ring([0xff8152, 0x8ff3e3, 0xffc95c][i % 3])], placed({ at: [0, 2.1, 0] })),
      ),
    ),
    ...onRoad(place.road, 48.5, 0, cyclist("orange", { stance: "up", lean: 1, grip: "drops", crank: 1.7 }, 0.012)),
  ],
  focus: ({ road }) => ({ at: road.at(48.5).at, radiusM: 4 }),
};

/** Picture for devices: trainer and controllers, which send signals. */
const geraete: Outdoors = {
  ...training,
  look: { at: [0.75, -3.3], eyeM: 1.2, heading: 0, pitch: -8, fovDegrees: 33 },
  things: (place) => [
    ...indoors.things(place).slice(0, 3),
    ...room(),
    ...placedAll(
      [...trainer(), ...bike(people.ice.frame, 1.75, true), ...controllers(), ...computer([0, 0.95, 0.46])],
      placed({ at: [-0.1, 0.02, 0], turned: [0, -Math.PI / 2 - 0.3, 0] }),
    ),
    ...waves([0.37, 0.62, 0], 0.3, 0x8ff3e3),
    ...waves([-0.55, 1.08, -0.15], 0.2, 0xff9161),
  ],
};

export const screens: Readonly<Record<string, Outdoors>> = { training, verlauf, minispiele, geraete };

import { linearColour } from "../../../../src/core/colour";
import { placed, tube } from "../../kit/mesh";
import { direction } from "../draw/light";
import { bike } from "../things/bike";
import type { Limb } from "../things/figure";
import { placedAll, shining } from "../things/shapes";
import { computer, controllers, room, trainer, waves } from "../things/devices";
import { bareArms } from "../things/rider";
import { riding } from "../things/ridingPose";
import { people } from "./cyclists";
import type { Outdoors } from "./outdoors";
import { valley } from "./valley";

/** The landscape outside the window of a room: evening, with lamps on inside. */
export const indoors = valley("evening", 26, 17, { shade: linearColour(0x9fd0de) });
const atHome: Outdoors = {
  ...indoors,
  road: {
    passes: [
      [-60, 60],
      [0, 70],
      [60, 64],
    ],
  },
  look: { at: [0, -3], eyeM: 1.4 },
  things: () => [],
};

/** Picture for the controllers: one on each side of the bar, in reach of the thumbs. */
export const controller: Outdoors = {
  ...valley("evening", 75, 34, { disc: direction(-14, 9) }),
  look: { at: [0.06, -0.06], eyeM: 1.27, heading: -4, pitch: -15, fovDegrees: 42 },
  things: (place) => [
    ...valley("evening", 75, 34).things(place),
    ...placedAll(
      [...bike(people.orange.frame), ...controllers(), ...computer([0, 0.96, 0.47], 0.4, 0.055)],
      placed({ at: [0, 0, 0.25] }),
    ),
  ],
  focus: () => ({ at: [0, 0.8, 0.6], radiusM: 1.4 }),
};

/** A bike whose back wheel has made room for a trainer. */
export const bikeOnTrainer: Outdoors = {
  ...atHome,
  look: { at: [0.1, -3.1], eyeM: 1.15, heading: 0, pitch: -9, fovDegrees: 33 },
  things: (place) => [
    ...indoors.things(place).slice(0, 3),
    ...room(),
    ...placedAll(
      [...trainer(), ...bike(people.ice.frame, 1.75, true)],
      placed({ at: [0, 0.02, 0], turned: [0, -Math.PI / 2 - 0.3, 0] }),
    ),
  ],
  focus: () => ({ at: [0, 0.8, 0.5], radiusM: 4 }),
};

/** A rider's own forearm, which comes into the picture from below. */
const forearm = (side: number): Limb => ({
  from: [side * 0.3, 0.9, -0.15],
  bend: [side * 0.29, 0.92, 0.16],
  to: [side * 0.21, 0.957, 0.425],
});

/** What a rider sees: hands, bar and the way ahead. */
export const grafik: Outdoors = {
  ...valley("day", 60, 36),
  look: { at: [0, -0.2], eyeM: 1.34, heading: -1, pitch: -10, fovDegrees: 44 },
  things: (place) => [
    ...valley("day", 60, 36).things(place),
    ...placedAll(
      [
        ...bike(people.orange.frame, 2.2),
        ...bareArms({ ...riding(), arms: [forearm(1), forearm(-1)] }, people.orange, 0.006),
        ...computer([0, 0.95, 0.47], 0.5, 0.045),
      ],
      placed({ at: [0, 0, 0.1] }),
    ),
  ],
  focus: () => ({ at: [0, 0.8, 0.4], radiusM: 2 }),
};

/** Picture for missing devices: a trainer alone, whose signals are crossed out. */
export const noSignal: Outdoors = {
  ...atHome,
  look: { at: [0.2, -2.1], eyeM: 1.05, heading: 0, pitch: -11, fovDegrees: 36 },
  things: (place) => [
    ...indoors.things(place).slice(0, 3),
    ...room(),
    ...placedAll(trainer(), placed({ at: [0, 0.02, 0.3], turned: [0, -Math.PI / 2 - 0.5, 0] })),
    ...waves([0.3, 0.72, 0.1], 0.36, 0xa9c4c6),
    {
      mesh: tube(
        [
          [0.58, 0.7, 0],
          [0.04, 1.12, 0],
        ],
        [0.016, 0.016],
        10,
      ),
      paint: shining(0xff8152),
    },
  ],
  focus: () => ({ at: [0, 0.8, 0.5], radiusM: 4 }),
};

import { placed } from "../../kit/mesh";
import { direction } from "../draw/light";
import { bike } from "../things/bike";
import { placedAll } from "../things/shapes";
import { computer, dial } from "../things/devices";
import { people } from "./cyclists";
import type { Outdoors } from "./outdoors";
import { valley } from "./valley";

/** Picture for the settings: a handlebar with a computer and two dials. */
const einstellungen: Outdoors = {
  ...valley("evening", 70, 24, { disc: direction(-14, 9) }),
  look: { at: [0.12, -0.14], eyeM: 1.22, heading: 7, pitch: -9, fovDegrees: 36 },
  things: (place) => [
    ...valley("evening", 70, 24).things(place),
    ...placedAll(
      [
        ...bike(people.orange.frame),
        ...computer([0, 0.99, 0.47], 0.8, 0.075),
        ...dial([0.125, 0.975, 0.425], 0.045, 0.7, 0xff9161, 0.8),
        ...dial([-0.125, 0.975, 0.425], 0.045, 0.4, 0x8ff3e3, 0.8),
      ],
      placed({ at: [0, 0, 0.25] }),
    ),
  ],
  focus: () => ({ at: [0, 0.8, 0.6], radiusM: 1.6 }),
};

export const home: Readonly<Record<string, Outdoors>> = { einstellungen };

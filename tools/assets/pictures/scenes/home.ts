import { placed } from "../../kit/mesh";
import { direction } from "../draw/light";
import { bike } from "../things/bike";
import { placedAll } from "../things/buildings";
import { computer, dial } from "../things/devices";
import { cyclist, onRoad, people, type Person } from "./cyclists";
import type { Outdoors } from "./outdoors";
import { valley } from "./valley";

type Row = readonly [who: Person, along: number, beside: number, crank: number];
const group: readonly Row[] = [["orange", 0, 0.5, 1.9], ["ice", 1.6, -0.75, 0.6], ["petrol", 3.1, 0.6, 3.4], ["sun", 4.6, -0.7, 5], ["white", 6.2, 0.5, 2.6]];

/** Towards the viewer, in two rows. */
const mitfahren: Outdoors = {
  ...valley("evening", 122, 26),
  road: { passes: [[6, -60], [0, 0], [-8, 50], [10, 110], [40, 190]] },
  look: { at: [4.2, -6], eyeM: 1.3, heading: -24, pitch: 2, fovDegrees: 33 },
  things: (place) => [
    ...valley("evening", 122, 26).things(place),
    ...group.flatMap(([who, along, beside, crank]) => onRoad(place.road, 62.5 + along * 1.15, beside + 0.6, placedAll(cyclist(who, { crank }, 0.013), placed({ turned: [0, Math.PI, 0] })))),
  ],
  focus: ({ road }) => ({ at: road.at(66).at, radiusM: 7 }),
};

/** Away over the hills, seen from behind. */
const gruppenfahrten: Outdoors = {
  ...valley("day", 62, 33),
  road: { passes: [[8, -60], [0, 0], [-10, 40], [-4, 90], [30, 140], [20, 210]] },
  look: { at: [2.5, -5], eyeM: 2.5, heading: -2, pitch: 0, fovDegrees: 30 },
  things: (place) => [
    ...valley("day", 62, 33).things(place),
    ...group.flatMap(([who, along, beside, crank]) => onRoad(place.road, 67 + along * 1.35, beside + 0.7, cyclist(who, { crank, turn: who === "ice" ? -0.5 : 0 }, 0.014))),
  ],
  focus: ({ road }) => ({ at: road.at(79).at, radiusM: 7 }),
};

/** The bar with all that can be set. */
const einstellungen: Outdoors = {
  ...valley("evening", 70, 24, { disc: direction(-14, 9) }),
  look: { at: [0.12, -0.14], eyeM: 1.22, heading: 7, pitch: -9, fovDegrees: 36 },
  things: (place) => [
    ...valley("evening", 70, 24).things(place),
    ...placedAll([
      ...bike(people.orange.frame), ...computer([0, 0.99, 0.47], 0.8, 0.075),
      ...dial([0.125, 0.975, 0.425], 0.045, 0.7, 0xff9161, 0.8), ...dial([-0.125, 0.975, 0.425], 0.045, 0.4, 0x8ff3e3, 0.8),
    ], placed({ at: [0, 0, 0.25] })),
  ],
  focus: () => ({ at: [0, 0.8, 0.6], radiusM: 1.6 }),
};

export const home: Readonly<Record<string, Outdoors>> = { mitfahren, gruppenfahrten, einstellungen };

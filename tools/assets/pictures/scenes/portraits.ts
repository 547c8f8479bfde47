import { placed } from "../../kit/mesh";
import { placedAll } from "../things/shapes";
import { cyclist, type Person } from "./cyclists";
import type { Outdoors } from "./outdoors";
import { valley } from "./valley";

const portrait = (who: Person, turn: number): Outdoors => ({
  ...valley("evening", 128, 34),
  road: {
    passes: [
      [30, -60],
      [30, 0],
      [20, 90],
      [-30, 160],
    ],
  },
  look: { at: [0, -1.9], eyeM: 1.6, heading: 0, pitch: 0.3, fovDegrees: 17.5 },
  things: (place) => [
    ...valley("evening", 128, 34).things(place),
    ...placedAll(
      cyclist(who, { stance: "astride", lean: 0.16, grip: "tops", turn: turn * 0.5, nod: -0.04 }, 0.007),
      placed({ turned: [0, Math.PI + turn, 0] }),
    ),
  ],
  focus: () => ({ at: [0, 1.3, 0], radiusM: 1.2 }),
});

export const portraits: Readonly<Record<string, Outdoors>> = {
  frau: portrait("ownWoman", 0.4),
  mann: portrait("ownMan", -0.4),
};

import { type RouteEggKind, routeEggKinds } from "../egg";
import { eggModel } from "../eggModel";
import { eggSpotRules } from "../planRouteEggs";

/** Seconds at which each is worth a picture. */
const momentsS: Readonly<Record<RouteEggKind, readonly number[]>> = {
  kmGnome: [0, 0.7, 2],
  bigBike: [0, 3, 6],
  cows: [0, 1, 8],
  tandemBear: [0, 0.3, 0.6],
  whale: [0.64, 1, 5],
};

export default routeEggKinds.map((kind) =>
  eggModel(
    kind,
    (spot, context) => eggSpotRules[kind].build(spot, context, { ...spot, kind, d: 42_000, side: 1 }),
    momentsS[kind],
    kind === "whale",
  ),
);

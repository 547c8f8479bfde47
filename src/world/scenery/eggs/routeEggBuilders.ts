import type { RouteEggBuilder, RouteEggKind } from "./egg";
import { buildBigBike } from "./route/bigBike";
import { buildEggCows } from "./route/cows";
import { buildKmGnome } from "./route/kmGnome";
import { buildTandemBear } from "./route/tandemBears";
import { buildWhale } from "./route/whale";

/** Kinds without a builder aren't placed. */
export const routeEggBuilders: Partial<Record<RouteEggKind, RouteEggBuilder>> = {
  cows: buildEggCows,
  // He stands where there is room, near kilometre 42 or 4.2.
  kmGnome: (spot, context, { d }) => buildKmGnome(spot, context, d > 21_000 ? "42" : "4,2"),
  tandemBear: buildTandemBear,
  bigBike: buildBigBike,
  whale: buildWhale,
};

import type { RouteEggBuilder, RouteEggKind } from "./egg";

/** Kinds without a builder aren't placed. */
export const routeEggBuilders: Partial<Record<RouteEggKind, RouteEggBuilder>> = {};

import { formatNumber } from "../../i18n/format";
import type { RouteEntry } from "../records";
import { routePathFor } from "./catalog";
import { rideLength } from "./routePath";

/** Length and ascent of a ride of several laps, as screens write them. */
export const rideKm = (route: RouteEntry, laps: number): string =>
  formatNumber(rideLength(routePathFor(route), laps) / 1000, 1);
export const rideAscent = (route: RouteEntry, laps: number): string =>
  formatNumber(routePathFor(route).ascentM * (route.loop ? laps : 1));

import { formatNumber } from "../../i18n/format";
import type { RouteEntry } from "../records";
import { routePathFor } from "./catalog";
import { rideLength } from "./routePath";

/** How far so many laps are, and how high they climb, as screens write it. */
export const rideKm = (route: RouteEntry, laps: number): string =>
  formatNumber(rideLength(routePathFor(route), laps) / 1000, 1);
export const rideAscent = (route: RouteEntry, laps: number): string =>
  formatNumber(routePathFor(route).ascentM * (route.loop ? laps : 1));

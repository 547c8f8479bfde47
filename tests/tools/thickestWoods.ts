import type { RouteId } from "../../src/world/routes/routeList";

/** Metres along each route at which the most trees stand before a rider. */
export const thickestWoods: Readonly<Record<string, number>> = {
  spiegelsee: 3500,
  raureif: 4000,
  rebenhang: 18_300,
  buchenhoehen: 8225,
  "falkenjoch-runde": 33_000,
  klippenkueste: 38_970,
  rotfels: 34_000,
  weitblick: 81_100,
  domrunde: 3300,
} satisfies Record<RouteId, number>;

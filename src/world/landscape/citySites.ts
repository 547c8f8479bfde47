import type { CitySite, CitySiteKind, LayoutInput } from "../records";
import { besideRoute } from "../routes/besideRoute";

/** Reach in metres that great sites have at the least; 0 where the ground that they keep clear decides. */
const cityReach: Readonly<Record<CitySiteKind, number>> = {
  dom: 0,
  hbf: 0,
  grossStMartin: 0,
  kranhaus: 0,
  schoko: 0,
  colonius: 0,
  triangle: 0,
  hohenzollern: 140,
  severin: 160,
  deutzerBruecke: 150,
  seilbahn: 430,
  ship: 380,
};

export function placedCitySites({ def, route }: Pick<LayoutInput, "def" | "route">): CitySite[] {
  return (def.city?.sites ?? []).map(({ kind, at: viewedFrom, vor = 0, side, offset, rot, r }) => {
    const at = route.wrap(viewedFrom * route.length + vor);
    const lat = side * offset;
    const { x, z, dirX, dirZ, alt } = besideRoute(route, at, lat);
    return {
      kind,
      x,
      z,
      at,
      lat,
      alt,
      angle: Math.atan2(dirZ, dirX) + (rot * Math.PI) / 180,
      r,
      reach: Math.max(r + 40, cityReach[kind]),
    };
  });
}

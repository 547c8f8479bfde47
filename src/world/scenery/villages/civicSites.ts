import { villageSide } from "../../landscape/villages";
import type { Side, WorldLayout } from "../../records";
import { villageStreetM } from "../../routes/villageReach";
import { hash3 } from "../../space/random";

/** Where a building for all of a village may stand, mostly across the road from the houses of the landscape. */
export interface CivicSite {
  kind: "townhall" | "station";
  side: Side;
  /** Route distance. */
  centreM: number;
  spreadM: number;
  /** Least distance between the road's shoulder and the building. */
  extraM: number;
  salt: number;
}

export function civicSites(world: Pick<WorldLayout, "def" | "route" | "field">, village: number): CivicSite[] {
  const {
    def,
    def: { seed },
    route,
  } = world;
  const spec = def.villages[village];
  const centreM = spec.at * route.length;
  const side = villageSide(world, village) > 0 ? -1 : 1;
  const end = hash3(village, seed, 72) < 0.5 ? -1 : 1;
  return [
    ...(spec.houses >= 6 && hash3(village, seed, 73) < 0.6
      ? [{ kind: "townhall", side, centreM, spreadM: 25, extraM: 4, salt: 74 } as const]
      : []),
    ...(hash3(village, seed, 71) < 0.4
      ? [
          {
            kind: "station",
            side,
            centreM: centreM + end * (villageStreetM(spec) / 2 + 20),
            spreadM: 15,
            extraM: 10,
            salt: 75,
          } as const,
        ]
      : []),
  ];
}

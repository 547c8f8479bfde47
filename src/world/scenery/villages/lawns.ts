import type { Steps } from "../../../core/steps";
import type { WorldLayout } from "../../records";
import { besideRoute } from "../../routes/besideRoute";
import { villageSpread } from "../../routes/villageReach";
import { treadGround } from "../../terrain/troddenGround";

const beyondHousesM = 18;
const everyM = 3.4;
/** Metres from the road's middle at which grass is kept short: before the houses, and between them. */
const rowsM = [8.6, 12, 15.4, 18.8] as const;

/** Keeps grass and boulders from hiding the houses of villages. To be called before any grass grows. */
export function* mowVillages(world: WorldLayout): Steps {
  const { def, route } = world;
  for (const village of def.villages) {
    const reachM = villageSpread(village) / 2 + beyondHousesM;
    for (let awayM = -reachM; awayM <= reachM; awayM += everyM) {
      const atM = village.at * route.length + awayM;
      if (!route.loop && (atM < 0 || atM > route.length)) continue;
      for (const rowM of rowsM) {
        for (const side of [-1, 1]) {
          const { x, z } = besideRoute(route, route.wrap(atM), side * rowM);
          treadGround(world, x, z);
        }
      }
    }
    yield;
  }
}

import type { Side, WorldLayout } from "../../records";
import { villageStreetM } from "../../routes/villageReach";
import { besideDrives } from "./homes";

/** Metres from one of a street's lamps to the next, which stands on the other side. */
export const lampEveryM = 32;
/** Half of a bench's width, with some room. */
const benchHalfM = 0.9;

interface BenchPlace {
  /** Route distance, which may lie before a loop's start. */
  atM: number;
  side: Side;
}

/**
 * Finds places for benches across from every third lamp of a village. One that would be in a drive is left out, not
 * moved: the next free place may be below an arch.
 */
export function streetBenches(world: WorldLayout, village: number): BenchPlace[] {
  const { def, route } = world;
  const reachM = villageStreetM(def.villages[village]);
  const places: BenchPlace[] = [];
  for (let k = 1; k * lampEveryM <= 2 * reachM; k += 3) {
    const atM = def.villages[village].at * route.length - reachM + k * lampEveryM;
    const side = k % 2 === 0 ? -1 : 1;
    if (
      (route.loop || (atM >= 0 && atM <= route.length)) &&
      besideDrives(world, village, atM, side, benchHalfM) === atM
    )
      places.push({ atM, side });
  }
  return places;
}

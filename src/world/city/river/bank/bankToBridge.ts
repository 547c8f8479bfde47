import type { HeightAt } from "../../../landscape/buildSite";
import type { CitySite, WorldLayout } from "../../../records";
import { hohenzollernSite } from "../../sites/railway";
import type { BankPlace } from "./bankSamples";

const stepM = 8;
const farthestM = 120;
/** From a bridge's road to the first place beside it: its walk must not run into the road. */
const fromBridgeM = 15;
/** So far to either side, the bank may have turned from one step to the next. */
const turnM = 4;

/**
 * Where the road turns off a bridge, no part of it has the bank by the bridge beside it. This goes on from the first place of an edge as far as the
 * bridge, and gives the new places in the edge's order. Undefined when there is no bridge.
 */
export function bankToBridge(
  world: WorldLayout,
  kante: readonly BankPlace[],
  quayM: number,
  heightAt: HeightAt,
): BankPlace[] | undefined {
  const bridge = hohenzollernSite(world);
  if (!bridge) return undefined;
  const added: BankPlace[] = [];
  let [next, last] = [kante[1], kante[0]];
  while (added.length * stepM < farthestM) {
    const length = Math.hypot(last.x - next.x, last.z - next.z);
    const [dirX, dirZ] = [(last.x - next.x) / length, (last.z - next.z) / length];
    const ahead = { x: last.x + dirX * stepM, z: last.z + dirZ * stepM };
    if (besideM(bridge, ahead) < fromBridgeM) return added;
    const place = quayNear(ahead, [-dirZ, dirX]);
    if (!place) return undefined;
    added.unshift(place);
    [next, last] = [last, place];
  }
  return undefined;

  /** The highest place across the bank that is no higher above the water than a quay's edge. */
  function quayNear({ x, z }: BankPlace, [acrossX, acrossZ]: readonly [number, number]): BankPlace | undefined {
    let quay: BankPlace | undefined;
    let highest = -Infinity;
    for (let aside = -turnM; aside <= turnM; aside += 0.25) {
      const place = { x: x + acrossX * aside, z: z + acrossZ * aside };
      const aboveM = heightAt(place.x, place.z) - (world.field.riverAt(place.x, place.z)?.alt ?? -Infinity);
      if (aboveM <= quayM && aboveM > highest) [quay, highest] = [place, aboveM];
    }
    return quay;
  }
}

/** From the line along a bridge. */
export const besideM = ({ x, z, angle }: CitySite, place: BankPlace): number =>
  Math.abs((place.z - z) * Math.cos(angle) - (place.x - x) * Math.sin(angle));

import type { HeightAt } from "../../../landscape/buildSite";
import type { CitySite, WorldLayout } from "../../../records";
import { hohenzollernSite } from "../../sites/railway";
import type { BankPlace } from "./bankSamples";

const stepM = 8;
const farthestM = 120;
/** Distance from a bridge's road to the first place beside it: the bank's walk must not run into the road. */
const fromBridgeM = 15;
/** Metres to either side by which the bank may turn from one step to the next. */
const turnM = 4;

/**
 * Continues an edge from its first place back to the bridge, and returns the new places in the edge's order. Edges are
 * found beside the road; where that turns off a bridge, the bank next to the bridge lies beside no part of it.
 * Undefined when the edge can't be followed to a bridge.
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

/** Distance of a place from the line along a bridge. */
export const besideM = ({ x, z, angle }: CitySite, place: BankPlace): number =>
  Math.abs((place.z - z) * Math.cos(angle) - (place.x - x) * Math.sin(angle));

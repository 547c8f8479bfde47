import type { WorldLayout } from "../../../records";
import { isAtRace } from "../../../routes/eventSpots";
import { itemSize } from "../layer/vegetationLayer";

/** Metres from a road's middle up to which crowds, tents and grandstands take the ground. */
const raceM = 26;
/** Metres along the road that stay free of vines before the first barrier and after the last. */
const marginM = 4;

/** Takes away the vines where a race has its spectators. */
export function clearRaceGrounds(items: Float32Array, world: WorldLayout): Float32Array {
  const { grid, field, route } = world;
  const isOutside = (x: number, z: number) =>
    grid.dRoadAt(x, z) > raceM || !isAtRace(world, field.nearestIdx(x, z) * route.ds, marginM);
  const kept = new Float32Array(items.length);
  let length = 0;
  for (let at = 0; at < items.length; at += itemSize) {
    if (!isOutside(items[at], items[at + 2])) continue;
    kept.set(items.subarray(at, at + itemSize), length);
    length += itemSize;
  }
  return length === items.length ? items : kept.slice(0, length);
}

import type { Side } from "../../records";
import { isFlagSpot, placeFlagPole } from "./flagPoles";
import { addBench } from "./props/furniture";
import { addFlowerBed, flowerBedM } from "./props/flowerBed";
import { buildBeerGarden } from "./setPieces/beerGarden";
import { paveRiversidePath } from "./setPieces/paving";
import { addTree, isTreeSpot } from "./sidewalk";
import { addPerson, addWalker } from "./streetPeople";
import {
  facing,
  routeYaw,
  type SideFrame,
  sideYaw,
  spotAt,
  type StreetLifeContext,
  streetSpotFree,
} from "./streetLifeContext";

/** Whether a river is beside the road. */
export function isRiverside({ w }: Pick<StreetLifeContext, "w">, frame: SideFrame): boolean {
  const { x, z } = spotAt(frame, 80);
  return w.field.riverClear(x, z) < 70 && w.field.riverClear(frame.x, frame.z) > 50;
}

/** Furnishes the land between the road and the river: a path under trees, flower beds, benches, a beer garden. */
export function furnishRiverside(ctx: StreetLifeContext, d: number, k: number, side: Side, frame: SideFrame): void {
  const { rnd, heightAt, out, taken } = ctx;
  paveRiversidePath(ctx, d, side);
  for (const row of [13, 30]) {
    const spot = spotAt(frame, row + 2 * (rnd() - 0.5), 2 * (rnd() - 0.5));
    if (isTreeSpot(ctx, spot, 1)) addTree(ctx, spot, heightAt(spot.x, spot.z), 0.85, 0.35);
  }
  if (rnd() < 0.55) {
    const start = d + 14 * rnd();
    addWalker(ctx, start, side * (19.9 + 2.8 * rnd()), 30 + 40 * rnd(), (rnd() < 0.5 ? -1 : 1) * (1 + 0.5 * rnd()));
  }
  if (k % 6 === 3) {
    // If a tree is in the way, the flag goes between that tree and the one before it.
    const spot = [0, -7].map((along) => spotAt(frame, 18.3, along)).find((one) => isFlagSpot(ctx, one));
    if (spot) placeFlagPole(ctx, d, spot, heightAt(spot.x, spot.z), sideYaw(frame, side));
  }
  if (k % 4 === 3) placeFlowerBed(ctx, d, k, side, frame);
  if (k % 11 === 4 && rnd() < 0.8) {
    buildBeerGarden(ctx, d, side);
  } else if (k % 4 === 1) {
    const spot = spotAt(frame, 24.6);
    if (!streetSpotFree(ctx, spot, 1)) return;
    const y = heightAt(spot.x, spot.z);
    addBench(out.chunks.at(d).standing(0.9, spot.x, y, spot.z, sideYaw(frame, side)));
    taken.take(spot, sideYaw(frame, side), 1.9, 0.5);
    if (rnd() < 0.6) addPerson(ctx, d, spotAt(frame, 24.6, 0.4), y, facing(-frame.rx, -frame.rz), true);
  }
}

/**
 * Adds a flower bed to the lawn before the path, between two trees. There is none where the ground falls too much below
 * it.
 */
export function placeFlowerBed(ctx: StreetLifeContext, d: number, k: number, side: Side, frame: SideFrame): void {
  const { heightAt, out, taken } = ctx;
  const [halfX, halfZ] = flowerBedM;
  const spot = spotAt(frame, 17, 7);
  const heights = [-halfX, halfX]
    .flatMap((along) => [-halfZ, halfZ].map((across) => spotAt(frame, 17 + across, 7 + along)))
    .map(({ x, z }) => heightAt(x, z));
  if (Math.max(...heights) - Math.min(...heights) > 0.3 || !streetSpotFree(ctx, spot, halfX)) return;
  const yaw = routeYaw(frame);
  taken.take(spot, yaw, 2 * halfX, 2 * halfZ);
  addFlowerBed(out.chunks.at(d).detail.frame(spot.x, Math.max(...heights), spot.z, yaw), k + side + 1);
}

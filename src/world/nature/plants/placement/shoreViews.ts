import { deepWaterAt } from "../../../landscape/groundUse";
import type { Box, Side, WorldLayout } from "../../../records";
import { besideRoute } from "../../../routes/besideRoute";
import { boxDistance } from "../../../space/cells";
import { inTriangle, type LandmarkView, viewOver } from "./landmarkViews";

/**
 * Greatest distance of a shore from the road's middle: water that lies further away shows over the land, or not at all.
 */
const farthestM = 130;
const probeM = 10;
/** Metres along the road from one window to the next, and the length of each window. */
const everyM = 110;
const wideM = 75;
/** Metres by which the far end of a window lies further along the road, as riders look ahead. */
const aheadM = 35;
const deepM = 0.3;
const reachM = Math.hypot(farthestM, wideM + aheadM);

/**
 * Windows in the woods, through which riders see lakes and the sea beside the road. Between them, woods end as
 * everywhere.
 */
export class ShoreViews {
  readonly #windows: (readonly LandmarkView[] | undefined)[] = [];

  constructor(private readonly world: WorldLayout) {}

  /**
   * Returns a function that tells whether a place within `box` lies in a window. Only windows near the box are worked
   * out: nobody waits for the ground of all others.
   */
  within(box: Box): (x: number, z: number) => boolean {
    const { route } = this.world;
    const views: LandmarkView[] = [];
    for (let k = 0; k * everyM + wideM + aheadM < route.length; k++) {
      const { x, z } = route.pointAt(k * everyM);
      if (boxDistance(box, x, z) < reachM)
        views.push(
          ...(this.#windows[k] ??= ([-1, 1] as const).flatMap((side) => windowAt(this.world, k * everyM, side))),
        );
    }
    return (x, z) => views.some(({ xs, zs }) => inTriangle(x, z, xs, zs));
  }
}

function windowAt(world: WorldLayout, atM: number, side: Side): LandmarkView[] {
  const shoreM = toWater(world, atM + wideM / 2 + aheadM, side);
  if (shoreM === undefined) return [];
  const place = (distanceM: number, lateralM: number) => besideRoute(world.route, distanceM, side * lateralM);
  const [from, toShore] = [place(atM, 0), place(atM + wideM + aheadM, shoreM)];
  return [viewOver([from, place(atM + wideM, 0), toShore]), viewOver([from, toShore, place(atM + aheadM, shoreM)])];
}

function toWater(world: WorldLayout, atM: number, side: Side): number | undefined {
  for (let awayM = probeM; awayM <= farthestM; awayM += probeM) {
    const { x, z } = besideRoute(world.route, atM, side * awayM);
    if (deepWaterAt(world, x, z, deepM) !== undefined) return awayM;
  }
  return undefined;
}

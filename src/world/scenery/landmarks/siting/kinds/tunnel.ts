import type { Steps } from "../../../../../core/steps";
import type { Side } from "../../../../records";
import { roadHalfWidthM } from "../../../../routes/roadProfile";
import { evenly } from "../findSite";
import type { SitingContext } from "../sitingContext";

/** Half the clear width of portals and galleries. */
const clearM = roadHalfWidthM + 1.6;
const portalM = 1.4;
const galleryM = 56;
const slopeM = 45;

/**
 * Puts portals at both ends of the first tunnel, and a roof against avalanches where the road leaves it below a slope.
 */
export function* siteTunnel(context: SitingContext): Steps {
  const {
    placed,
    world: { route },
  } = context;
  const tunnel = route.tunnels.at(0);
  if (!tunnel) return;
  const [entrance, exit] = tunnel;
  for (const [at, facing] of [
    [entrance - portalM, -1],
    [exit + portalM, 1],
  ]) {
    const { x, z, alt: y, dirX, dirZ, grade } = route.pointAt(at);
    placed.push({
      kind: "tunnelportal",
      x,
      y,
      z,
      yaw: Math.atan2(facing * dirX, facing * dirZ),
      at,
      lat: 0,
      r: 0,
      p: { w: clearM, grade: (facing * grade) / 100 },
    });
  }
  yield* siteGallery(context, exit);
}

function* siteGallery(context: SitingContext, exit: number): Steps {
  const {
    placed,
    world: { route },
  } = context;
  /** How much the land rises on one side and falls on the other. */
  const slopeAt = (from: number, side: Side) =>
    evenly(from, from + galleryM, 8).reduce((sum, d) => {
      const { x, z, alt } = context.sitePoint(d, side * slopeM);
      const below = context.sitePoint(d, -side * slopeM);
      return (
        sum + context.coarseHeightAt(x, z) - alt + 0.5 * Math.max(0, alt - context.coarseHeightAt(below.x, below.z))
      );
    }, 0);
  let best: { from: number; side: Side; score: number } | undefined;
  for (const from of evenly(exit + 70, exit + 400, 8)) {
    for (const side of [1, -1] as const) {
      const score = slopeAt(from, side);
      if (score > (best?.score ?? 0)) best = { from, side, score };
    }
    yield;
  }
  if (!best) return;
  const { from, side } = best;
  const at = from + galleryM / 2;
  const { x, z, alt: y } = route.pointAt(at);
  const path = evenly(from, from + galleryM, 4).map((d) => {
    const road = context.sitePoint(d, 0);
    return [road.x - x, road.z - z, road.alt - y, road.dirX, road.dirZ];
  });
  placed.push({
    kind: "lawinengalerie",
    x,
    y,
    z,
    yaw: 0,
    at,
    lat: 0,
    r: 0,
    path,
    p: { side, w: clearM, snowy: context.snowAt(y) },
  });
}

import { oncePer } from "../../../core/oncePer";
import type { HeightAt } from "../../landscape/buildSite";
import type { Circle, Junction, Side, WorldLayout } from "../../records";
import { composeLap } from "../../routes/laps";
import { roadHalfWidthM, roadProfileHeight } from "../../routes/roadProfile";

/** Metres before its junction at which a signpost may stand, the best first. */
const distancesAheadM = [80, 100, 60, 120];
/** Metres from the road's middle to the board's. */
export const signpostM = roadHalfWidthM + 3.2;
/** Metres from the board's middle to the post, which stands on the road's side. */
export const postM = 1.09;

export interface SignpostSite {
  junction: number;
  /** Route distance of the post. */
  at: number;
  side: Side;
  kind: Junction["kind"];
  /** Length of the lap over this junction. */
  lapM: number;
}

type SignpostWorld = Pick<WorldLayout, "route" | "junctions" | "links" | "forks" | "bridges">;

/** Where signposts announce the ways that leave the main road, in the order of the ride. */
export const signpostSites = oncePer((world: SignpostWorld): readonly SignpostSite[] => {
  const sites = world.route.loop ? world.junctions.flatMap((junction) => siteOf(world, junction)) : [];
  return sites.sort((one, other) => one.at - other.at);
});

function siteOf(world: SignpostWorld, { id, atM, side, kind }: Junction): SignpostSite[] {
  const at = distancesAheadM.map((ahead) => atM - ahead).find((candidate) => canStand(world, candidate, side));
  return at === undefined ? [] : [{ junction: id, at, side, kind, lapM: composeLap(world, [id]).route.length }];
}

function canStand({ route, bridges, forks }: SignpostWorld, at: number, side: Side): boolean {
  return (
    at >= 20 &&
    !route.inTunnel(at) &&
    !bridges.spansIn(at - 6, at + 6).some(([from, to]) => from - 6 < at && at < to + 6) &&
    !forks.some((fork) => fork.side === side && fork.a - 8 < at && at < fork.b + 8)
  );
}

/** Where no plant may grow because a signpost stands there. */
export function signpostKeepouts(world: SignpostWorld): Circle[] {
  return signpostSites(world).map((site) => {
    const { x, z } = standSignpost(world, site, () => 0);
    return { x, z, r: 1.5 };
  });
}

/**
 * How a signpost stands: the middle of its board above (x, y, z), its front towards those who come, its post `sinkM`
 * into the ground.
 */
export interface SignpostStand {
  x: number;
  y: number;
  z: number;
  yaw: number;
  sinkM: number;
}

export function standSignpost(
  { route }: Pick<WorldLayout, "route">,
  { at, side }: SignpostSite,
  groundAt: HeightAt,
): SignpostStand {
  const { x, z, alt, dirX, dirZ } = route.pointAt(route.wrap(at));
  const beside = (lat: number) => [x - dirZ * lat, z + dirX * lat] as const;
  const middle = beside(side * signpostM);
  const roadY = alt + roadProfileHeight(signpostM) - 0.05;
  const groundY = groundAt(...middle);
  const y = Math.max(roadY, groundY);
  const lowest = Math.min(roadY, groundY, groundAt(...beside(side * (signpostM - postM))));
  return {
    x: middle[0],
    y,
    z: middle[1],
    yaw: Math.atan2(dirX, dirZ) + Math.PI,
    sinkM: Math.min(6, Math.max(1.4, y - lowest + 0.3)),
  };
}

import { oncePer } from "../../../core/oncePer";
import type { Circle, Side, VillageHouse, WorldLayout } from "../../records";
import { besideRoute } from "../../routes/besideRoute";
import { walkEndM } from "../../routes/roadProfile";

type Spot = readonly [x: number, z: number];

/** A single house at the town's edge, with its way to the road. */
export interface Cottage {
  house: VillageHouse;
  village: number;
  /** Route distance at which the house stands, and its side of the road. */
  d: number;
  side: Side;
  /** Its front looks along (sin yaw, cos yaw). */
  yaw: number;
  /** Way from the door to the road's pavement. */
  path: readonly Spot[];
}

export const cottagePathM = 1.3;
/** Width of the paving around a house. */
export const cottageRimM = 1.3;
/** Offset of the door from the middle of the front. */
const doorM = -0.9;
const beforeDoorM = 1.8;

export const cottages = oncePer((world: WorldLayout): readonly Cottage[] => {
  const { def, route, field, scenery } = world;
  if (!def.city) return [];
  return def.villages.flatMap((_, village) =>
    scenery.houses(village).flatMap((house): Cottage[] => {
      const { x, z, rot, d: deep } = house;
      const sample = field.nearestIdx(x, z);
      if (sample < 0) return [];
      const d = sample * route.ds;
      const road = route.pointAt(d);
      const side = (z - road.z) * road.dirX - (x - road.x) * road.dirZ < 0 ? -1 : 1;
      const yaw = Math.cos(Math.atan2(road.x - x, road.z - z) - rot) < 0 ? rot + Math.PI : rot;
      const before = (outM: number): Spot => {
        const out = deep / 2 + outM;
        return [x + Math.cos(yaw) * doorM + Math.sin(yaw) * out, z - Math.sin(yaw) * doorM + Math.cos(yaw) * out];
      };
      const pavement = besideRoute(route, d, side * (walkEndM - 0.2));
      return [{ house, village, d, side, yaw, path: [before(0.3), before(beforeDoorM), [pavement.x, pavement.z]] }];
    }),
  );
});

/**
 * Divides each piece of a path into equal steps of about `stepM` metres. Returns all points from the path's first to
 * its last.
 */
export function stepsAlong(path: readonly Spot[], stepM: number): Spot[] {
  return path.flatMap((to, i): Spot[] => {
    if (i === 0) return [to];
    const from = path[i - 1];
    const pieces = Math.max(1, Math.round(Math.hypot(to[0] - from[0], to[1] - from[1]) / stepM));
    return Array.from({ length: pieces }, (_, k): Spot => [
      from[0] + ((to[0] - from[0]) * (k + 1)) / pieces,
      from[1] + ((to[1] - from[1]) * (k + 1)) / pieces,
    ]);
  });
}

/** Circles along the ways to the cottages, where neither trees nor grass may grow. */
export const cottageKeepouts = oncePer((world: WorldLayout): readonly Circle[] =>
  cottages(world).flatMap(({ path }) => stepsAlong(path, 1).map(([x, z]) => ({ x, z, r: 0.5 + cottagePathM / 2 }))),
);

/** Circles around the cottages that reach to their hedges. */
export const cottageGardens = (world: WorldLayout): Circle[] =>
  cottages(world).map(({ house: { x, z, w, d } }) => ({ x, z, r: Math.hypot(w, d) / 2 + 3 }));

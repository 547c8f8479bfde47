import { tramLinesNear } from "../../world/city/sites/tramLines";
import type { CityRow, LapShare, ScatterZone, WorldLayout } from "../../world/records";
import { clamp01 } from "../mixer/curves";
import { risen } from "./ambienceScene";

const isIn =
  (fraction: number) =>
  ({ from, to }: LapShare) =>
    from <= fraction && fraction < to;

/** How much forest is heard, from 0 to 1: all of it from half cover on, and none from 60 m above the tree line. */
export const forestCoverAt = (cover: number, heightM: number, treeLineM: number): number =>
  clamp01(cover / 0.5) * (1 - risen(treeLineM, treeLineM + 60, heightM));

export function zoneForestCover(zones: readonly ScatterZone[], fraction: number, usual: number): number {
  return zones.filter(isIn(fraction)).reduce((cover, { scatter }) => scatter.forestCover ?? cover, usual);
}

/**
 * How closely houses line the road, from 0 (none) to 1 (rows on both sides). Rows of the old town count a little less.
 */
export function cityRowDensity(rows: readonly (CityRow & LapShare)[], fraction: number): number {
  const here = rows.filter(isIn(fraction));
  const on = (side: number) =>
    Math.max(0, ...here.filter((row) => row.side === side).map(({ style }) => (style === "altstadt" ? 0.8 : 1)));
  return (on(-1) + on(1)) / 2;
}

export function tramNearness(world: WorldLayout, distanceM: number): number {
  const lines = tramLinesNear(world, distanceM);
  if (lines.length === 0) return 0;
  return lines.some(({ d0, d1 }) => d0 - 80 <= distanceM && distanceM <= d1 + 80) ? 1 : 0.3;
}

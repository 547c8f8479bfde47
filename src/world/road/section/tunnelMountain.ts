import { lerp, smoothStep } from "../../../core/easing";
import { clamp } from "../../../core/numbers";
import type { RoutePath, Side, Span, TerrainField } from "../../records";
import { besideRoute } from "../../routes/besideRoute";
import { hash3 } from "../../space/random";
import { fbmNoise } from "../../space/valueNoise";
import type { LandPoint } from "./landSurface";

/** Thickness of a portal's wall, along the road. */
export const portalM = 1.4;
/**
 * Height and half the width at which the mountain begins: within the portal's wall, a little below its top and inside
 * its sides.
 */
const browM = 8.3;
const wallLat = 7.7;
const stepM = 5;
/** Metres along the road over which the slope above a portal levels out. */
const slopeM = 16;

const edgeLat = 54;
const right = [4, 7.6, 7.75, 9, 11, 14, 17, 20, 22, 24, 26, 28, 30, 32, 34, 38, 43, 48, edgeLat];
/**
 * Distances from the road's middle at which the mountain has points, from the slope on one side of the cutting to that
 * on the other.
 */
export const mountainLats: readonly number[] = [...right.map((lat) => -lat).reverse(), 0, ...right];

/** A row of the mountain's points, across the road. */
export interface MountainRow {
  distanceM: number;
  /** Share of the climb up the rock beside a portal, from 0 at its foot; 1 for all rows of the mountain itself. */
  risen: number;
  /** Direction along the road in which that foot lies; 1 is forwards. */
  outward: Side;
}

export function mountainRows([t0, t1]: Span): MountainRow[] {
  const [from, to] = [t0 - portalM / 2, t1 + portalM / 2];
  const pieces = Math.ceil((to - from) / stepM);
  const climb = [0, 0.35, 0.7];
  return [
    ...climb.map((risen): MountainRow => ({ distanceM: from, risen, outward: -1 })),
    ...Array.from({ length: pieces + 1 }, (_, k): MountainRow => ({
      distanceM: from + ((to - from) * k) / pieces,
      risen: 1,
      outward: 1,
    })),
    ...climb.toReversed().map((risen): MountainRow => ({ distanceM: to, risen, outward: 1 })),
  ];
}

/**
 * Fills the cutting that the land keeps free for the road, from slope to slope. Gives a point for each of
 * `mountainLats`.
 */
export function mountainPoints(
  route: RoutePath,
  { field, seed }: { field: TerrainField; seed: number },
  [t0, t1]: Span,
  row: MountainRow,
): LandPoint[] {
  const { distanceM, outward } = row;
  const [left, right] = [-edgeLat, edgeLat].map((lat) => {
    const { x, z } = besideRoute(route, distanceM, lat);
    return field.heightAt(x, z);
  });
  const endSeed = distanceM < (t0 + t1) / 2 ? seed : seed + 1;
  const inside = Math.max(0, (1 - Math.exp((t0 - distanceM) / slopeM)) * (1 - Math.exp((distanceM - t1) / slopeM)));

  return mountainLats.map((lat) => {
    const beside = Math.abs(lat);
    const besideWallM = Math.max(0, beside - wallLat);
    const risen = besideWallM > 0 ? row.risen : 1;
    const rough =
      risen > 0 && risen < 1
        ? Math.min(1, besideWallM / 3) * (hash3(Math.round(4 * lat), Math.round(10 * risen), seed) - 0.5)
        : 0;
    const { x, z, alt } = besideRoute(
      route,
      distanceM + outward * ((1 - risen) * (0.05 + 0.45 * besideWallM) + 1.5 * rough),
      lat,
    );
    const land = field.heightAt(x, z);

    // The upper edge of the rock is uneven: a straight one would look cut.
    const brow = alt + risen * (browM + 4 * smoothStep(1, 5, besideWallM) * fbmNoise(lat / 8, 0, endSeed + 71, 2));
    const saddle = Math.max(
      brow + 2,
      lerp(left, right, 0.5 + (0.5 * lat) / edgeLat) - 4 + 3 * fbmNoise(x / 22, z / 22, seed + 67, 2),
    );
    const top = lerp(brow, saddle, inside);
    const rock = lerp(top, Math.min(top, (lat < 0 ? left : right) - 3), smoothStep(36, edgeLat, beside));
    const blendM = 5 * risen;
    const overlap = Math.max(0, blendM - Math.abs(land - rock));
    const nakedness =
      fbmNoise(lat / 5, 2.5 * risen, endSeed + 73, 2) +
      (risen === 0 ? 0 : risen < 1 ? 0.7 : -2 * inside) -
      1.5 * smoothStep(12, 30, beside);
    return {
      x,
      z,
      bare: smoothStep(-0.15, 0.25, nakedness),
      hasLedges: risen < 1 && beside < 20,
      y: Math.max(land, rock) + (overlap > 0 ? (overlap * overlap) / (4 * blendM) : 0),
      buriedM: risen === 0 ? 1 : beside === edgeLat ? 3 : clamp(0.6 * (land - rock - blendM), 0, 3),
    };
  });
}

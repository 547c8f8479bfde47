import { oncePer } from "../../../core/oncePer";
import type { Side, WorldLayout } from "../../records";
import { besideRoute } from "../../routes/besideRoute";
import type { Slab } from "./sightPaving";

/** Open ground between two rows of houses, before the triangle high-rise. */
export interface FairTowerSite {
  /** Route distances between which no house stands. */
  a: number;
  b: number;
  side: Side;
  x: number;
  z: number;
  /** Turns a model's x axis along the route. */
  rotY: number;
  at: number;
  /** Metres beside the road, positive to the right. */
  lat: number;
  /** Middle of the ground that the building covers. */
  cx: number;
  cz: number;
  r: number;
}

const shortestGapM = 160;
const intoGapM = 28;
const besideM = 46;
const lengthM = 70;
const radiusM = 42;

export const triangleSite = oncePer(findSite);

/** The step on which tower and hall stand, in their own frame: x runs along the road. */
export const fairStep = { tower: [-11, -11, 6, 11], hall: [6, -20, 74, 20] } as const satisfies Record<string, Slab>;
/** Distance along the road from the tower's site to the square behind it. */
export const towerSquareM = 76;
/** How far from the road's middle the ground is paved: all of the square, and before the tower up to its foot. */
export const pavedToM = ({ at, lat }: Pick<FairTowerSite, "at" | "lat">, d: number): number =>
  Math.abs(lat) + (d >= at + towerSquareM ? 18 : -17);

function findSite({ scenery, field, grid, route }: WorldLayout): FairTowerSite | null {
  const triangle = scenery.citySites().find(({ kind }) => kind === "triangle");
  if (!triangle) return null;
  const side: Side = triangle.lat >= 0 ? 1 : -1;
  const blocks = scenery
    .cityBlocksIn(triangle.at - 600, triangle.at + 100)
    .filter((block) => block.side === side)
    .toSorted((p, q) => p.at - q.at);
  let gap: { a: number; b: number } | undefined;
  for (let i = 1; i < blocks.length; i++) {
    const a = blocks[i - 1].at + blocks[i - 1].w / 2;
    const b = blocks[i].at - blocks[i].w / 2;
    if (b - a < shortestGapM || b <= triangle.at - 450 || a >= triangle.at) continue;
    if (!gap || b - a > gap.b - gap.a) gap = { a, b };
  }
  if (!gap) return null;
  const at = gap.a + intoGapM;
  if (at >= route.length) return null;
  const lat = side * besideM;
  const { x, z, dirX, dirZ } = besideRoute(route, at, lat);
  const [cx, cz] = [x + (dirX * lengthM) / 2, z + (dirZ * lengthM) / 2];
  if (field.riverClear(cx, cz) <= 60 || grid.dRoadAt(cx, cz) <= radiusM) return null;
  return { ...gap, side, x, z, rotY: Math.atan2(-dirZ, dirX), at, lat, cx, cz, r: radiusM };
}

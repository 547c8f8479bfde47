import type { CityBlock, CitySite, CityStyle, LayoutInput, TerrainField } from "../records";
import { villageCircles } from "../routes/villageReach";
import { seededRandom } from "../space/random";
import { SpatialHash } from "../space/spatialHash";
import { isClearOf } from "./groundUse";

/** Range of a size in metres: the least, and what chance adds. */
type Range = readonly [least: number, more: number];

const styles: Readonly<Record<CityStyle, { w: Range; h: Range; gapChance: number; joint: number }>> = {
  block: { w: [12, 14], h: [12, 9], gapChance: 0.13, joint: 0.5 },
  office: { w: [22, 18], h: [18, 22], gapChance: 0.13, joint: 0.5 },
  altstadt: { w: [5.5, 3], h: [10, 6], gapChance: 0.05, joint: 0.05 },
};

/** Greatest distance from the road at which the route's index still answers well. */
const farthestFrontM = 60;

/** The buildings along the streets of a city, sorted by route distance. A pause comes every 40 tries. */
export function* cityBlockRows(inp: LayoutInput, sites: readonly CitySite[]): Generator<void, CityBlock[]> {
  const { def, route, field } = inp;
  const random = seededRandom(def.seed * 13 + 909);
  const within = ([least, more]: Range) => least + more * random();
  const [villages, kept] = [villageCircles(inp, 50), sites.filter(({ r }) => r > 0)];
  const blocks: CityBlock[] = [];
  const rowOf: number[] = [];
  const placed = new SpatialHash(64);
  let tries = 0;

  for (const [row, { side, style, from, to, depth, front }] of (def.city?.rows ?? []).entries()) {
    const { w: widths, h: heights, gapChance, joint } = styles[style];
    const end = to * route.length - 6;
    for (let s = from * route.length + 6; s < end;) {
      if (++tries % 40 === 0) yield;
      const w = within(widths);
      const gap = random();
      const d = depth * (0.85 + 0.3 * random());
      const h = within(heights);
      const pick = random();
      if (gap < gapChance) {
        s += 10 + 60 * gap;
        continue;
      }
      const at = s + w / 2;
      s += w + joint;
      if (at > end) break;

      const { x: roadX, z: roadZ, dirX: ax, dirZ: az } = route.pointAt(at);
      const off = front + d / 2;
      const x = roadX - side * az * off;
      const z = roadZ + side * ax * off;
      const corners = [
        [0, 0],
        [w, d],
        [w, -d],
        [-w, d],
        [-w, -d],
      ].map(
        ([along, out]) => [x + (ax * along - side * az * out) / 2, z + (az * along + side * ax * out) / 2] as const,
      );
      if (corners.some(([cx, cz]) => !isBuildable(field, cx, cz, front - 1.5))) continue;
      const half = Math.max(w, d) / 2;
      if (!isClearOf(kept, { x, z }, half) || !isClearOf(villages, { x, z }, 0)) continue;
      const isCrowded = placed
        .at(x, z)
        ?.some(
          (n) =>
            rowOf[n] !== row &&
            Math.hypot(blocks[n].x - x, blocks[n].z - z) < (Math.max(blocks[n].w, blocks[n].d) / 2 + half) * 0.85,
        );
      if (isCrowded) continue;
      placed.insert(blocks.length, x, z, half + 30);
      rowOf.push(row);
      blocks.push({ x, z, ax, az, side, off, w, d, h, style, at: route.wrap(at), pick });
    }
  }
  return blocks.sort((a, b) => a.at - b.at);
}

function isBuildable(field: TerrainField, x: number, z: number, clearM: number): boolean {
  if (clearM > farthestFrontM || field.riverClear(x, z) < 6 || field.waterAt(x, z) !== undefined) return false;
  return !field.roads.some(({ index }) => index.nearest(x, z, clearM));
}

import type { HeightGrid, LayoutInput, PropSpot, WindGroup } from "../records";
import { besideRoute } from "../routes/besideRoute";
import { seededRandom } from "../space/random";
import { around, isDryAndLevel } from "./groundUse";

/** How far from its place on the road a group of turbines can be met. */
export function windReachOf({ spread }: WindGroup): number {
  return 650 + spread / 2 + 60;
}

export function windTurbines(inp: LayoutInput, group: number): PropSpot[] {
  const { def, route, field, grid, windGroups } = inp;
  const { at, count, side, spread } = windGroups[group];
  const random = seededRandom(def.seed * 13 + 5 + 104_729 * group);
  const turbines: PropSpot[] = [];
  for (let attempt = 0; attempt < 80 * count && turbines.length < count; attempt++) {
    const along = at + (random() - 0.5) * spread;
    const ownSide = side || (random() < 0.5 ? -1 : 1);
    const { x, z } = besideRoute(route, along, ownSide * (150 + 450 * random()));
    const roadM = grid.dRoadAt(x, z);
    if (roadM < 120 || roadM > 650 || grid.lakeAt(x, z) > 0.2 || field.riverClear(x, z) < 10) continue;
    if (!isDryAndLevel(inp, x, z, { aboveWaterM: 4 })) continue;
    const ground = grid.heightAt(x, z);
    const higher = [0, 60, 120, 180, 240, 300]
      .map((deg) => (deg * Math.PI) / 180)
      .filter((angle) => grid.heightAt(x + 60 * Math.cos(angle), z + 60 * Math.sin(angle)) > ground + 1);
    if (higher.length > 1 || isNear(turbines, x, z, 170)) continue;
    turbines.push({ x, y: ground - 0.5, z, rot: 6.28 * random(), scale: 0.9 + 0.25 * random() });
  }
  return turbines;
}

export function lakeBoats({ def, grid, lakes }: LayoutInput, lake: number): PropSpot[] {
  const { x: lakeX, z: lakeZ, r, level, boats: wanted } = lakes[lake];
  const random = seededRandom(def.seed * 31 + 17 + 613 * lake);
  const boats: PropSpot[] = [];
  for (let attempt = 0; attempt < 400 && boats.length < wanted; attempt++) {
    const angle = 2 * Math.PI * random();
    const away = 0.85 * r * Math.sqrt(random());
    const x = lakeX + Math.cos(angle) * away;
    const z = lakeZ + Math.sin(angle) * away;
    if (!isDeep(grid, x, z, 14, level) || isNear(boats, x, z, 60)) continue;
    boats.push({ x, y: level, z, rot: 6.28 * random(), scale: 0.8 + 0.4 * random() });
  }
  return boats;
}

/** Finds places for boats on a lake around the whole world. */
export function worldLakeBoats({ def, grid, waterLevel, bounds }: LayoutInput): PropSpot[] {
  const boats: PropSpot[] = [];
  if (waterLevel === null) return boats;
  const random = seededRandom(def.seed * 7 + 994);
  for (let attempt = 0; attempt < 3000 && boats.length < def.boats; attempt++) {
    const x = bounds.minX + random() * (bounds.maxX - bounds.minX);
    const z = bounds.minZ + random() * (bounds.maxZ - bounds.minZ);
    if (!isDeep(grid, x, z, 30, waterLevel) || isNear(boats, x, z, 120)) continue;
    boats.push({ x, y: waterLevel, z, rot: 6.28 * random(), scale: 0.8 + 0.5 * random() });
  }
  return boats;
}

/** Whether water is deep at a place, and `aroundM` away on all four sides. */
function isDeep(grid: HeightGrid, x: number, z: number, aroundM: number, level: number): boolean {
  return around(x, z, aroundM).every((place) => grid.heightAt(...place) <= level - 1.5);
}

function isNear(spots: readonly PropSpot[], x: number, z: number, distanceM: number): boolean {
  return spots.some((spot) => Math.hypot(spot.x - x, spot.z - z) < distanceM);
}

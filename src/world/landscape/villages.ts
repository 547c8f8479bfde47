import type { CitySite, LandmarkSpot, LayoutInput, Side, VillageHouse, WorldLayout } from "../records";
import { besideRoute } from "../routes/besideRoute";
import { hash3, seededRandom } from "../space/random";
import { roadHalfWidthM } from "../routes/roadProfile";
import { villageSpread } from "../routes/villageReach";
import { evenGround, houseCircle, isClearOf, isDryAndLevel } from "./groundUse";

const barnBrown = 0x9b6b47;

/** On which side of the road most of a village stands. */
export function villageSide({ def, field }: Pick<WorldLayout, "def" | "field">, village: number): Side {
  const { side } = def.villages[village];
  if (side !== "out") return side;
  return def.lake && field.insideSide > 0 ? -1 : 1;
}

/** Finds places for a village's houses. It tries at random: on steep or crowded ground, fewer houses find theirs. */
export function villageHouses(
  inp: LayoutInput,
  village: number,
  landmarks: readonly LandmarkSpot[],
  sites: readonly CitySite[],
): VillageHouse[] {
  const { def, route, field, grid, theme } = inp;
  const spec = def.villages[village];
  const random = seededRandom(def.seed * 7 + 3 + 7919 * village);
  const side = villageSide(inp, village);
  const { barn, walls, roofs } = theme.village;
  const oneOf = (colours: readonly number[]) => colours[Math.floor(random() * colours.length)];
  const taken = [...landmarks.filter(({ kind }) => kind !== "pylons"), ...sites.filter(({ r }) => r > 0)].map(
    ({ x, z, r }) => ({ x, z, r: r + 2 }),
  );
  const houses: VillageHouse[] = [];

  for (let attempt = 0; attempt < 30 * spec.houses && houses.length < spec.houses; attempt++) {
    const isChurch = spec.church && houses.length === 0;
    const along = spec.at * route.length + (random() - 0.5) * villageSpread(spec);
    const lateral = (random() < 0.78 ? side : -side) * (roadHalfWidthM + 12 + 34 * random() + (isChurch ? 8 : 0));
    const w = isChurch ? 9 : 6.5 + 3 * random();
    const d = isChurch ? 16 : 7.5 + 3.5 * random();
    const { x, z, dirX, dirZ } = besideRoute(route, along, lateral);
    const { r } = houseCircle({ x, z, w, d }, 0);
    if (
      grid.dRoadAt(x, z) < roadHalfWidthM + 0.85 * r + 3 ||
      !isClearOf(taken, { x, z }, r) ||
      field.riverClear(x, z) < r
    )
      continue;
    const y = evenGround(
      inp,
      [
        [x, z],
        [x + r, z + r],
        [x + r, z - r],
        [x - r, z + r],
        [x - r, z - r],
      ],
      4.5,
    );
    if (y === undefined || !isDryAndLevel(inp, x, z, { steepest: 0.45, aboveWaterM: 0.8 }, () => y)) continue;

    const rot = Math.atan2(dirX, dirZ) + (random() < 0.7 ? Math.PI / 2 : 0);
    const kind = isChurch ? "church" : random() < barn ? "barn" : "house";
    const h = kind === "church" ? 7 : kind === "barn" ? 5 : 4.5 + 2.2 * random();
    const wall = kind === "barn" ? barnBrown : oneOf(walls);
    const roof = oneOf(roofs);
    const pick = hash3(131 * village + houses.length, Math.round(x), def.seed + 61);
    houses.push({ x, y, z, rot, w, d, h, wall, roof, kind, origin: "landscape", pick });
    taken.push(houseCircle({ x, z, w, d }, 3));
  }
  return houses;
}

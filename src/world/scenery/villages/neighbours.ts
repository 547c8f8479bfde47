import { around, evenGround, houseCircle, isClearOf, isDryAndLevel } from "../../landscape/groundUse";
import type { Circle, Place, Side, VillageHouse, WorldLayout } from "../../records";
import { isAtRace } from "../../routes/eventSpots";
import { besideRoute } from "../../routes/besideRoute";
import { villageSpread } from "../../routes/villageReach";
import { seededRandom } from "../../space/random";
import { civicSites } from "./civicSites";
import { alongPath, type Lane, laneHalfM } from "./lanes";
import { isOpenRoadside } from "./openRoadside";

/** From the road's middle to the fronts along a street, and to those behind a race's crowd. */
const frontM = { street: 11.3, race: 26 };
const betweenM = 6;
/** Houses stand in pairs. Between these is room for a square, a bus stop or a garden. */
const leastOpenM = 22;
/** For each house of the landscape, on each side of the road. Where a race ends, most people are on the road. */
const shares = { usual: 0.8, race: 0.5 };
/** Even a hamlet gets so many houses. */
const fewest = 5;
const usualM = 8;
/** To both sides of a town hall's or a station's middle. */
const civicM = 16;
const stepM = 3;
const fromHouseM = 2.5;
const fromLandmarkM = 4;
/** Between the highest and the lowest ground below a house. */
const slopeM = 2.4;
const aboveWaterM = 0.8;
/** Above the shares of all themes: no model takes the place of such a house. */
const builtPick = 1;

/** Houses that make a street of a village, where those of the landscape leave room: on both sides, with their fronts to the road. */
export function neighbours(world: WorldLayout, village: number, lanes: readonly Lane[], taken: readonly Circle[]): VillageHouse[] {
  const { def, route, scenery } = world;
  const spec = def.villages[village];
  const random = seededRandom(def.seed * 11 + 5 + 7919 * village);
  const centreM = spec.at * route.length;
  const reachM = villageSpread(spec) / 2 + 10;
  const civic = civicSites(world, village);
  const site = { world, random, taken, houses: [...scenery.houses(village)], lanes: lanes.flatMap(({ path }) => alongPath(path, 2)) };
  const found: VillageHouse[] = [];
  for (const side of [-1, 1] as const) {
    const wanted = isAtRace(world, centreM) ? Math.ceil(shares.race * spec.houses) : Math.max(fewest, Math.ceil(shares.usual * spec.houses));
    const openM = Math.max(leastOpenM, 2 * reachM / Math.ceil(wanted / 2) - 2 * usualM - betweenM);
    let inRow = 0;
    for (let atM = centreM - reachM + openM * random() / 2; atM < centreM + reachM && inRow < wanted; atM += stepM) {
      if (!route.loop && (atM < 0 || atM > route.length) || civic.some((hall) => hall.side === side && Math.abs(hall.centreM - atM) < civicM)) continue;
      const house = houseAt(site, route.wrap(atM), side);
      if (!house) continue;
      found.push(house);
      site.houses.push(house);
      inRow++;
      atM += house.w + (inRow % 2 === 0 ? openM : betweenM) - stepM;
    }
  }
  return found;
}

interface Site {
  world: WorldLayout;
  random: () => number;
  houses: readonly VillageHouse[];
  /** Places on the ways to other houses. */
  lanes: readonly Place[];
  taken: readonly Circle[];
}

/** One try to find room for a house. */
function houseAt({ world, random, houses, lanes, taken }: Site, atM: number, side: Side): VillageHouse | undefined {
  const { grid, field, theme: { village: { walls, roofs } } } = world;
  const [w, d] = [6.6 + 2 * random(), 7.6 + 2.6 * random()];
  const isRace = isAtRace(world, atM);
  if (!isRace && !isOpenRoadside(world, atM, side)) return undefined;
  const lateralM = (isRace ? frontM.race : frontM.street) + 2.2 * random() + d / 2;
  const { x, z, dirX, dirZ } = besideRoute(world.route, atM, side * lateralM);
  const r = Math.hypot(w, d) / 2;
  if (grid.dRoadAt(x, z) < lateralM - 1.5 || field.riverClear(x, z) < r + 3) return undefined;
  const ways = lanes.map(([laneX, laneZ]) => ({ x: laneX, z: laneZ, r: laneHalfM }));
  if (!isClearOf([...houses.map((other) => houseCircle(other, fromHouseM, 0.6)), ...ways], { x, z }, r) || !isClearOf(taken, { x, z }, r + fromLandmarkM)) return undefined;
  const y = evenGround(world, around(x, z, r), slopeM);
  if (y === undefined || !isDryAndLevel(world, x, z, { aboveWaterM }, () => y)) return undefined;
  const oneOf = (colours: readonly number[]) => colours[Math.floor(random() * colours.length)];
  const rot = Math.atan2(side * dirZ, -side * dirX) + 0.12 * (random() - 0.5);
  return { x, y, z, rot, w, d, h: random() < 0.6 ? 5.3 + 0.9 * random() : 3.6 + 0.7 * random(), wall: oneOf(walls), roof: oneOf(roofs), kind: "house", origin: "street", pick: builtPick };
}

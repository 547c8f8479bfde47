import { around, evenGround, houseCircle, isClearOf, isDryAndLevel } from "../../landscape/groundUse";
import type { Circle, Side, VillageHouse, WorldLayout } from "../../records";
import { isAtRace } from "../../routes/eventSpots";
import { besideRoute } from "../../routes/besideRoute";
import { villageSpread } from "../../routes/villageReach";
import { seededRandom } from "../../space/random";
import { civicSites } from "./civicSites";
import { alongPath, type Lane, laneHalfM } from "./lanes";
import { isOpenRoadside } from "./openRoadside";

/** From the road's middle to the fronts along a street. Before them lie a wall and a narrow garden. */
const frontM = 9.9;
/** Two houses stand side by side, then comes a garden with trees. */
const betweenM = [4.2, 8.5] as const;
/** For each house of the landscape, on each side of the road. Where a race ends, most people are on the road. */
const shares = { usual: 0.8, race: 0.5 };
/** Even a hamlet gets so many houses. */
const fewest = { usual: 5, race: 4 };
/** To both sides of a town hall's or a station's middle. */
const civicM = 16;
const stepM = 3;
const fromHouseM = 2.5;
const besideLaneM = 0.6;
const fromLandmarkM = 4;
/** Between the highest and the lowest ground below a house. */
const slopeM = 2.4;
const aboveWaterM = 0.8;
/** Above the shares of all themes: no model takes the place of such a house. */
const builtPick = 1;

/** Houses that make a street of a village, where those of the landscape leave room: close together on both sides, with their fronts to the road. */
export function neighbours(world: WorldLayout, village: number, lanes: readonly Lane[], taken: readonly Circle[]): VillageHouse[] {
  const { def: { seed }, scenery } = world;
  const first = scenery.houses(village);
  const ways = lanes.flatMap(({ path }) => alongPath(path, 2)).map(([x, z]) => ({ x, z, r: laneHalfM + besideLaneM }));
  const site = { world, random: seededRandom(seed * 11 + 5 + 7919 * village), houses: [...first], ways, taken };
  for (const side of [-1, 1] as const) addRow(site, village, side);
  return site.houses.slice(first.length);
}

interface Site {
  world: WorldLayout;
  random: () => number;
  houses: VillageHouse[];
  /** Those to other houses. */
  ways: readonly Circle[];
  taken: readonly Circle[];
}

/** It grows from the village's middle to both ends, so that no house stands far from the others. Who starts a ride there leaves through the whole of it. */
function addRow(site: Site, village: number, side: Side): void {
  const { world, world: { def, route }, random, houses } = site;
  const spec = def.villages[village];
  const centreM = spec.at * route.length;
  const reachM = villageSpread(spec) / 2 + 10;
  const civic = civicSites(world, village).filter((hall) => hall.side === side);
  const place = isAtRace(world, centreM) ? "race" : "usual";
  const [ahead, back] = [1, -1].map((way) => ({ way, awayM: betweenM[0] / 2, houses: 0 }));
  for (let left = Math.max(fewest[place], Math.ceil(shares[place] * spec.houses)); left > 0;) {
    const end = ahead.awayM <= (place === "race" ? reachM : back.awayM) ? ahead : back;
    if (end.awayM > reachM) return;
    const atM = centreM + end.way * end.awayM;
    const isTaken = !route.loop && (atM < 0 || atM > route.length) || civic.some((hall) => Math.abs(hall.centreM - atM) < civicM);
    const house = isTaken ? undefined : houseAt(site, atM, end.way, side);
    if (house) {
      houses.push(house);
      left--;
      end.awayM += house.w + betweenM[end.houses++ % 2] + random();
    } else end.awayM += stepM;
  }
}

/** One try to find room for a house that begins there and reaches on along the road, forwards or back. */
function houseAt({ world, random, houses, ways, taken }: Site, fromM: number, way: number, side: Side): VillageHouse | undefined {
  const { grid, field, route, theme: { village: { walls, roofs } } } = world;
  const [w, d] = [6.6 + 2 * random(), 7.6 + 2.6 * random()];
  const atM = route.wrap(fromM + way * w / 2);
  const lateralM = frontM + 2.2 * random() + d / 2;
  const { x, z, dirX, dirZ } = besideRoute(route, atM, side * lateralM);
  const rot = Math.atan2(side * dirZ, -side * dirX) + 0.08 * (random() - 0.5);
  const r = Math.hypot(w, d) / 2;
  const isFree = (circle: Circle) => fromWallsM({ x, z, rot, w, d }, circle) >= circle.r;
  if (!houses.every((other) => isFree(houseCircle(other, fromHouseM, 0.6))) || !ways.every(isFree) || !isClearOf(taken, { x, z }, r + fromLandmarkM)) return undefined;
  if (grid.dRoadAt(x, z) < lateralM - 1.5 || field.riverClear(x, z) < r + 3 || ![-w / 2, w / 2].every((m) => isOpenRoadside(world, route.wrap(atM + m), side))) return undefined;
  const y = evenGround(world, around(x, z, r), slopeM);
  if (y === undefined || !isDryAndLevel(world, x, z, { aboveWaterM }, () => y)) return undefined;
  const oneOf = (colours: readonly number[]) => colours[Math.floor(random() * colours.length)];
  return { x, y, z, rot, w, d, h: random() < 0.6 ? 5.3 + 0.9 * random() : 3.6 + 0.7 * random(), wall: oneOf(walls), roof: oneOf(roofs), kind: "house", origin: "street", pick: builtPick };
}

/** How far a place is from a house's walls, 0 within them. */
function fromWallsM({ x, z, rot, w, d }: Pick<VillageHouse, "x" | "z" | "rot" | "w" | "d">, at: Pick<Circle, "x" | "z">): number {
  const [awayX, awayZ] = [at.x - x, at.z - z];
  const alongM = Math.abs(awayX * Math.cos(rot) - awayZ * Math.sin(rot)) - w / 2;
  const aheadM = Math.abs(awayX * Math.sin(rot) + awayZ * Math.cos(rot)) - d / 2;
  return Math.hypot(Math.max(0, alongM), Math.max(0, aheadM));
}
